/*
 * Runs frozen screens in a React root of their own, without `act`, and watches redraws with a
 * profiler: suspended screens must not keep React busy, and must show their latest state once
 * uncovered.
 */
import { Profiler, useEffect, useState } from 'react';
import { Text } from 'react-native';
import { createRoot } from 'test-renderer';
import { Freeze } from './Freeze';

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

/**
 * Setters by counter name, through which the test changes a screen's state from outside, even
 * while it is suspended.
 */
const count: Record<string, (value: number) => void> = {};

function Counter({ name }: { name: string }) {
  const [value, setValue] = useState(0);
  useEffect(() => {
    count[name] = setValue;
  }, [name]);
  return <Text>{`${name} ${value}`}</Text>;
}

/** Covered screens are suspended a moment later, each by itself. */
function Screen({ name, isCovered }: { name: string; isCovered: boolean }) {
  const [isDue, setIsDue] = useState(false);
  useEffect(() => {
    // Even without a delay the timer fires after this commit, so a screen is first drawn as
    // covered and then suspended.
    const timer = setTimeout(() => setIsDue(isCovered));
    return () => clearTimeout(timer);
  }, [isCovered]);
  return (
    <Freeze isFrozen={isCovered && isDue}>
      <Counter name={name} />
    </Freeze>
  );
}

// React's own pace: within `act` it would try again for ever.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });

test('covered screens rest, however many there are, and are up to date when they are uncovered', async () => {
  const redraw = jest.fn();
  const root = createRoot();
  const show = async (...names: string[]) => {
    root.render(
      <Profiler id="stack" onRender={redraw}>
        {names.map((name, place) => (
          <Screen key={name} name={name} isCovered={place < names.length - 1} />
        ))}
      </Profiler>,
    );
    await wait(100);
  };
  await show('list');
  await show('list', 'chat');
  await show('list', 'chat', 'details');
  // Leaves React time to settle, so the pause after the clearing shows whether it still retries.
  await wait(400);
  redraw.mockClear();
  await wait(100);
  expect(redraw).not.toHaveBeenCalled();

  count.chat!(3);
  await wait(100);
  expect(JSON.stringify(root.container.toJSON())).not.toContain('chat');
  // 'details' goes, so 'chat' is last and uncovered; the 3 it was given while suspended must show.
  await show('list', 'chat');
  expect(JSON.stringify(root.container.toJSON())).toContain('chat 3');
  root.unmount();
});
