/*
 * Drives the form container through simulated scroll events, its ref methods and its header props,
 * and checks what reaches the scroll view or the screen.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { type ScrollView, Text } from 'react-native';
import { draw } from '../../testing/draw';
import { type FormScroll, FormScrollContainer } from './FormScrollContainer';

test.each([
  [399.2, 1],
  [398.9, 0],
])('scrolled to %d, the end has been reached %i times', async (y, times) => {
  const onEndReached = jest.fn();
  await draw(
    <FormScrollContainer onEndReached={onEndReached}>
      <Text>Content</Text>
    </FormScrollContainer>,
  );
  await fireEvent.scroll(screen.root!.queryAll(({ type }) => type === 'RCTScrollView')[0]!, {
    nativeEvent: { layoutMeasurement: { height: 600 }, contentOffset: { y }, contentSize: { height: 1000 } },
  });
  expect(onEndReached).toHaveBeenCalledTimes(times);
});

test('a container that sticks to its end counts scroll offsets from there', async () => {
  const form = createRef<FormScroll>();
  let scrollView: unknown;
  await draw(
    <FormScrollContainer
      ref={form}
      setRef={(view) => {
        scrollView = view;
      }}
      stickToBottom
    >
      <Text>Content</Text>
    </FormScrollContainer>,
  );
  // Spying after the mount works because the container looks up the method on this same object at
  // each call.
  const scrollTo = jest.spyOn(scrollView as ScrollView & { scrollTo(): void }, 'scrollTo');
  form.current!.scrollToEnd();
  form.current!.scrollTo(200);
  // The area is mirrored, so its end is offset 0, and 200 is passed on unchanged as the distance
  // from there.
  expect(scrollTo.mock.calls).toEqual([[{ x: 0, y: 0, animated: true }], [{ x: 0, y: 200, animated: true }]]);
});

test('the container’s own header is left out when the navigator draws one', async () => {
  const header = <Text>Header</Text>;
  await draw(<FormScrollContainer header={header}>{null}</FormScrollContainer>);
  screen.getByText('Header');
  await screen.rerender(
    <FormScrollContainer header={header} hasNavigationHeader>
      {null}
    </FormScrollContainer>,
  );
  expect(screen.queryByText('Header')).toBeNull();
});
