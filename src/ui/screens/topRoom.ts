import { observable, runInAction } from 'mobx';
import { useEffect, useId, useRef } from 'react';

const heights = observable.map<string, number>();

/** So much of the window's top, below the notch, is taken by what stays there. The screens begin below. */
export const topRoom = {
  get height(): number {
    return [...heights.values()].reduce((sum, height) => sum + height, 0);
  },
};

/** For a view over the top of the window: takes that much room from the screens, for as long as the view stays. */
export function useTopRoom(stays: boolean): (height: number) => void {
  const id = useId();
  const lastHeight = useRef(0);
  useEffect(() => {
    if (stays) {
      runInAction(() => heights.set(id, lastHeight.current));
      return () => runInAction(() => void heights.delete(id));
    }
  }, [id, stays]);
  return (height) => {
    lastHeight.current = height;
    if (stays) {
      runInAction(() => heights.set(id, height));
    }
  };
}
