import { observable, runInAction } from 'mobx';
import { useEffect, useId, useRef } from 'react';

const heights = observable.map<string, number>();

/** The height at the top of the window, below the notch, that permanent banners take. The screens begin below. */
export const topRoom = {
  get height(): number {
    return [...heights.values()].reduce((sum, height) => sum + height, 0);
  },
};

/** For a view at the top of the window: takes its height from the screens as long as the view is there. */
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
