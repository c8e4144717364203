import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { interactions } from '../../platform/lifecycle/interactions';

/** Timeout: a transition that the user breaks off may never report its end. */
const LONGEST_TRANSITION_MS = 1000;

/**
 * Follows the transitions between screens: when another screen has become the active one, the app waits with what
 * would disturb the movement until the screen has come in. Transitions that overlap end together, with the last.
 * Yields the operation that tells which screen has come in.
 */
export function useScreenTransitions(activeKey: string): (shownKey: string) => void {
  const active = useRef(activeKey);
  const end = useRef<() => void>(undefined);

  const finish = useCallback(() => {
    if (end.current) {
      end.current();
      end.current = undefined;
      EventBus.emit(appEventNames.TRANSITION_END);
    }
  }, []);

  useLayoutEffect(() => {
    if (active.current === activeKey) {
      return;
    }
    active.current = activeKey;
    end.current ??= interactions.begin();
    const timer = setTimeout(finish, LONGEST_TRANSITION_MS);
    return () => clearTimeout(timer);
  }, [activeKey, finish]);

  useEffect(() => finish, [finish]);

  return useCallback(
    (shownKey) => {
      if (shownKey === active.current) {
        finish();
      }
    },
    [finish],
  );
}
