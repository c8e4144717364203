import { CONVERSATIONS_DOWNLOAD_MAX_RETRIES } from '../../app/appConstants';
import { retryActionIfConnected } from '../../app/connection/retryActionIfConnected';
import { handleApiError } from '../../app/errors/apiErrors';

interface Steps {
  download: () => Promise<void>;
  /** Not called for a download that was cancelled, or that a later one has replaced. */
  onFailed: () => void;
  retry: () => void;
}

/** A download that is retried a few times when it fails. */
export class RetriedDownload {
  /** The failure of an earlier one is stale. */
  private latest: Steps | undefined;
  private retryCounter = 0;
  private cancelRetry: (() => void) | null = null;

  /** Never fails. */
  async run(steps: Steps): Promise<void> {
    this.cancelRetry?.();
    this.latest = steps;
    try {
      await steps.download();
      this.retryCounter = 0;
    } catch (error) {
      const isCancelled = handleApiError({ error, errorHandled: true });
      if (isCancelled || steps !== this.latest) {
        return;
      }
      steps.onFailed();
      if (this.retryCounter < CONVERSATIONS_DOWNLOAD_MAX_RETRIES) {
        this.retryCounter += 1;
        this.cancelRetry = retryActionIfConnected(steps.retry);
      }
    }
  }

  /** The user has asked for it, so it is worth as many retries as at first. */
  forgetFailures(): void {
    this.retryCounter = 0;
  }

  reset(): void {
    this.latest = undefined;
    this.forgetFailures();
    this.cancelRetry?.();
  }
}
