/*
 * Supplies the outgoing caller ID screen with its numbers and saves the one that is chosen. The
 * lists are computed from the stores, which `loadMore` fills.
 */
import { PhoneNumber } from '../../../people/phones/PhoneNumber';
import type { UserPhone } from '../../../people/phones/UserPhone';
import type { VirtualNumber } from '../../../people/phones/VirtualNumber';
import { CallRoutingScreenModel } from '../CallRoutingScreenModel';

/** Which number people see when the user calls them. */
export class CallerIdOutgoingScreenModel extends CallRoutingScreenModel {
  get shownNumber(): string | undefined {
    return this.settings?.outgoing.show;
  }

  /** The user's own come first, and stay out when they are the company's brand. */
  get uniqueVirtualNumbers(): VirtualNumber[] {
    // Only the first list is filtered by `branded`. Its place in front matters: when a number is
    // in both lists, the user's own entry is the one that is kept.
    const { userStore, virtualNumbersStore } = this.stores;
    const numbers = [
      ...userStore.userCliSupportedVirtualNumbers.filter(({ branded }) => !branded),
      ...virtualNumbersStore.cliSupportedBoughtForAnAccountVirtualNumbers,
    ];
    // Keeps an entry only at the place where its number first occurs. In the numbers A, B, A the
    // last one has place 2, but `findIndex` gives 0, so it is dropped.
    const isFirst = ({ phoneNumber }: VirtualNumber, place: number) =>
      numbers.findIndex((number) => number.phoneNumber === phoneNumber) === place;
    return numbers.filter(isFirst);
  }

  get verifiedPhones(): UserPhone[] {
    return this.stores.userStore.phones.filter(({ isVerified }) => isVerified);
  }

  updateCallSettingsData = (show: string): Promise<boolean> =>
    this.change(({ outgoing }) => {
      outgoing.show = show;
    });

  protected override async loadMore(): Promise<void> {
    const { userStore, virtualNumbersStore } = this.stores;
    // These run one after the other, and a failure in one keeps the later ones from starting. The
    // `!` relies on the user's id being known by now.
    await virtualNumbersStore.fetchVirtualNumbers();
    await virtualNumbersStore.getVirtualNumbers(userStore.id!);
    // `verifiedPhones` is read only here, after both requests have finished. The screen draws a
    // flag from each phone's country.
    await PhoneNumber.updateBasicPhonesLocationData(this.verifiedPhones);
  }
}
