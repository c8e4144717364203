import { type ReactNode, Suspense, use } from 'react';

interface Props {
  isFrozen: boolean;
  children: ReactNode;
}

/** Pending for good. It keeps no listeners: React adds some with every try. */
// biome-ignore lint/suspicious/noThenProperty: React takes it for a promise
const never = { status: 'pending', then() {} } as unknown as Promise<never>;

/**
 * Suspends a covered screen: nothing in it is redrawn until it is uncovered, and it keeps all its state.
 *
 * `react-freeze`, which `react-native-screens` brings for this, throws its promise. React then retries each suspended
 * screen whenever it has retried another one: with two of them it never rests. One that it gets by `use` can wait.
 */
export function Freeze({ isFrozen, children }: Props) {
  return (
    <Suspense fallback={null}>
      <Freezable isFrozen={isFrozen}>{children}</Freezable>
    </Suspense>
  );
}

function Freezable({ isFrozen, children }: Props) {
  if (isFrozen) {
    use(never);
  }
  return children;
}
