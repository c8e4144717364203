import { reaction } from 'mobx';
import { untilDone } from './connection/untilDone';
import { ScreenModel } from './ScreenModel';
import { observed } from './state/model';

/** A list that the service hands out page by page. */
export interface Pages<Row = unknown> {
  getRows(): readonly Row[];
  /** Nothing more is to come. */
  isComplete(): boolean;
  /** What comes before the next page is here, and not being loaded anew. */
  isReady(): boolean;
  /** Fails, or yields `false`, when the next page can't be had now. */
  loadNext(): Promise<unknown>;
}

/**
 * Loads the next page as long as the user is at the end of what is here, also when that is nothing. A page that fails is
 * asked for again, at the latest over the next connection.
 */
export class PageLoader<Row = unknown> extends ScreenModel {
  protected readonly pages: Pages<Row>;
  /** While the user is at the end: how many rows there were when the list last told so. */
  @observed private accessor endReachedWith: number | undefined;
  private isLoading = false;
  private attempt: Promise<unknown> = Promise.resolve();

  constructor(pages: Pages<Row>) {
    super();
    this.pages = pages;
  }

  /** There is nothing, and nothing is to come. */
  get isEmpty(): boolean {
    return !this.pages.getRows().length && this.pages.isComplete();
  }

  private get isDue(): boolean {
    const { pages } = this;
    const isAtEnd = this.endReachedWith !== undefined || !pages.getRows().length;
    return !this.isGone && isAtEnd && pages.isReady() && !pages.isComplete();
  }

  protected override onShown(): void {
    this.untilGone(
      reaction(
        () => this.isDue,
        (isDue) => isDue && this.load(),
        { fireImmediately: true },
      ),
    );
  }

  /** Ends when the next page is here, or can't be had now: then the list tells anew whether the user is at its end. */
  onEndReached = async (): Promise<void> => {
    this.endReachedWith = this.pages.getRows().length;
    await this.attempt;
  };

  private async load(): Promise<void> {
    if (this.isLoading) {
      return;
    }
    this.isLoading = true;
    try {
      while (this.isDue) {
        const before = this.pages.getRows().length;
        await untilDone(() => {
          const attempt = this.loadNext();
          this.attempt = attempt.catch(() => {});
          return attempt;
        });
        const { length } = this.pages.getRows();
        if (length > before && length !== this.endReachedWith) {
          // The list tells anew when the user comes to the end of these.
          this.endReachedWith = undefined;
        }
      }
    } catch {
      // The user has signed out.
    }
    this.isLoading = false;
  }

  private async loadNext(): Promise<void> {
    if (this.isDue && (await this.pages.loadNext()) === false) {
      throw new Error('The next page has not come');
    }
  }
}
