/*
 * Drives the avatar components with a real ImagesStore and a fake download layer, so that a test
 * decides when a picture arrives or fails. New stores are built before each test, and the shared
 * `downloads` map is emptied. The download tests register an address, draw an avatar, settle the
 * download under that address inside `act`, and read the result through `shown`. The others check
 * colours, initials and which picture a conversation asks for.
 */
import { act, screen } from '@testing-library/react-native';
import { observable, runInAction } from 'mobx';
import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { downloads } from '../../platform/storage/__mocks__/imageCache';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { Palette } from '../tokens/Palette';
import { Avatar } from './Avatar';
import { avatarInitials, ConversationAvatar } from './ConversationAvatar';
import { ImagesStore } from './ImagesStore';
import { getRandomColor } from './randomColors';

const URL = 'https://pictures.example/ann';
let imagesStore: ImagesStore;
let peopleStore: { isUpToDate: boolean };

beforeEach(() => {
  imagesStore = new ImagesStore();
  peopleStore = { isUpToDate: false };
  setStores({
    imagesStore,
    peopleStore,
    contactsStore: { getContactByJid: () => ({ avatar: 'contact' }) },
    locationStore: {
      getCountryByCountryName: (name: string) => (name === 'Sweden' ? { shortCode: 'SE' } : undefined),
    },
  });
  downloads.clear();
});

/**
 * Hidden elements are included, so letters kept from screen readers count as well. `picture` is
 * undefined when no Image is drawn.
 */
const shown = () => ({
  letters: screen
    .queryAllByText(/./, { includeHiddenElements: true })
    .map(({ children }) => children.join('')),
  picture: screen.root!.queryAll(({ type }) => type === 'Image')[0]?.props.source.uri,
});

test('fallback: a letter is shown until the picture is there, and again when it is gone', async () => {
  imagesStore.makeCustomAvatar(URL, 'ann');
  await draw(<Avatar src="ann" text="  ann" />);
  expect(shown()).toEqual({ letters: ['A'], picture: undefined });

  await act(async () => downloads.get(URL)!.succeed());
  const { picture } = shown();
  expect(shown()).toEqual({ letters: [], picture: expect.stringContaining('file://') });

  // A reload keeps the old file on screen while the new download is pending. Only its failure
  // brings the letter back.
  await act(() => imagesStore.reloadAvatar('ann'));
  expect(shown().picture).toBe(picture);
  await act(async () => downloads.get(URL)!.fail(404));
  expect(shown()).toEqual({ letters: ['A'], picture: undefined });
});

test('the picture is downloaded when its address is set or renewed while the avatar is shown', async () => {
  await draw(<Avatar src="ann" text="Ann" />);
  for (const _ of ['comes', 'is told anew']) {
    // Emptied so that the `get` below can only find a download started in this pass. The second
    // pass sets the same address as the first, and that must still start one.
    downloads.clear();
    await act(async () => imagesStore.makeCustomAvatar(URL, 'ann'));
    await act(async () => downloads.get(URL)!.succeed());
    expect(shown()).toEqual({ letters: [], picture: expect.stringContaining('file://') });
  }
});

test('after a new connection pictures are downloaded again when they are next shown, and after that no more', async () => {
  // Both pictures are loaded up front but only ann is drawn, which leaves one picture to renew on
  // screen and one off it. The id cy, added below, has no address and must start nothing.
  for (const id of ['ann', 'bob']) {
    imagesStore.makeCustomAvatar(`${URL}/${id}`, id);
    imagesStore.resolveAvatar(id);
    await act(async () => downloads.get(`${URL}/${id}`)!.succeed());
  }
  await draw(<Avatar src="ann" text="Ann" />);
  const { picture } = shown();
  downloads.clear();

  await act(() => {
    for (const id of ['ann', 'bob', 'cy']) {
      imagesStore.renewMember(id);
    }
  });
  expect([...downloads.keys()]).toEqual([`${URL}/ann`]);
  expect(shown()).toEqual({ letters: [], picture });
  await act(async () => downloads.get(`${URL}/ann`)!.succeed('another one'));
  expect(shown()).toEqual({ letters: [], picture: expect.not.stringContaining(picture) });

  await draw(<Avatar src="bob" text="Bob" />);
  expect([...downloads.keys()]).toEqual([`${URL}/ann`, `${URL}/bob`]);

  downloads.clear();
  // With the flag set, renewing starts no download, even for the avatar on screen.
  peopleStore.isUpToDate = true;
  await act(() => imagesStore.renewMember('bob'));
  expect(downloads.size).toBe(0);
});

