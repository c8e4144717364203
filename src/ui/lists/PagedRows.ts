import type { LegendListRef } from '@legendapp/list/react-native';
import { PageLoader } from '../../app/PageLoader';
import { observed } from '../../app/state/model';

/** The rows of a list that comes page by page, and where the user is in it. */
export class PagedRows<Row> extends PageLoader<Row> {
  /** The first row is on screen, and new ones above it will be, too. */
  @observed accessor isAtStart = true;
  private list: LegendListRef | undefined;
  private stopListening = () => {};
  /** The current rows, and those before the last change. */
  private drawn: readonly Row[] = [];
  private drawnBefore: readonly Row[] = [];

  get rows(): readonly Row[] {
    return this.pages.getRows();
  }

  /** React detaches the ref while the screen is covered, and attaches it again only after the new rows are laid out. */
  readonly keepList = (list: LegendListRef | null): void => {
    this.list = list ?? this.list;
    this.stopListening();
    if (list) {
      const { isAtStart, listen } = list.getState();
      this.isAtStart = isAtStart;
      this.stopListening = listen('isAtStart', (isNow) => {
        this.isAtStart = isNow;
      });
    }
  };

  /** Includes some rows below the screen, so that the list doesn't jump when it ends behind a banner. */
  get lowestRow(): Row | undefined {
    const list = this.list?.getState();
    return list && this.rows[list.endBuffered];
  }

  /**
   * Whether the scroll position is kept relative to this row. Not to one that a new message has moved to the top, as
   * the list would scroll there with it; and not at all at the top, where the user wants to see new rows come.
   */
  isLandmark = (row: Row, place: number, rows: readonly Row[]): boolean => {
    if (rows !== this.drawn) {
      this.drawnBefore = this.drawn;
      this.drawn = rows;
    }
    const removed = Math.max(0, this.drawnBefore.length - rows.length);
    const isLifted = this.drawnBefore.indexOf(row) - place > removed;
    return !isLifted && !this.list?.getState().isAtStart;
  };
}
