import type { LegendListRef } from '@legendapp/list/react-native';
import { PageLoader } from '../../app/PageLoader';
import { observed } from '../../app/state/model';

/** The rows of a list that comes page by page, and where the user is in it. */
export class PagedRows<Row> extends PageLoader<Row> {
  /** The first row is on screen, and new ones above it will be, too. */
  @observed accessor isAtStart = true;
  private list: LegendListRef | undefined;
  private stopListening = () => {};
  private drawn: readonly Row[] = [];
  private former: readonly Row[] = [];

  get rows(): readonly Row[] {
    return this.pages.getRows();
  }

  /** React detaches the ref while the screen is covered, and attaches it again only after the new rows are laid out. */
  readonly keepList = (list: LegendListRef | null): void => {
    this.list = list ?? this.list;
    this.stopListening();
    if (list) {
      this.drawn = this.rows;
      const { isAtStart, listen } = list.getState();
      this.isAtStart = isAtStart;
      const stopFollowingStart = listen('isAtStart', (isNow) => {
        this.isAtStart = isNow;
      });
      // The list doesn't report the same end again when the rows that have come behind it are gone.
      const stopFollowingEnd = listen('isNearEnd', (isNow) => isNow && this.onEndReached());
      this.stopListening = () => {
        stopFollowingStart();
        stopFollowingEnd();
      };
    }
  };

  /** Includes some rows below the screen, so that the list doesn't jump when it ends behind a banner. */
  get lowestRow(): Row | undefined {
    const list = this.list?.getState();
    return list && this.rows[list.endBuffered];
  }

  /**
   * Whether the scroll position is kept relative to this row. Not to one that has moved by itself, as the list would
   * scroll there with it; and not at all at the top, where the user wants to see new rows come.
   */
  isLandmark = (row: Row, place: number, rows: readonly Row[]): boolean => {
    if (rows !== this.drawn) {
      this.former = this.drawn;
      this.drawn = rows;
    }
    // Others that come and go leave a row at least one of its neighbours.
    const formerPlace = this.former.indexOf(row);
    const hasMoved =
      formerPlace >= 0 && [-1, 1].every((step) => this.former[formerPlace + step] !== rows[place + step]);
    return !hasMoved && !this.list?.getState().isAtStart;
  };
}
