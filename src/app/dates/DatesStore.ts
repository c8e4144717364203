import { startOfToday } from 'date-fns/startOfToday';
import { observed } from '../state/model';
import { StoreAwareModel } from '../stores/StoreAwareModel';

const CHECK_INTERVAL_MS = 60_000;

/** Lets every date and time on the screen follow the calendar and the time zone, within a minute. */
export class DatesStore extends StoreAwareModel {
  /** Changes with the day or the time zone only, so that nothing is redrawn in between. */
  @observed accessor currentDateStamp = Date.now();
  /** In another time zone the same day begins at another moment. */
  private today = startOfToday().getTime();

  private readonly timer = setInterval(() => this.onDayChanged(), CHECK_INTERVAL_MS);

  onDayChanged(): void {
    const today = startOfToday().getTime();
    if (today !== this.today) {
      this.today = today;
      this.currentDateStamp = Date.now();
    }
  }

  /** The store runs as long as the app. */
  close(): void {
    clearInterval(this.timer);
  }
}
