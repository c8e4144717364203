/*
 * Draws a paged list in Jest and checks that rows keep their place when others change, that a tap
 * reaches the row the user saw, and that a lost page is requested again. The rows and the flag for
 * their end are MobX boxes which one shared list reads, so a test sets them in an action and the
 * list follows. The tests go on with the rows that the one before has left. No real layout takes
 * place, so sizes and scroll positions are sent as events, and fake timers are moved on by hand.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { observable, runInAction } from 'mobx';
import { StyleSheet, Text, type ViewStyle } from 'react-native';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { PagedList } from './PagedList';
import { PagedRows } from './PagedRows';

const ROW_HEIGHT = 96;
/**
 * At 96 a row, 600 / 96 = 6.25 rows fit on the screen, so most of the 30 lie outside it.
 */
const HEIGHT = 600;

const rows = observable.box<readonly string[]>(Array.from({ length: 30 }, (_, place) => `Row ${place}`));
const isComplete = observable.box(true);
const loadNext = jest.fn();
const list = new PagedRows<string>({
  getRows: () => rows.get(),
  isComplete: () => isComplete.get(),
  isReady: () => true,
  loadNext,
});

type Drawn = Parameters<Parameters<NonNullable<typeof screen.root>['queryAll']>[0]>[0];
const styleOf = ({ props }: Drawn) => StyleSheet.flatten(props.style as ViewStyle) ?? {};
const scroller = () => screen.root!.queryAll(({ type }) => type === 'RCTScrollView')[0]!;
const drawn = () => scroller().queryAll((view) => styleOf(view).position === 'absolute');

/** Tells the list its size and that of its rows, as a phone does. */
async function measure(): Promise<void> {
  // The views are collected before the first event, so rows that are drawn in response to it get
  // their size only at the next call.
  for (const view of [scroller(), ...drawn()].filter(({ props }) => props.onLayout)) {
    const height = view === scroller() ? HEIGHT : ROW_HEIGHT;
    await fireEvent(view, 'layout', { nativeEvent: { layout: { x: 0, y: 0, width: 375, height } } });
  }
  await act(() => jest.advanceTimersByTimeAsync(1000));
}

async function scrollTo(y: number): Promise<void> {
  const contentSize = { width: 375, height: rows.get().length * ROW_HEIGHT };
  const layoutMeasurement = { width: 375, height: HEIGHT };
  await fireEvent.scroll(scroller(), {
    nativeEvent: { contentOffset: { x: 0, y }, contentSize, layoutMeasurement },
  });
  await measure();
}

/** Seen from the first view of the list, which the phone holds in place when the others move. */
function placeOf(text: string): number {
  const [held, ...others] = drawn();
  const row = others.find((view) => view.queryAll(({ children }) => children.join('') === text).length > 0);
  // Only the distance counts: tops of 100 and 1252 give 1152, and still do when both grow by 96. A
  // row that isn't drawn makes this throw.
  return Number(styleOf(row!).top) - Number(styleOf(held!).top);
}

async function drawList(onPress?: (row: string) => void): Promise<void> {
  await draw(
    <PagedList
      list={list}
      renderRow={({ item }) => (
        <PlatformTouchable onPress={() => onPress?.(item)}>
          <Text>{item}</Text>
        </PlatformTouchable>
      )}
      keyOf={(row) => row}
      rowHeight={ROW_HEIGHT}
      empty={null}
    />,
  );
  await measure();
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** With one of the rows in another place. */
function move(from: number, to: number): readonly string[] {
  const others = rows.get().toSpliced(from, 1);
  // `to` counts without the moved row: of 30 rows 29 are left, so `move(0, 29)` puts the first one
  // at the very end.
  return others.toSpliced(to, 0, rows.get()[from]!);
}

test('further down the rows stay in their places when others come, go and move', async () => {
  await drawList();
  expect(list.isAtStart).toBe(true);
  await scrollTo(1000);
  expect(list.isAtStart).toBe(false);
  const before = placeOf('Row 12');
  // At 1000 / 96 = 10.4 the row at place 10 is the upper one, partly cut off, and Row 12 is fully
  // in view.
  const firstOnScreen = 10;
  for (const change of [
    () => rows.get().slice(1),
    () => ['New', ...rows.get()],
    () => move(0, 29),
    () => move(29, 0),
    () => move(firstOnScreen, 0),
    () => move(firstOnScreen, 29),
  ]) {
    // The changes build on each other: the second one brings the rows back to 30, which the moves
    // to and from place 29 need.
    await act(async () => runInAction(() => rows.set(change())));
    await measure();
    expect(placeOf('Row 12')).toBe(before);
  }
});

test('a tap goes to the row that the user has seen there', async () => {
  const tapped: string[] = [];
  await drawList((row) => tapped.push(row));
  // Its rows are there only once it knows its own size.
  await measure();
  const [first, second, third, fourth, ...others] = rows.get();
  /** The row that a tap on this one presses as soon as the others have moved. */
  const tapAfter = async (changed: readonly (string | undefined)[], row: string | undefined) => {
    tapped.length = 0;
    await act(async () => runInAction(() => rows.set(changed as string[])));
    // Pressed before `measure` moves the timers on, so the change is still fresh.
    await fireEvent.press(screen.getByText(row!));
    await measure();
    return tapped[0];
  };
  // `first` now stands where `second` was, so the tap was meant for `second`.
  expect(await tapAfter([fourth, first, second, third, ...others], first)).toBe(second);
  // Only the end has changed. `first` hasn't moved and gets its own tap.
  expect(await tapAfter([fourth, first, second, third, ...others, 'Last'], first)).toBe(first);
  // `first` has moved up to where `fourth` was. That one is gone, so nothing may be pressed.
  expect(await tapAfter([first, second, third, ...others], first)).toBeUndefined();
  expect(await tapAfter([first, second, third, ...others], first)).toBe(first);

  await scrollTo(200);
  // Away from the start the rows are held in place, so one that comes above them doesn't redirect
  // the tap.
  expect(await tapAfter(['Newest', first, second, third, ...others], third)).toBe(third);
});

test('a page that is gone again, such as with a new connection, is asked for once more', async () => {
  setStores({ userStore: { uniqueLocalId: 'session', throwIfOtherUser() {} } });
  const change = (changed: readonly string[]) => act(async () => runInAction(() => rows.set(changed)));
  await drawList();
  const firstPage = rows.get();
  loadNext.mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, 100));
    await change([...firstPage, ...firstPage.map((row) => `After ${row}`)]);
    // More is to come after the first call, and nothing after the second.
    runInAction(() => isComplete.set(loadNext.mock.calls.length > 1));
  });
  runInAction(() => isComplete.set(false));
  const close = list.show();
  // With 30 rows this is 30 * 96 - 600 = 2280, the furthest that the list can scroll.
  const scrollToEnd = () => scrollTo(firstPage.length * ROW_HEIGHT - HEIGHT);
  await scrollToEnd();
  expect(loadNext).toHaveBeenCalledTimes(1);
  // Takes the second page away again, so that the same end is reached twice.
  await change(firstPage);
  await scrollToEnd();
  expect(loadNext).toHaveBeenCalledTimes(2);
  close();
});
