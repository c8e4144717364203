/*
 * Posts sign-in activity and app ratings to the service, each together with a description of the
 * device. Both kinds go through `post`, which fetches the client, gathers the device record and
 * hands the two to a callback that makes the actual call. Errors end there, in `handleApiError`,
 * and nothing is kept between calls.
 */
import type { CoreClient, DeviceRecord, NavigationEvent } from 'core-client';
import { device } from '../../platform/device/device';
import { formatDateToISO } from '../dates/dateHelpers';
import { handleApiError } from '../errors/apiErrors';
import { getCoreClient } from '../session/coreClient';
import { LoginMethod } from '../session/LoginMethod';
import { StoreAwareModel } from '../stores/StoreAwareModel';

const DEVICE_TYPES = { android: 'Android native', ios: 'iOS native', web: 'Web' };

/** Somebody has signed in or up, or tried to. */
export interface NavigationActivity {
  activity?: NavigationEvent['activity'];
  loginMethod?: LoginMethod | undefined;
  /** The user's id at the provider. */
  loginMethodId?: string | undefined;
  failReason?: string | undefined;
}

/**
 * Spread into the event as it is, so these field names are the ones the service receives.
 */
type AppRating = { action: 'yes' | 'no' | 'cancel' } | { feedback: string };

/** Tells the service how the app is used. Nothing waits for it, and none of it fails. */
class Reporter extends StoreAwareModel {
  postNavigationEvent({
    activity,
    loginMethod,
    loginMethodId,
    failReason,
  }: NavigationActivity): Promise<void> {
    // The provider's id is sent only for a sign-in through a provider: Google with id '1' sends
    // both, credentials with id '1' just the method.
    const isElsewhere = loginMethod && loginMethod !== LoginMethod.CREDENTIALS;
    return this.post(({ EventsService }, deviceRecord) =>
      EventsService.postNavigationEvent({
        ...deviceRecord,
        ...(activity && { activity }),
        ...(loginMethod && { 'login-method': loginMethod as NavigationEvent['login-method'] }),
        ...(isElsewhere && loginMethodId && { 'login-method-id': loginMethodId }),
        ...(failReason && { 'fail-reason': failReason }),
      }),
    );
  }

  postAppRatingEvent(rating: AppRating): Promise<void> {
    return this.post(({ EventsService }, deviceRecord) =>
      EventsService.postIngestionEvent({
        ...deviceRecord,
        'event-type': 'app-rating',
        ...rating,
      }),
    );
  }

  async getGeneralEventsData(): Promise<DeviceRecord> {
    const { locationStore, notificationsStore } = this.stores;
    // Without this catch a failed lookup would cost the whole event; this way only 'ip-address' is
    // left out.
    const location = await locationStore.getUserLocation().catch(() => undefined);
    const { width, height } = device.getWindowSize();
    // Read after the lookup, so the time stamp is that of the sending. The window's size can be
    // fractional and is rounded to whole numbers.
    return {
      'app-version': device.appVersion,
      'os-name': device.platformName,
      'os-version': device.osVersion,
      'device-id': notificationsStore.pushNotificationDeviceId,
      'device-type': DEVICE_TYPES[device.platformName],
      'device-model': device.model,
      'screen-width': Math.round(width),
      'screen-height': Math.round(height),
      'time-stamp': formatDateToISO(new Date()),
      ...(location?.ipAddress && { 'ip-address': location.ipAddress }),
      ...(device.manufacturer && { 'device-make': device.manufacturer }),
    };
  }

  /**
   * Gathers the record anew for each event, as the time, window size and location may have
   * changed.
   */
  private async post(send: (client: CoreClient, deviceRecord: DeviceRecord) => Promise<void>): Promise<void> {
    try {
      await send(await getCoreClient(), await this.getGeneralEventsData());
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }
}

export const UsageEventsReporter = new Reporter();
