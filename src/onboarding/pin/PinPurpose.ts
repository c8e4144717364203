import type { MessageDescriptor } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { InPageEvent } from '../../app/usage/AnalyticsService';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { pinMessages } from './texts';

/** What somebody enters a PIN for. */
export abstract class PinPurpose extends StoreAwareModel {
  readonly title: MessageDescriptor = pinMessages.title;
  readonly subtitle: MessageDescriptor = pinMessages.subtitle;
  /** Told when the service gives no reason for refusing the PIN. */
  abstract readonly verificationError: MessageDescriptor;

  protected readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  /** What reports of the outcome say beside it; without it there are none. */
  get reported(): Pick<InPageEvent, 'purpose' | 'mobileNumber'> | undefined {
    return undefined;
  }

  /** Fails when the PIN is wrong. */
  abstract verify(pin: string): Promise<void>;

  /** Has another PIN sent, which takes the place of the one before. */
  abstract requestPin(): Promise<void>;

  /** The PIN was right. */
  abstract goOn(): void;
}