test('a file that the system has removed is downloaded again, once', async () => {
  const avatar = imagesStore.makeCustomAvatar(URL, 'ann');
  runInAction(() => Object.assign(avatar, { state: 'LOADED', localPath: 'file:///gone' }));
  await draw(<Avatar src="ann" text="Ann" />);
  expect(downloads.size).toBe(0);
  const lose = () => act(() => screen.root!.queryAll(({ type }) => type === 'Image')[0]!.props.onError());
  await lose();
  expect(shown().letters).toEqual(['A']);
  await act(async () => downloads.get(URL)!.succeed());
  expect(shown().letters).toEqual([]);

  downloads.clear();
  // The hook remembers which id it has retried, so a second failure of the same avatar doesn't ask
  // the store again.
  await lose();
  expect(downloads.size).toBe(0);
});

// The emoji takes two UTF-16 units, so cutting the text by units would split it. An inline picture
// and the phone avatar show no letter even when there is a text.
test.each([
  [{ text: 'jo lee', isCsg: true }, ['JO']],
  [{ text: '🔥 fire' }, ['🔥']],
  [{ text: 'Ann', src: 'data:image/png;base64,AA' }, []],
  [{ text: 'Ann', src: PHONE_AVATAR_SRC }, []],
  [{ src: 'nobody' }, []],
])('an avatar with %j shows %j', async (props, letters) => {
  await draw(<Avatar {...props} />);
  expect(shown().letters).toEqual(letters);
});

test('the digits of an address determine the colour. Fallback: the person’s id', async () => {
  // A text of digits is taken modulo the five colours: 12 gives place 2, while 4 and 9 both give
  // place 4. Zero counts as a value, so it gives place 0 and not a random colour.
  expect(['12', '4', '9', 0].map((value) => getRandomColor(value))).toEqual([
    Palette.Madang,
    Palette.LightPurple,
    Palette.LightPurple,
    Palette.LightPurple,
  ]);
  const colorOf = async (avatar: ReactElement) => {
    const { unmount } = await draw(avatar);
    const letter = screen.getByText('A', { includeHiddenElements: true });
    const { backgroundColor } = StyleSheet.flatten(letter.parent!.props.style);
    await unmount();
    return backgroundColor;
  };
  const visits = [];
  // The address has no digits, so the id decides: its letters sum to 97 + 110 + 110 = 317, which
  // is place 2. The text changes on each visit to show that it plays no part, and with twenty
  // fresh mounts a random colour would hardly pass.
  for (let visit = 0; visit < 20; visit++) {
    visits.push(await colorOf(<Avatar src="ann" text={`Ann${visit}`} uniqueValue="ann@chat.test" />));
  }
  expect(new Set(visits)).toEqual(new Set([getRandomColor('ann')]));
});

test.each([
  [{ firstName: 'ann', lastName: 'lee' }, 'al'],
  [{ lastName: 'lee' }, 'l'],
  [{ address: { country: 'Sweden' } }, 'SE'],
  [{ address: { country: 'Atlantis' } }, '+4670'],
  [{}, '+4670'],
  [undefined, ''],
])('a customer known by %j has the initials "%s"', (known, initials) => {
  // `known` is spread last, so it overrides the defaults, while undefined is passed on as it is.
  expect(avatarInitials(known && ({ address: {}, name: '+4670', ...known } as never))).toBe(initials);
});

// The phone number row is also a subconversation, which shows that the number's own picture goes
// before the author's. A null avatar falls back to the contact's.
test.each([
  [
    'a phone number',
    { people: [{ data: { type: 'PHONE_NUMBER', avatar: 'phone' } }], isSubConversation: true },
    'phone',
  ],
  [
    'a subtopic',
    { isSubConversation: true, firstMessage: { messageAuthor: { avatar: 'author' } } },
    'author',
  ],
  ['a chat', { people: [{ data: { avatar: 'ann' } }] }, 'ann'],
  ['a chat with a contact', { people: [{ data: { avatar: null } }] }, 'contact'],
  ['an empty chat', {}, undefined],
])('%s shows the right picture', async (_, conversation, id) => {
  await draw(
    <ConversationAvatar
      conversation={{ people: [], name: 'Chat', ...conversation } as never as Conversation}
    />,
  );
  expect([...imagesStore.avatars.keys()]).toEqual(id ? [id] : []);
});

test('a group shows its first two members, and not one who has left', async () => {
  // Observable, so that removing a member redraws the group without a new prop.
  const members = observable([{ name: 'ann' }, { name: 'bo' }]);
  const group = { isGroup: true, getLastParticipants: () => members.map((data) => ({ data })) };
  await draw(<ConversationAvatar conversation={group as never} />);
  expect(shown().letters).toEqual(['B', 'A']);
  await act(async () => runInAction(() => members.pop()));
  expect(shown().letters).toEqual(['A']);
});
