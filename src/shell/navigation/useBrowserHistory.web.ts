import { reaction } from 'mobx';
import { useEffect, useState } from 'react';
import { shownDialogs } from '../../ui/dialogs/shownDialogs';
import type { NavigationStore } from './NavigationStore';
import { backAction, navigateAction } from './navigationActions';
import type { StackRoute } from './StackState';

/**
 * Keeps one entry of the browser's history for each screen of the stack and each dialog over it, so that the
 * browser's back button closes what is on top, and its forward button opens a screen again.
 */
class StackHistory {
  private readonly dispatch: NavigationStore['dispatch'];
  private routes: readonly StackRoute[] = [];
  /** What going back has closed, the nearest first. */
  private ahead: readonly StackRoute[] = [];
  /** The place in the stack to which the present entry belongs. It outlives a reload. */
  private place: number = window.history.state?.place ?? 0;
  /** `history.go` is asynchronous: until its event comes, `place` is stale. */
  private isMoving = false;

  constructor(dispatch: NavigationStore['dispatch']) {
    this.dispatch = dispatch;
  }

  start(): () => void {
    window.addEventListener('popstate', this.onMoved);
    const stopWatching = reaction(
      () => shownDialogs.size,
      () => this.catchUp(),
    );
    return () => {
      window.removeEventListener('popstate', this.onMoved);
      stopWatching();
    };
  }

  follow(routes: readonly StackRoute[]): void {
    const kept = routes.filter(({ key }, place) => key === this.routes[place]?.key).length;
    if (kept === routes.length) {
      this.ahead = [...this.routes.slice(kept), ...this.ahead];
    } else {
      const isReopened = kept === routes.length - 1 && this.ahead[0]?.params === routes[kept]!.params;
      this.ahead = isReopened ? this.ahead.slice(1) : [];
    }
    this.routes = routes;
    this.catchUp();
  }

  private catchUp(): void {
    const top = this.routes.length - 1 + shownDialogs.size;
    while (!this.isMoving && this.place < top) {
      this.place += 1;
      window.history.pushState({ place: this.place }, '');
    }
    if (!this.isMoving && this.place > top) {
      this.isMoving = true;
      window.history.go(top - this.place);
    }
  }

  private onMoved = ({ state }: PopStateEvent): void => {
    this.place = state?.place ?? 0;
    if (this.isMoving) {
      this.isMoving = false;
      this.catchUp();
      return;
    }
    const dialog = [...shownDialogs].at(-1);
    if (dialog) {
      dialog.close();
      // One that doesn't close gets its entry back.
      setTimeout(() => this.catchUp());
      return;
    }
    const above = this.routes[this.place + 1];
    const [next] = this.ahead;
    if (above) {
      this.follow(this.dispatch(backAction(above.key)).routes);
    } else if (this.place >= this.routes.length && next) {
      this.follow(this.dispatch(navigateAction(next.routeName, next.params ?? undefined)).routes);
    } else {
      this.catchUp();
    }
  };
}

export function useBrowserHistory({
  navigationState,
  dispatch,
}: Pick<NavigationStore, 'navigationState' | 'dispatch'>): void {
  const [history] = useState(() => new StackHistory(dispatch));
  useEffect(() => history.start(), [history]);
  useEffect(() => {
    // Deferred: a new entry is slow, and would delay the screen.
    const turn = setTimeout(() => history.follow(navigationState.routes));
    return () => clearTimeout(turn);
  }, [history, navigationState]);
}
