import { isSameDay } from 'date-fns/isSameDay';
import { observed } from '../state/model';
import { StoreAwareModel } from '../stores/StoreAwareModel';

const CHECK_INTERVAL_MS = 60_000;

/** Lets every date on the screen follow the calendar: "Today" becomes "Yesterday" within a minute of midnight. */
export class DatesStore extends StoreAwareModel {
  /** Changes with the day only, so that nothing is redrawn in between. */
  @observed accessor currentDateStamp = Date.now();

  private readonly timer = setInterval(() => this.onDayChanged(), CHECK_INTERVAL_MS);

  onDayChanged(): void {
    const now = Date.now();
    if (!isSameDay(now, this.currentDateStamp)) {
      this.currentDateStamp = now;
    }
  }

  /** The store runs as long as the app. */
  close(): void {
    clearInterval(this.timer);
  }
}
