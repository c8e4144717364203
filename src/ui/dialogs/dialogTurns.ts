import { observable, runInAction } from 'mobx';
import { useLayoutEffect, useState } from 'react';
import { Platform } from 'react-native';

/** A queue of dialogs; the first one is shown. */
const turns = observable.array<object>([], { deep: false });

/** Whether a dialog can be shown now. The iPhone shows one at a time, and drops one that is opened above another. */
export function useDialogTurn(isWanted: boolean): boolean {
  const [turn] = useState(() => ({}));
  useLayoutEffect(() => {
    if (isWanted) {
      runInAction(() => turns.push(turn));
      return () => runInAction(() => void turns.remove(turn));
    }
  }, [isWanted, turn]);
  return isWanted && (Platform.OS !== 'ios' || turns[0] === turn);
}
