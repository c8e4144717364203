/*
 * Tests dialogs from the outside: each test draws them with certain props, changes these by
 * drawing again, and checks the texts on screen, the callbacks and the fields of a fake navigation
 * store. Moving in and out takes time, so what follows an animation is awaited, while what has to
 * happen at once is checked without waiting.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { Text } from 'react-native';
import { draw, see } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { CoveredScreenContext } from '../screens/CoveredScreenContext';
import { OpenLinkContext } from '../text/OpenLinkContext';
import { ModalDialog } from './ModalDialog';

/**
 * One object for all tests: the dialogs write to it, and the tests read the same fields back.
 */
const navigationStore = { modalOpened: false, modalOpenedName: '', updateStatusBarColor: jest.fn() };

beforeEach(() => {
  setStores({ navigationStore });
  // Resets the fields in place, as the object is shared. The calls counted by the mock are not
  // reset here.
  Object.assign(navigationStore, { modalOpened: false, modalOpenedName: '' });
});

test('the status bar follows the dialog that was opened last', async () => {
  const dialogs = (first: boolean, second: boolean) => (
    <>
      <ModalDialog name="first" title="First" visible={first} />
      <ModalDialog name="second" title="Second" visible={second} />
    </>
  );
  const isGone = (title: string) => waitFor(() => expect(screen.queryByText(title)).toBeNull());
  await draw(dialogs(true, false));
  expect(navigationStore).toMatchObject({ modalOpened: true, modalOpenedName: 'first' });
  await screen.rerender(dialogs(true, true));
  // The second dialog counts as opened although it still waits for its turn behind the first: the
  // store follows `visible`, not what is drawn.
  expect(navigationStore).toMatchObject({ modalOpened: true, modalOpenedName: 'second' });
  // The name in the store is "second", so closing that dialog resets both fields, even with the
  // first one still visible.
  await screen.rerender(dialogs(true, false));
  expect(navigationStore).toMatchObject({ modalOpened: false, modalOpenedName: '' });
  await isGone('Second');

  // Forgets the calls so far, so that the check below covers only the closing of the first dialog.
  // The name is empty by then and doesn't match "first", so nothing may be updated.
  navigationStore.updateStatusBarColor.mockClear();
  await screen.rerender(dialogs(false, false));
  expect(navigationStore.updateStatusBarColor).not.toHaveBeenCalled();
  await isGone('First');
});

test('a dialog stays until its owner hides it, and reports when it is shown and hidden', async () => {
  const told: string[] = [];
  const tell = (what: string) => () => told.push(what);
  const dialog = (visible: boolean) => (
    <ModalDialog
      name="question"
      visible={visible}
      title="Leave?"
      closeButton
      buttons={[{ id: 1, text: 'Leave', callback: tell('left') }]}
      onShow={tell('shown')}
      onClose={tell('close')}
      onHide={tell('hidden')}
    />
  );
  await draw(dialog(true));
  await waitFor(() => expect(told).toEqual(['shown']));
  await see();
  await fireEvent.press(screen.getByRole('button', { name: 'Leave' }));
  await fireEvent.press(screen.getByRole('button', { name: 'Close' }));
  // What Android's back button triggers. It calls `onClose` like the cross does, hence "close"
  // twice in the list below.
  await fireEvent(screen.getByLabelText('Leave?'), 'requestClose');
  expect(told).toEqual(['shown', 'left', 'close', 'close']);
  // Throws if the text is missing, so it checks that neither the button nor the two requests have
  // removed the dialog.
  screen.getByText('Leave?');

  await screen.rerender(dialog(false));
  await waitFor(() => expect(told.at(-1)).toBe('hidden'));
  expect(screen.queryByText('Leave?')).toBeNull();
});

test('the dialog of a covered screen is removed, and shown again with the screen if it is still visible', async () => {
  const onHide = jest.fn();
  const covered = (isCovered: boolean, visible: boolean) => (
    <CoveredScreenContext value={isCovered}>
      <ModalDialog name="any" title="Call?" visible={visible} onHide={onHide} />
    </CoveredScreenContext>
  );
  await draw(covered(false, true));
  // Covering skips the animation, so the text has to be gone without waiting.
  await screen.rerender(covered(true, true));
  expect(screen.queryByText('Call?')).toBeNull();
  await screen.rerender(covered(false, true));
  screen.getByText('Call?');
  // The dialog was removed from the screen but stayed `visible`, which doesn't count as hidden.
  expect(onHide).not.toHaveBeenCalled();
  await screen.rerender(covered(true, false));
  expect(screen.queryByText('Call?')).toBeNull();
  expect(onHide).toHaveBeenCalledTimes(1);
});

// The second dialog stands first in the tree, which shows that the turn goes by the time of
// opening and not by position.
test('a dialog is shown only after the previous one has disappeared', async () => {
  const dialogs = (first: boolean, second: boolean) => (
    <>
      <ModalDialog name="second" title="Second" visible={second} />
      <ModalDialog name="first" title="First" visible={first} />
    </>
  );
  await draw(dialogs(true, false));
  await screen.rerender(dialogs(true, true));
  screen.getByText('First');
  expect(screen.queryByText('Second')).toBeNull();
  await screen.rerender(dialogs(false, true));
  // The first dialog is still fading out here, so the second has to wait although it is the only
  // visible one.
  expect(screen.queryByText('Second')).toBeNull();
  await waitFor(() => screen.getByText('Second'));
  expect(screen.queryByText('First')).toBeNull();
});

test('a notice keeps its HTML, without scripts', async () => {
  // Reports the link as handled at once, which is what leads to the `onClose` call checked at the
  // end.
  const openLink = jest.fn((_url: string, onHandled?: () => void) => onHandled?.());
  const onClose = jest.fn();
  const body = `<p>One &amp; <b>two</b></p><script>three</script>
    <p><a href="kalvora://People">People</a> <a href="javascript:alert()">Run</a></p><ol><li>First</li></ol>`;
  await draw(
    <OpenLinkContext value={openLink}>
      <ModalDialog name="notice" visible body={body} displayBodyAsHTML onClose={onClose} />
    </OpenLinkContext>,
  );
  await waitFor(() => screen.getByText('One & two'));
  screen.getByText('1.');
  expect(screen.queryByText(/three/)).toBeNull();
  // Of the two links in the body, the one with the script address must not become a link.
  expect(screen.getAllByRole('link')).toHaveLength(1);
  await see();
  await fireEvent.press(screen.getByRole('link', { name: 'People' }), { preventDefault() {} });
  expect(openLink).toHaveBeenCalledWith('kalvora://People', expect.any(Function));
  expect(onClose).toHaveBeenCalled();
});

// Each row has a name, the props that differ, and all texts expected on screen in their order. The
// props are spread last, so they win over the common ones.
test.each([
  ['waiting', { progress: true }, []],
  ['a waiting sheet', { progress: true, bottomSheet: true }, ['Title', 'Body']],
  ['options', { bottomSheet: true }, ['Title', 'Body', 'Option']],
  ['a view of its own', { children: <Text>Own</Text> }, ['Own']],
])('%s', async (_, props, texts) => {
  await draw(
    <ModalDialog
      name="any"
      visible
      title="Title"
      body="Body"
      bottomSheetOptions={[<Text key="1">Option</Text>]}
      {...props}
    />,
  );
  expect(screen.queryAllByText(/./).map(({ children }) => children.join(''))).toEqual(texts);
});
