/*
 * Draws `TextMessage` as a whole, with its real bubble, text parts and link previews; the service
 * that supplies page data and `openUrl` are mocks. The tests fill `mockPages` before they draw,
 * since the previews are asked for as soon as a message appears. The last test plays Android's
 * layout events to check the measured text width.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { type ComponentProps, createElement } from 'react';
import { DeviceEventEmitter, Platform, StyleSheet, type TextStyle } from 'react-native';
import { MessageReference } from '../../messaging/messages/MessageReference';
import { openUrl } from '../../platform/links/__mocks__/openUrl';
import { draw } from '../../testing/draw';
import { Palette } from '../../ui/tokens/Palette';
import { TEXT_VIEW_WIDTH_CHANGED } from './MeasuredTextView';
import { TextMessage } from './TextMessage';

/**
 * Page data by address. Jest lifts `jest.mock` above the other code and lets its factory use outer
 * variables only if their names begin with "mock".
 */
const mockPages: Record<string, object> = {};
/**
 * An address that is not in `mockPages` fails, like a page whose data can't be had.
 */
const mockGetOGData = jest.fn(async (address: string) => mockPages[address] ?? Promise.reject(new Error()));
jest.mock('../../app/session/coreClient', () => ({
  getCoreClient: async () => ({ OpenGraph: { getOGData: mockGetOGData } }),
}));

type Message = Partial<ComponentProps<typeof TextMessage>>;
/**
 * A test names only what differs from an incoming "Hi", as its fields are spread last.
 */
const show = (message: Message) =>
  draw(createElement(TextMessage, { isIncoming: true, messageId: 'a', content: 'Hi', ...message }));
/**
 * Flattening lets later styles win, as on the screen, so the red of an undelivered message is seen
 * instead of the fill below it.
 */
const look = (element: { props: { style?: unknown } }) =>
  StyleSheet.flatten(element.props.style as TextStyle);

const sides = { left: 'flex-start', right: 'flex-end' };
const { Accent, AlertRed, DarkBlue, DarkGrey, LightBlue, LightGrey, Malibu, SoftAccent, White } = Palette;

// Notes stand on the right although `show` makes them incoming, because a note is checked first.
// The channel changes the fill but not the side. White text turns dark on the pale fills: those of
// read-only SMS messages and of undelivered ones.
test.each<[Message, keyof typeof sides, string, string]>([
  [{}, 'left', LightGrey, DarkBlue],
  [{ isIncoming: false }, 'right', Accent, White],
  [{ isIncoming: false, readOnly: true }, 'right', LightBlue, White],
  [{ isInternalNote: true }, 'right', `${SoftAccent}4D`, DarkBlue],
  [{ isInternalNote: true, readOnly: true }, 'right', `${DarkGrey}26`, DarkBlue],
  [{ channel: 'sms' }, 'left', Malibu, White],
  [{ channel: 'sms', readOnly: true }, 'left', `${Malibu}26`, DarkBlue],
  [{ isIncoming: false, ack: 'SENT' }, 'right', Accent, White],
  [{ isIncoming: false, channel: 'sms', ack: 'RESEND' }, 'right', `${AlertRed}32`, DarkBlue],
])('the look of %j', async (message, side, fill, color) => {
  await show(message);
  const text = screen.getByText('Hi');
  // Counts on the column standing directly above the bubble in the tree.
  const bubble = text.parent!;
  expect(look(text)).toMatchObject({ color });
  expect(look(bubble)).toMatchObject({ backgroundColor: fill });
  expect(look(bubble.parent!)).toMatchObject({ alignItems: sides[side] });
});

test('mentions are highlighted, and a tap on a link opens it without selecting the message', async () => {
  const onPress = jest.fn();
  const onLongPress = jest.fn();
  // `end` is exclusive: in "Hi, Ann", the name takes the places 4 to 6.
  const references = [new MessageReference({ type: 'mention', begin: 4, end: 7, text: 'Ann' })];
  await show({ content: 'Hi, Ann, see kalvora.com', references, onPress, onLongPress });
  const link = screen.getByText('kalvora.com');
  // The second argument is the event that the link's handler gets.
  await fireEvent.press(link, { preventDefault() {} });
  expect(openUrl).toHaveBeenCalledWith('http://kalvora.com');
  expect(onPress).not.toHaveBeenCalled();
  // The link has a long press of its own, which must be passed on to the message's handler. A
  // mention has no handler, so a tap on it reaches the bubble.
  await fireEvent(link, 'longPress');
  expect(onLongPress).toHaveBeenCalledTimes(1);
  await fireEvent.press(screen.getByText('Ann'));
  expect(onPress).toHaveBeenCalledTimes(1);
});

