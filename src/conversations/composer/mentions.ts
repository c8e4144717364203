import type { TextWithMentions } from '../../messaging/drafts/WrittenText';
import { MessageReference } from '../../messaging/messages/MessageReference';
import type { Person } from '../../people/team/Person';

/** From this length on a word is looked up as the beginning of a name also without an "@". */
const SHORTEST_NAME_START = 3;

/** The end of the text, as far as it may be the beginning of a member's name. */
export function getMentionText(text: string): string {
  const lastWord = text.slice(text.lastIndexOf(' ') + 1);
  const mark = lastWord.indexOf('@');
  if (mark >= 0) {
    return lastWord.slice(mark);
  }
  return lastWord.length >= SHORTEST_NAME_START ? lastWord : '';
}

/** Replaces the beginning of a name at the end of the text with the member's full name. */
export function insertMention(
  { text, references }: TextWithMentions,
  { name, jid }: Person,
): TextWithMentions {
  const before = text.slice(0, text.length - getMentionText(text).length);
  const begin = before.length;
  const mention = new MessageReference({
    type: 'mention',
    begin,
    end: begin + name.length,
    uri: jid!,
    text: name,
  });
  // Duplicate: the same name is chosen again after only the space after it was deleted.
  const former = references.filter(({ end }) => end <= begin);
  return { text: `${before}${name} `, references: [...former, mention] };
}

/** A mention lasts only as long as its name stays where it was inserted. */
export function keepReferences(
  text: string,
  references: readonly MessageReference[],
): readonly MessageReference[] {
  const kept = references.filter(
    ({ type, text: name, begin }) => type !== 'mention' || text.startsWith(name, begin),
  );
  return kept.length < references.length ? kept : references;
}
