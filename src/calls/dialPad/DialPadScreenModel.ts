/*
 * Holds the number being typed and derives from it the matching people and the price of a call.
 * The key and list handlers change the number through changeNumber, which also starts the price
 * update, while the list is computed from the number and two stores. Price requests run one at a
 * time, and one that ends for an outdated number leads to another look at the current number.
 */
import { action, computed, untracked } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { sortByKey } from '../../app/sortByKey';
import { observed } from '../../app/state/model';
import {
  contactsMatchingNumber,
  type NumberRow,
  peopleMatchingNumber,
} from '../../people/team/peopleHelpers';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { pricePerMinute } from '../pricePerMinute';

/** Fewer characters don't tell the country, and so no price. */
const SHORTEST_PRICED = 3;

/** A number that is typed, what it costs to call it, and who has a number like it. */
export class DialPadScreenModel extends NavigatingScreenModel {
  @observed accessor number = '';
  @observed accessor price = '';
  @observed accessor keypadVisible = true;
  @observed accessor callOptionsDialogVisible = false;

  /**
   * True from the start of a request until it ends, even by failure. It isn't observed, as nothing
   * is drawn from it.
   */
  private isPriceAsked = false;

  protected override get entered() {
    return this.number;
  }

  /**
   * The number and both collections are read before untracked, so that a change of them computes
   * the list again. A read moved inside would no longer do so.
   */
  @computed get peopleMatchingNumber(): readonly NumberRow[] {
    const { number } = this;
    const { contacts } = this.stores.contactsStore;
    const { peopleWithoutMe } = this.stores.peopleStore;
    // Untracked: else each of thousands of numbers would be watched.
    return untracked(() =>
      sortByKey(
        [...contactsMatchingNumber(contacts, number), ...peopleMatchingNumber(peopleWithoutMe, number)],
        ({ name }) => name.toLowerCase(),
      ),
    );
  }

  onKeypadAddPress = (character: string): void => this.changeNumber(this.number + character);

  onKeypadDeletePress = (): void => this.changeNumber(this.number.slice(0, -1));

  onKeypadDeleteLongPress = (): void => this.changeNumber('');

  onListItemPress = ({ number }: NumberRow): void => this.changeNumber(number);

  onNumberListScroll = (): void => {
    this.keypadVisible = false;
  };

  onKeypadToggle = (): void => {
    this.keypadVisible = true;
  };

  /**
   * With an empty number the dialog stays closed.
   */
  showCallOptions = (): void => {
    this.callOptionsDialogVisible = this.number !== '';
  };

  /**
   * The number is cleared only when a call begins. The action lets observers see the closed dialog
   * and the empty number and price as one change.
   */
  onCallOptionsDialogClose = action((isCalling = false): void => {
    this.callOptionsDialogVisible = false;
    if (isCalling) {
      this.changeNumber('');
    }
  });

  onOpenSettingsPress = (): void => this.navigation.navigate('SettingsCalls');

  private changeNumber(number: string): void {
    this.number = number;
    this.updateCallPrice();
  }

  /** Throttled: one request at a time. Stale response: it is dropped, and the price of the latest number asked for. */
  private async updateCallPrice(): Promise<void> {
    const { number } = this;
    if (number.length < SHORTEST_PRICED) {
      this.price = '';
      return;
    }
    if (this.isPriceAsked) {
      return;
    }
    this.isPriceAsked = true;
    // A failed request counts as no price. Without the catch the flag below would stay true, and
    // no price would be asked for again.
    const price = await askPrice(number).catch(() => '');
    this.isPriceAsked = false;
    // If 123 was asked for and 123456 is typed by now, the answer is dropped and 123456 is asked
    // for. If the number has become shorter than three characters, the repeated call only empties
    // the price.
    if (number === this.number) {
      this.price = price;
    } else {
      this.updateCallPrice();
    }
  }
}

async function askPrice(prefix: string): Promise<string> {
  const { Call: service } = await getCoreClient();
  const { currency, prices } = await service.prices({ prefix });
  // The last price counts: [1, 0.0125] gives 0.0125. An empty list gives undefined, which becomes
  // NaN and so an empty text.
  const amount = Number(prices.at(-1));
  return Number.isFinite(amount) ? pricePerMinute(amount, currency) : '';
}
