/*
 * Creates the group conversations with their subtopics and files, and the previews of linked
 * pages. `seedGroup` turns a group's script into timed lines, begins the conversation, tells the
 * lines and then adds the subtopics, which need those lines to find the message they hang on.
 * Lines with a file keep their text as it is, while the others are searched for mentions. A file's
 * name is also its id, so the reference in a line leads to the file that is kept for the group.
 */
import type { Addr, Reference } from 'core-client';
import { keepFile, type StoredFile, shownSize, type Upload } from '../files/files.ts';
import { userAddress } from '../messaging/addresses.ts';
import { changeView } from '../messaging/conversations.ts';
import type { Site } from '../site.ts';
import { drawings } from './drawings.ts';
import { type Group, groups, type Line } from './groups.ts';
import { papers } from './papers.ts';
import { roastLog } from './roastLog.ts';
import { accountId } from './seedPeople.ts';
import { type Story, type StoryLine, timesBefore } from './story.ts';
import { team } from './team.ts';

/**
 * A drawing wins over a paper of the same name, and a name found in neither throws. Only drawings
 * bring a width, which `fileReference` takes as the sign of an image.
 */
function uploadNamed(name: string): Upload {
  const drawing = drawings[name];
  if (drawing) {
    const { width, height, svg } = drawing;
    return { name, mediaType: 'image/svg+xml', content: Buffer.from(svg), width, height };
  }
  const { mediaType, content } = papers[name]!;
  return { name, mediaType, content: Buffer.from(content) };
}

function fileReference(file: Pick<StoredFile, 'id' | 'name' | 'size'>, upload: Upload): Reference {
  const uri = JSON.stringify({
    id: file.id,
    name: file.name,
    size: shownSize(file.size),
    ext: file.name.split('.').at(-1),
    type: upload.width ? 'IMAGE' : 'FILE',
    originalResolution: upload.width ? `${upload.width}x${upload.height}` : '',
  });
  return { type: 'file', begin: 0, end: 0, uri, anchor: '', text: '' };
}

/** Turns "@Name" into the full name and a mention of it, as the app writes them. */
function withMentions(text: string): { body: string; references: Reference[] } {
  const references: Reference[] = [];
  let body = '';
  for (const [index, part] of text.split(/@(\p{L}+)/u).entries()) {
    const member = index % 2 ? team.find(([, firstName]) => firstName === part) : undefined;
    // A name that nobody in the team has gets its `@` back and stays plain text.
    const name = member ? `${member[1]} ${member[2]}` : index % 2 ? `@${part}` : part;
    if (member) {
      const [begin, end] = [body.length, body.length + name.length];
      references.push({ type: 'mention', begin, end, uri: userAddress(member[0]), anchor: '', text: name });
    }
    body += name;
  }
  return { body, references };
}

function storyLines(site: Site, lines: Line[], hoursAgo: number): StoryLine[] {
  const times = timesBefore(
    site.now(),
    hoursAgo,
    lines.map(({ after = 3 }) => after),
  );
  return lines.map(({ author, body, file }, index) => {
    const at = times[index]!;
    if (!file) {
      return { author: userAddress(author), ...withMentions(body), at };
    }
    const upload = uploadNamed(file);
    const references = [fileReference({ id: file, name: file, size: upload.content.length }, upload)];
    return { author: userAddress(author), body, references, metadata: { name: file }, at };
  });
}

function seedTopics(site: Site, story: Story, group: Group, lines: StoryLine[]): void {
  // `on` counts lines from zero but message ids count from one, so `on: 0` hangs on the message
  // whose id ends in `-1`.
  group.topics?.forEach(({ on, replies }, index) => {
    const id = `${group.id}-topic-${index + 1}`;
    const parent = lines[on]!;
    const creator: Addr = userAddress(replies[0]!.author);
    const answers = storyLines(site, replies, group.hoursAgo);
    // The topic must not begin before the message it hangs on. With that message at 10:00:00 and a
    // first answer at 10:05:00 it begins at 10:04:01, and the copy of the message follows at
    // 10:04:02.
    const at = Math.max(parent.at, answers[0]!.at - 60_000) + 1000;
    story.begin(
      at,
      {
        id,
        account_id: accountId,
        kind: 'thread',
        creator,
        parent_id: group.id,
        parent_message_id: `${group.id}-${on + 1}`,
      },
      [{ jid: creator, affiliation: 'owner' }],
      () => {
        // As in the app, authors in a subtopic follow it.
        for (const { author } of [parent, ...answers]) {
          changeView(site, author, id, { push_notifications: 1 });
        }
      },
    );
    // The topic opens with the parent message under the name of the topic's creator; the real
    // author is kept in `data`.
    const copy = { ...parent, author: creator, data: { parent_message_from: parent.author }, at: at + 1000 };
    story.tell(id, [copy, ...answers]);
  });
}

function seedGroup(site: Site, story: Story, group: Group): void {
  const lines = storyLines(site, group.lines, group.hoursAgo);
  // The first member becomes the owner and also the creator, so a group needs at least one and
  // their order matters.
  const members = group.members.map((id, index) => ({
    jid: userAddress(id),
    affiliation: index ? ('member' as const) : ('owner' as const),
  }));
  const creator = members[0]!.jid;
  story.begin(
    lines[0]!.at - 60_000,
    { id: group.id, account_id: accountId, kind: 'group', name: group.name, creator },
    members,
    () => {
      for (const { author, file } of group.lines) {
        if (file) {
          keepFile(site, userAddress(author), group.id, uploadNamed(file), file);
        }
      }
    },
  );
  story.tell(group.id, lines);
  seedTopics(site, story, group, lines);
}

export function seedGroups(site: Site, story: Story): void {
  for (const group of groups) {
    seedGroup(site, story, group);
  }
  // Remarks get a gap of 4 and reports of a batch one of 21, in place of the usual 3.
  const log = roastLog(1000).map((line, index) => ({ ...line, after: index % 2 ? 4 : 21 }));
  const members = ['amara', 'oskar', 'yusuf', 'emil', 'admin', 'agent'];
  seedGroup(site, story, { id: 'roast-log', name: 'Roast log', members, hoursAgo: 0.6, lines: log });
}

/** The linked pages don't exist, so their previews are made up. */
const pages = [
  {
    address: 'https://brightwater.example/cold-brew',
    title: 'Cold brew by Brightwater',
    description: 'Slow, cold and clear: steeped for 18 hours.',
    image: 'cold-brew-bottle.png',
  },
  {
    address: 'https://brightwater.example/news/autumn',
    title: 'What the rain did in Huila',
    description: 'A letter from the farms, and three coffees for the dark season.',
    image: 'plantation.png',
  },
  { address: 'https://festival.example/programme', title: 'Coffee festival: the programme', description: '' },
];

export function seedPages(site: Site): void {
  for (const { address, title, description, image } of pages) {
    // `good_until` lies beyond any real date, so the invented preview doesn't run out.
    site.db.insert('link_previews', {
      address,
      data: JSON.stringify({ 'og:url': address, 'og:title': title, 'og:description': description }),
      image_id: image,
      good_until: Number.MAX_SAFE_INTEGER,
    });
  }
}
