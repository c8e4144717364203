import { observable, runInAction } from 'mobx';
import { useLayoutEffect, useState } from 'react';

/** A queue of dialogs; the first one is shown. */
const turns = observable.array<object>([], { deep: false });

/**
 * Whether a dialog can be shown now: there is one at a time, and the next comes when the last has moved out. An iPhone
 * drops one that is opened above another. Only the system's own come above all.
 */
export function useDialogTurn(isWanted: boolean, isSystem: boolean): boolean {
  const [turn] = useState(() => ({}));
  useLayoutEffect(() => {
    if (isWanted && !isSystem) {
      runInAction(() => turns.push(turn));
      return () => runInAction(() => void turns.remove(turn));
    }
  }, [isWanted, isSystem, turn]);
  return isWanted && (isSystem || turns[0] === turn);
}
