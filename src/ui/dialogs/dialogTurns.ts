import { observable, runInAction } from 'mobx';
import { useLayoutEffect, useState } from 'react';
import { Platform } from 'react-native';

/** The dialogs that want to be on the screen, the one that came first in front. */
const turns = observable.array<object>([], { deep: false });

/** Whether a dialog may come: the iPhone shows one at a time, and never shows one that was to come over another. */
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
