import { reaction, runInAction } from 'mobx';
import { ConnectionStore } from './connection/ConnectionStore';
import { handleApiError } from './errors/apiErrors';
import { Model, observed } from './state/model';

/** Yields what shows the results. */
type Find = () => Promise<() => void>;

/**
 * Of all searches in one place, only the last one that was asked for may show its results. One runs at a time; the next
 * begins when it has ended.
 */
export class LatestSearch extends Model {
  /** It is waiting or running. */
  @observed accessor isLoading = false;
  @observed accessor hasFailed = false;
  private latest: Find | undefined;
  private running: ReturnType<Find> | undefined;

  /** Undefined unless the search has failed. */
  get retry(): (() => void) | undefined {
    const { latest } = this;
    return this.hasFailed && latest ? () => void this.begin(latest) : undefined;
  }

  /** Ends when the results are shown or dropped. Never fails. */
  async begin(find: Find): Promise<void> {
    this.expect();
    this.latest = find;
    if (this.running) {
      return;
    }
    const running = find();
    this.running = running;
    const show = await running.catch((error: unknown) => () => {
      // Without an alert: a page can say so beside a button for `retry`.
      this.hasFailed = true;
      handleApiError({ error, errorHandled: true });
    });
    if (this.running !== running) {
      return;
    }
    this.running = undefined;
    if (this.latest === find) {
      runInAction(() => {
        this.isLoading = false;
        show();
      });
    } else if (this.latest) {
      this.begin(this.latest);
    }
  }

  /** The user is still saying what to search for: what runs doesn't count any more. */
  expect(): void {
    this.latest = undefined;
    this.isLoading = true;
    this.hasFailed = false;
  }

  stop(): void {
    this.expect();
    this.running = undefined;
    this.isLoading = false;
  }

  /** With each new connection, until the yielded function is called. */
  repeatWhenConnected(): () => void {
    return reaction(
      () => ConnectionStore.connectedOverXMPP,
      (isConnected) => {
        if (isConnected && (this.running || this.hasFailed)) {
          // Its answer may have been lost with the connection, and it would fail only later.
          this.running = undefined;
          this.latest && this.begin(this.latest);
        }
      },
    );
  }
}
