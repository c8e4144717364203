/*
 * Works out which call options one person or number has and what they cost, and carries out the
 * one that is pressed. Opening resets the view and, unless the SIM country differs, collects the
 * phones, checks them and asks the service for prices; options derives the rows from that. A press
 * goes through the guard, which may ask first, and ends in an internet call, a call-back or a
 * dialled access number. Two checks deal with late answers: a counter for reloads, and isWanted
 * for calls that the user has called off by closing the sheet.
 */
import { action, runInAction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { permissions } from '../../app/permissions/permissions';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyPerson } from '../../people/AnyPerson';
import type { Contact } from '../../people/contacts/Contact';
import { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import { getUniquePhoneNumbers } from '../../people/phones/phoneNumberHelpers';
import { Person } from '../../people/team/Person';
import { sim } from '../../platform/calls/sim';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { OutgoingCall } from '../CallsStore';
import { Call } from '../call/Call';
import { CALL_MODES, CALL_RECIPIENT_TYPES, type CallMode } from '../callConstants';
import { pricePerMinute } from '../pricePerMinute';
import { ActiveCallGuard } from './ActiveCallGuard';
import { callOptionsMessages } from './texts';

const { WEBRTC, MOBILE, MOBILE_CALL_BACK } = CALL_MODES;

export interface CallOptionsProps {
  /** Without a person the number is called. */
  person?: AnyPerson | null;
  /** The same person in the phone's address book. */
  contact?: Contact | null;
  phoneNumber?: string;
  isFromDialpad?: boolean;
  navigate: ScreenNavigation['navigate'];
  /** Asks the opener to hide the sheet; `true` after a call was started. */
  onClose?: (isCalling?: boolean) => void;
  /** The sheet is hidden, maybe only while a question is asked. */
  onHide?: () => void;
  visible?: boolean;
}

/** A number with its price, or one of the sheet's other options by its name. */
export type CallOption =
  | { number: string; price: string }
  | 'free-call'
  | 'call-options-details'
  | 'call-show-more-options'
  | 'no-contact';

/** The ways in which one person or number can be called, and what they cost. */
export class CallOptionsModel extends StoreAwareModel {
  readonly guard = new ActiveCallGuard();
  @observed accessor differentSimCountryDialogVisible = false;
  /** Shows only the free call, or else the numbers with the user's preferred way of calling. */
  @observed accessor shortOptionsVisible = true;
  /** Shows the other way of calling. */
  @observed accessor detailsVisible = false;
  @observed accessor loading = false;
  /** What each number costs. */
  @observed accessor phones: ReadonlyMap<string, string> = new Map();

  /**
   * The number of the latest reload. An older one finds itself overtaken and changes neither
   * phones nor loading.
   */
  private lastReload = 0;
  /** Told once the sheet is hidden. */
  private loadingError: unknown;
  /** Those of the last rendering. */
  props: CallOptionsProps;

  constructor(props: CallOptionsProps) {
    super();
    this.props = props;
  }

  get callName(): string {
    const { person } = this.props;
    // A bare number has no name to show, so the title falls back to the general one.
    return person instanceof PhoneNumberPerson ? '' : (person?.name ?? '');
  }

  get currentCallMode(): CallMode {
    const isPreferred = !this.detailsVisible;
    // The details flip the preferred way. With WEBRTC preferred, the first view compares true with
    // true and gives WEBRTC, and the details compare true with false and give MOBILE; with a
    // mobile preference it is the other way round.
    return (this.stores.callsStore.defaultCallMode === WEBRTC) === isPreferred ? WEBRTC : MOBILE;
  }

  private get isCallBack(): boolean {
    return (
      this.currentCallMode === MOBILE && this.stores.callsStore.defaultMobileCallMode === MOBILE_CALL_BACK
    );
  }

  /** The service has no phone to call back. */
  get isCallBackImpossible(): boolean {
    return this.isCallBack && !this.stores.userStore.callBackPhone;
  }

  get isFreeCallPossible(): boolean {
    const { person } = this.props;
    return (
      (person instanceof Person && !person.isUnknown) ||
      Boolean(person && 'hasOnlineResources' in person && person.hasOnlineResources) ||
      Boolean(person && 'isFreeToCall' in person && person.isFreeToCall)
    );
  }

  get options(): CallOption[] {
    const { detailsVisible, isCallBackImpossible, phones, shortOptionsVisible } = this;
    const isInternet = this.currentCallMode === WEBRTC;
    const hasFreeCall = (shortOptionsVisible || isInternet) && this.isFreeCallPossible;
    const hasPhones = phones.size > 0 && !isCallBackImpossible;
    // From the internet the other way is the mobile network, which needs a number to call and the
    // user's own phone; from mobile the internet remains.
    const hasOtherMode = isInternet ? phones.size > 0 && this.stores.userStore.callBackPhone : true;
    // For a colleague with one number the short view gives 'free-call' and
    // 'call-show-more-options', since the numbers wait behind the free call. For a bare number it
    // lists the number at once.
    const options: (CallOption | false)[] = [
      hasFreeCall && 'free-call',
      ...(hasPhones && !(shortOptionsVisible && hasFreeCall)
        ? Array.from(phones, ([number, price]) => ({ number, price }))
        : []),
      Boolean(!shortOptionsVisible && !detailsVisible && hasOtherMode) && 'call-options-details',
      shortOptionsVisible && hasPhones && 'call-show-more-options',
    ];
    const offered = options.filter((option) => option !== false);
    // From opening until the prices arrive phones is empty, so a bare number gives this result
    // during loading, too.
    return offered.length ? offered : ['no-contact'];
  }

  get isSheetVisible(): boolean {
    return (
      Boolean(this.props.visible) &&
      !this.guard.differentCallDialogVisible &&
      !this.differentSimCountryDialogVisible
    );
  }

  /** The sheet is opened. */
  @action callOptionsTriggered(): void {
    // Calls off what an earlier opening left behind: an open question or a call still being
    // prepared.
    this.guard.reset();
    this.shortOptionsVisible = true;
    this.detailsVisible = false;
    this.phones = new Map();
    const { current, home, isDifferent } = this.stores.userStore.simCountry;
    // Browsers and newer iPhones don't tell where the SIM card comes from, and would be warned at every call.
    const isAbroad = Boolean(current && home) && isDifferent;
    this.differentSimCountryDialogVisible = isAbroad;
    this.loading = !isAbroad;
    // When the country differs, loading waits for continueDifferentSimCountry().
    if (!isAbroad) {
      this.reloadPhonesAndPrices();
    }
  }

  // Numbers and prices

  async reloadPhonesAndPrices(): Promise<void> {
    const reload = ++this.lastReload;
    const isLast = () => reload === this.lastReload;
    this.loading = true;
    try {
      const phones = await this.getPhonesAndPrices(await this.collectPhones());
      runInAction(() => {
        if (isLast()) {
          // Undefined leaves the known numbers in place; an empty map replaces them.
          this.phones = phones ?? this.phones;
        }
      });
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      // A sheet with a free call or numbers stays open after a failure. One with nothing to offer
      // closes and leaves the error to onCallOptionsHide().
      if (isLast() && this.isSheetVisible && this.options.includes('no-contact')) {
        // An empty sheet would say that nobody can be called.
        this.loadingError = error;
        this.closeDialog();
        // Skips the reset of loading, so the sheet keeps its progress while it closes.
        return;
      }
    }
    // A newer reload still needs its progress, so an overtaken one mustn't end it.
    if (isLast()) {
      this.loading = false;
    }
  }

  private async collectPhones(): Promise<PhoneNumber[]> {
    const { contact, person, phoneNumber = '' } = this.props;
    if (!person || person instanceof PhoneNumberPerson) {
      const phone = new PhoneNumber();
      phone.setNumber(person ? person.phoneNumber : phoneNumber);
      return checkPhones([phone]);
    }
    const { contactsStore } = this.stores;
    // The first contact with the same jid stands in when the opener gave none.
    const [related] = contactsStore.filterContactsByJid(contactsStore.renderedContacts, person.jid);
    const phonesOf = (one: AnyPerson | undefined) =>
      one && 'phones' in one ? one.phones.filter(({ isRegular }) => isRegular) : [];
    return checkPhones(getUniquePhoneNumbers(phonesOf(person), phonesOf(contact ?? related)));
  }

  /** Undefined when the numbers can't be called this way. */
  private async getPhonesAndPrices(phones: PhoneNumber[]): Promise<Map<string, string> | undefined> {
    if (this.isCallBackImpossible) {
      return undefined;
    }
    const numbers = phones.map(({ normalizedNumber, number }) => normalizedNumber || number);
    if (numbers.length === 0) {
      return new Map();
    }
    // The own phone goes last, so the places of the other numbers still match their prices and
    // prices.at(-1) is its own. Prices of 0.01, 0.02 and 0.03 for two numbers give 0.04 and 0.05.
    const ownPhone = this.isCallBack ? [this.stores.userStore.callBackPhone!.number] : [];
    const { Call: service } = await getCoreClient();
    const { currency, prices } = await service.prices({ numbers: [...numbers, ...ownPhone] });
    // The service calls the user's own phone, too.
    const ownPrice = this.isCallBack ? Number(prices.at(-1)) : 0;
    return new Map(
      numbers.map((number, place) => [number, this.priceText(Number(prices[place]) + ownPrice, currency)]),
    );
  }

  private priceText(amount: number, currency: string): string {
    const price = pricePerMinute(amount, currency);
    if (this.isCallBack) {
      return price;
    }
    const { callThruPrice, internetPrice } = callOptionsMessages;
    return intl.formatMessage(this.currentCallMode === MOBILE ? callThruPrice : internetPrice, { price });
  }

  // Calling

  onStartUserCall = (): void => {
    const person = this.props.person!;
    const type = Call.getCallTypeBasedOnConversationPerson(person);
    // Person and type are taken at the press, so the call goes to the same person even if the
    // props change while the question is open.
    this.guard.checkForActiveCall(() => this.startInternetCall({ jid: person.jid!, type }));
  };

  onStartPhoneCall = (number: string): void => {
    this.guard.checkForActiveCall((isWanted) => this.callNumber(number, isWanted));
  };

  private startInternetCall(call: OutgoingCall): void {
    const { isFromDialpad, navigate } = this.props;
    const { id: callId } = this.stores.callsStore.initiateCall(call);
    this.closeDialogWhenCallInitiated();
    navigate('Call', { callId, isFromDialpad });
  }

  private async callNumber(number: string, isWanted: () => boolean): Promise<void> {
    const { callsStore, notificationsStore, userStore } = this.stores;
    const ownNumber = userStore.callBackPhone?.number;
    try {
      // Without an own phone to connect, the number is called over the internet, whatever the
      // mode.
      if (this.currentCallMode === WEBRTC || !ownNumber) {
        const jid = (await getChatClient()).getPhoneNumberJid(number);
        if (isWanted()) {
          this.startInternetCall({ jid, type: CALL_RECIPIENT_TYPES.NUMBER });
        }
        return;
      }
      this.loading = true;
      const { Call: service } = await getCoreClient();
      if (this.isCallBack) {
        await callsStore.activeCall?.hold();
        if (!isWanted()) {
          return;
        }
        await service.makeCallBackCall(ownNumber, number);
        notificationsStore.addTextNotification(intl.formatMessage(callOptionsMessages.callingYourMobile));
      } else {
        // The permission and the access number come before the hold and the request: if either
        // fails, the active call goes on and the service isn't asked.
        await permissions.checkDialerDirectCallPermission();
        const accessNumber = await this.getAccessNumber();
        await callsStore.activeCall?.hold();
        if (isWanted()) {
          await service.makeCallThruCall(ownNumber, number);
        }
        // Asked a second time because the request takes time, too: a user who closes the sheet
        // during it must not find the phone dialling.
        if (!isWanted()) {
          return;
        }
        await sim.makeDirectCall(accessNumber);
      }
      if (isWanted()) {
        this.closeDialogWhenCallInitiated();
      }
    } catch (error) {
      if (isWanted()) {
        this.loading = false;
        handleApiError({ error });
      }
    }
  }

  private async getAccessNumber(): Promise<string> {
    const { callsStore } = this.stores;
    await callsStore.getCallThruAccessNumbers();
    // Nothing but a number may go to the dialler, which knows other codes, too.
    const number = callsStore.localCallThruNumber?.replace(/[^\d+]/g, '');
    // Covers a missing number as well as a text without digits or plus, which the replacement
    // leaves empty.
    if (!number) {
      throw new Error();
    }
    return number;
  }

  // Sheets and dialogs

  /** Where the short view has no free call, it has shown the numbers already. */
  showMoreOptions = (): void => {
    this.shortOptionsVisible = false;
    if (!this.isFreeCallPossible) {
      this.showDetails();
    }
  };

  showDetails = action((): void => {
    // Set before the reload, which takes the mode for its prices from it.
    this.detailsVisible = true;
    this.reloadPhonesAndPrices();
  });

  continueDifferentSimCountry = action((): void => {
    this.differentSimCountryDialogVisible = false;
    this.reloadPhonesAndPrices();
  });

  closeDialog = action((): void => {
    this.differentSimCountryDialogVisible = false;
    // From here isWanted() is false, so a call under preparation stops at its next check. The
    // sheet itself hides when the opener changes visible.
    this.guard.reset();
    this.props.onClose?.();
  });

  private closeDialogWhenCallInitiated(): void {
    this.props.onClose?.(true);
  }

  onCallOptionsHide = (): void => {
    this.props.onHide?.();
    if (this.loadingError) {
      handleApiError({ error: this.loadingError });
      // Cleared so that hiding the sheet again doesn't report the same error twice.
      this.loadingError = undefined;
    }
  };
}

/** The phones that can be called. Those whose country is not known yet are looked up in one go. */
async function checkPhones(phones: PhoneNumber[]): Promise<PhoneNumber[]> {
  // Updates the phones in place, so isValid has to be read afterwards; a number that stays invalid
  // is dropped.
  await PhoneNumber.updateBasicPhonesLocationData(phones.filter(({ isNormalized }) => !isNormalized));
  return phones.filter(({ isValid }) => isValid);
}
