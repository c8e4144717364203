import { useEffect, useState } from 'react';
import { untilDone } from './connection/untilDone';
import { StoreAwareModel } from './stores/StoreAwareModel';

/**
 * What a screen knows and does, apart from how it looks: its fields, its operations, what it starts when it is
 * shown and ends when it goes. Tests use it without drawing anything.
 */
export abstract class ScreenModel extends StoreAwareModel {
  /** The screen is closed: a stale response has nothing to change any more. */
  protected isGone = false;
  private endings: (() => void)[] = [];

  /** Runs when the screen appears. */
  protected onShown(): void {}

  /** Keeps what has to be undone when the screen goes: a listener, a timer, a reaction. */
  protected untilGone(ending: () => void): void {
    this.endings.push(ending);
  }

  /** Loads what the screen can't do without. Retries until it is there or the screen is closed. */
  protected loadUntilDone(load: () => Promise<unknown>): void {
    untilDone(async () => this.isGone || load()).catch(() => {});
  }

  show(): () => void {
    this.isGone = false;
    this.onShown();
    return () => {
      this.isGone = true;
      const endings = this.endings.splice(0);
      for (const ending of endings) {
        ending();
      }
    };
  }
}

/** Makes a component's screen model with its first draw and keeps it for as long as the component is there. */
export function useScreenModel<M extends ScreenModel>(create: () => M): M {
  const [model] = useState(create);
  useEffect(() => model.show(), [model]);
  return model;
}
