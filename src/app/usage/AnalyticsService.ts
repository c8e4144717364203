/*
 * Turns sign-ins, page views and steps of phone verification into events and personal data for the
 * `mixpanel` client. `init` has to come first, since until it has handed over a token the other
 * reports return early. `setup` then names the user, waits for the account data and registers
 * properties that go with every later event. The sign-out leads to `reset`, which drops the user's
 * identity together with the cached country and the PIN counts.
 */
import { EVENTS } from 'core-client';
import { reaction } from 'mobx';
import { device } from '../../platform/device/device';
import { PLAN } from '../account/pricePlans';
import { buildSettings } from '../buildSettings';
import { handleApiError } from '../errors/apiErrors';
import type { Country } from '../location/Country';
import { getCoreClient } from '../session/coreClient';
import type { LoginMethod } from '../session/LoginMethod';
import { LoginStatus } from '../session/LoginStatus';
import { whenWithDisposer } from '../state/whenWithDisposer';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { mixpanel } from './mixpanel';

const APP_NAMES = { android: 'Android App', ios: 'iOS App', web: 'Web App' };

export const MP_IN_PAGE_EVENT_TYPE = {
  VERIFICATION_PIN_REQUESTED: 'Verification PIN requested',
  PIN_VERIFICATION_RESULT: 'PIN verification result',
  SIGN_UP_ERROR: 'Sign up error',
} as const;
export const MP_IN_PAGE_EVENT_PURPOSE = {
  SIGNUP: 'Signup',
  MOBILE_VERIFICATION: 'Mobile verification',
} as const;
export const MP_IN_PAGE_EVENT_STATUS = { SUCCESS: 'Success', FAILED: 'Failed' } as const;

/**
 * The union of a table's texts, which `as const` keeps literal: for MP_IN_PAGE_EVENT_STATUS it is
 * 'Success' | 'Failed'.
 */
type ValueOf<Table> = Table[keyof Table];

/** A step of verifying a phone number, or a sign-up that has failed. */
export interface InPageEvent {
  eventType: ValueOf<typeof MP_IN_PAGE_EVENT_TYPE>;
  /**
   * With a number the event also tells its country, if that can be found, and for a requested PIN
   * which attempt it is.
   */
  mobileNumber?: string | undefined;
  purpose?: ValueOf<typeof MP_IN_PAGE_EVENT_PURPOSE> | undefined;
  apiResponseStatus?: string | undefined;
  apiResponseReason?: string | undefined;
  apiErrorCode?: string | number | undefined;
}

/** Tells the product analytics what users do, in builds that have a project there. Nothing waits for it. */
class Analytics extends StoreAwareModel {
  /**
   * Kept from the first lookup that succeeds until the reset. A failed one leaves it undefined, so
   * the next call asks again.
   */
  private location: Country | undefined;
  /**
   * Set while `setup` waits for the account data, so that a sign-out can call the wait off.
   */
  private cancelLoginEvent: (() => void) | undefined;
  /** How many PINs each mobile number was sent. */
  private numberVerificationAttempts = new Map<string, number>();

  /**
   * A failure to read the stored identity is only logged. The token is set before that read, so
   * reporting still starts then, under a new device id.
   */
  async init(): Promise<void> {
    await mixpanel.initialize(buildSettings.MIXPANEL_TOKEN).catch(console.error);
    if (mixpanel.isOn) {
      const { Events } = await getCoreClient();
      Events.on(EVENTS.LOGOUT, () => this.reset());
      if (mixpanel.namesUser && this.stores.userStore.loginStatus !== LoginStatus.LOGGED_IN) {
        // The app has ended before the sign-out was through; the next user would be taken for the former one.
        this.reset();
      }
      // Comes after the possible reset above, so that the first page is not reported for the
      // former user. Firing at once covers the route that is already active; later ones follow as
      // the name changes.
      reaction(
        () => this.stores.navigationStore.activeRouteName,
        (name) => name && this.trackPageView(name),
        { fireImmediately: true },
      );
    }
  }