describe('link previews', () => {
  // The tests compare whole lists and counts of calls, so earlier calls must be forgotten.
  // `clearAllMocks` keeps the implementations, and `mockPages` keeps its entries.
  beforeEach(() => jest.clearAllMocks());

  test('are shown once all are loaded, and open only web pages', async () => {
    mockPages['http://a.com'] = { 'og:title': 'Page A', 'og:url': 'https://a.com/page' };
    mockPages['http://b.com'] = { 'og:title': 'Page B', 'og:url': 'tel:+46701740699' };
    // The mail address gives no preview, so there are three: page A twice and page B once.
    await show({ content: 'a.com b.com a.com or ann@b.com' });
    expect(await screen.findAllByText('Page A')).toHaveLength(2);
    await fireEvent.press(screen.getByText('Page B'));
    await fireEvent.press(screen.getAllByText('Page A')[0]!);
    // Page B names a `tel:` address as its own, so the address of the link is opened instead.
    expect(openUrl.mock.calls).toEqual([['http://b.com'], ['https://a.com/page']]);

    // One page that fails holds back all the previews of the message, even that of a.com, which
    // has data.
    await show({ content: 'a.com gone.com' });
    // Nothing signals that previews will not come, so the test gives the failed load time to
    // settle.
    await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
    expect(screen.queryByText('Page A')).toBeNull();
  });

  test('need a title or a picture that can be loaded', async () => {
    mockPages['http://c.com'] = { 'og:description': 'Only this' };
    mockPages['http://d.com'] = { 'og:image': 'http://d.com/x.png', 'og:description': 'With a picture' };
    await show({ content: 'c.com d.com' });
    await screen.findByText('With a picture');
    expect(screen.queryByText('Only this')).toBeNull();
    // Only d.com has a picture, so the first image is its. It has no title either, and the failure
    // leaves nothing to show.
    await fireEvent(screen.root!.queryAll(({ type }) => type === 'Image')[0]!, 'error');
    expect(screen.queryByText('With a picture')).toBeNull();
  });

  test('are loaded only for the first few links', async () => {
    // All 5000 addresses differ, so the count of 10 comes from a limit and not from repeated
    // links.
    await show({ content: Array.from({ length: 5000 }, (_, number) => `${number}.com`).join(' ') });
    expect(mockGetOGData).toHaveBeenCalledTimes(10);
  });
});

test('Android reports the width of the longest line of a wrapped text', async () => {
  // Must come before `show`, as `MeasuredTextView` looks at the platform when it is drawn.
  jest.replaceProperty(Platform, 'OS', 'android');
  const onWidth = jest.fn();
  const listener = DeviceEventEmitter.addListener(TEXT_VIEW_WIDTH_CHANGED, onWidth);
  await show({ content: 'Two lines' });
  const text = screen.getByText('Two lines');
  // The lines are reported before the view, so at the second call the new lines first meet the old
  // view width of 80.2, which is too small to report anything.
  const lay = async (view: number, ...lines: number[]) => {
    await fireEvent(text, 'textLayout', { nativeEvent: { lines: lines.map((width) => ({ width })) } });
    await fireEvent(text, 'layout', { nativeEvent: { layout: { width: view } } });
  };
  // 80.2 is rounded up to 81, and the view is not wider than that. At 171.4 the result is 172,
  // which is less than 200, so it is reported.
  await lay(80.2, 80.2, 12);
  expect(onWidth).not.toHaveBeenCalled();
  await lay(200, 171.4, 60);
  expect(onWidth.mock.lastCall).toEqual([{ messageId: 'a', width: 172 }]);
  // The emitter is shared by the whole app, so the listener would outlive this test.
  listener.remove();
});