  /** Reports that the user has signed in, or up, as soon as the user's company is known. */
  async setup(isSignup: boolean, loginMethod: LoginMethod): Promise<void> {
    if (!mixpanel.isOn) {
      return;
    }
    const { accountStore, userStore } = this.stores;
    // Taken before the first wait and checked after each location lookup, because somebody else
    // may have signed in meanwhile, and the rest must not be reported about them.
    const session = userStore.uniqueLocalId;
    try {
      if (isSignup) {
        // Has to precede the change of the person below: it links the anonymous id to the user and
        // then identifies, and `changePerson` addresses whoever is identified at that moment.
        mixpanel.alias(userStore.id!);
        const location = await this.getUserLocation();
        userStore.throwIfOtherUser(session);
        // `$set_once` leaves values alone that the person already has. Without a location, its IP
        // and country are left out rather than sent empty.
        mixpanel.changePerson('$set_once', {
          'First Login Datetime': now(),
          'Account Activated Date': now(),
          ...(location?.ipAddress && { 'First Login IP': location.ipAddress }),
          ...(location && { 'First Login Country': location.name }),
        });
      } else {
        mixpanel.identify(userStore.id!);
      }
      // The company name, plan and balance that the login event reports are read from the account
      // store, so they have to be loaded by then.
      await whenWithDisposer(
        () => accountStore.isAccountDataLoaded,
        (cancel) => {
          this.cancelLoginEvent = cancel;
        },
      );
      // After a sign-up this is usually answered from the cache; for a sign-in it is the first
      // lookup.
      const location = await this.getUserLocation();
      userStore.throwIfOtherUser(session);
      this.pushLoginEvent(isSignup, loginMethod, location);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  async pushInPageEvent({
    eventType,
    mobileNumber,
    purpose,
    apiResponseStatus,
    apiResponseReason,
    apiErrorCode,
  }: InPageEvent): Promise<void> {
    if (!mixpanel.isOn) {
      return;
    }
    // The properties are put together before `track` runs, so an event with a number goes out, and
    // gets its time, only after the country lookup. Those that are undefined vanish when the
    // record becomes JSON.
    mixpanel.track('In page event', {
      'Event type': eventType,
      Interface: APP_NAMES[device.platformName],
      ...(mobileNumber && (await this.describeNumber(mobileNumber))),
      ...(mobileNumber &&
        eventType === MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED && {
          Attempt: this.countAttempt(mobileNumber),
        }),
      Purpose: purpose,
      Status: apiResponseStatus,
      Reason: apiResponseReason,
      'API error code': apiErrorCode,
    });
  }

  /**
   * Gives the device a new identity without a user or super properties, so that later events no
   * longer carry the former user's name, email or company.
   */
  reset(): void {
    this.location = undefined;
    this.cancelLoginEvent?.();
    this.numberVerificationAttempts.clear();
    mixpanel.reset();
  }

  /**
   * The order matters: the super properties are registered before the event is tracked, so the
   * login event itself already carries the email and company.
   */
  private pushLoginEvent(isSignup: boolean, loginMethod: LoginMethod, location: Country | undefined): void {
    const { accountStore, userStore } = this.stores;
    const { email, firstName, lastName } = userStore;
    // Goes both with every later event and into the person's profile. Each plan other than the
    // free one counts as 'Premium'.
    const account = {
      'Account ID': userStore.accountId,
      'Company name': accountStore.companyName,
      Plan: accountStore.pricePlan === PLAN.FREE ? 'Regular' : 'Premium',
      ...(location && { CustCountry: location.name }),
    };
    const login = {
      'Last login Datetime': now(),
      ...(location?.ipAddress && { 'Last login IP': location.ipAddress }),
      ...(location && { 'Last login Country': location.longCode }),
    };
    mixpanel.registerSuperProperties({
      ...account,
      Email: email,
      'First name': firstName,
      'Last name': lastName,
      LastLoginDate: now(),
    });
    mixpanel.track(isSignup ? 'Signup' : 'Login', {
      ...login,
      'Login interface': device.platformName,
      'Login method': loginMethod,
      Result: 'login',
      Status: 'enabled',
    });
    // The service does the adding, so no count of logins is kept on the device.
    mixpanel.changePerson('$add', { 'Login total': 1 });
    mixpanel.changePerson('$set', {
      ...account,
      ...login,
      $email: email,
      $firstname: firstName,
      $lastname: lastName,
      $name: `${firstName} ${lastName}`,
      'Last Login Date': now(),
      'Current balance': accountStore.creditBalance,
      Currency: accountStore.creditBalanceCurrency,
    });
  }

  /**
   * The route's parameters can be missing, hence the empty object. An id is sent only for the
   * three kinds of conversation page, each from its own parameter.
   */
  private trackPageView(pageName: string): void {
    const { conversation, csgConversation, subConversation } =
      this.stores.navigationStore.getActiveRoute().params ?? {};
    mixpanel.track('Page Loaded', {
      'Page Name': pageName,
      ...(pageName === 'Conversation' && { 'Conv ID': conversation?.id }),
      ...(pageName === 'CSGConversation' && { 'Conv JID': csgConversation?.jid?.bare }),
      ...(pageName === 'SubConversation' && { 'Conv ID': subConversation?.id }),
    });
  }

  /** The country that the device is in, if it can be told. */
  private async getUserLocation(): Promise<Country | undefined> {
    this.location ??= await this.stores.locationStore.getUserLocation().catch(() => undefined);
    return this.location;
  }

  /**
   * Never holds the event back for want of a country: an invalid number, an unknown country code
   * or a failed lookup leaves just the number.
   */
  private async describeNumber(mobileNumber: string): Promise<object> {
    const { locationStore, userStore } = this.stores;
    try {
      const { LocationService } = await getCoreClient();
      const home = userStore.location.country ?? '';
      const [found] = await LocationService.getPhoneNumbersLocation([mobileNumber], home);
      const country = found?.valid && locationStore.getCountryByLongCountryCode(found.country_code);
      return { 'Mobile number': mobileNumber, ...(country && { 'Mobile country': country.name }) };
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      return { 'Mobile number': mobileNumber };
    }
  }

  /**
   * Asking twice for one number gives 1 and then 2, while another number starts at 1. The counts
   * are in memory only, so a restart begins them anew.
   */
  private countAttempt(mobileNumber: string): number {
    const attempts = (this.numberVerificationAttempts.get(mobileNumber) ?? 0) + 1;
    this.numberVerificationAttempts.set(mobileNumber, attempts);
    return attempts;
  }
}

/** As Mixpanel wants times in texts: Fri, 31 Jan 2020 10:20:30 GMT. */
function now(): string {
  return new Date().toUTCString();
}

export const AnalyticsService = new Analytics();
