/*
 * Requests the referral offer, keeps its texts for the screen and handles the sharing. Whether the
 * account is an affiliate's decides both the kind of offer requested and the page opened for more
 * information.
 */
import { action } from 'mobx';
import { Platform } from 'react-native';
import { AFFILIATE_CATEGORY, KALVORA_AFFILIATE, KALVORA_REFERRALS } from '../../app/appConstants';
import { reportingOnce } from '../../app/errors/reportingOnce';
import { intl } from '../../app/language/intl';
import { ScreenModel } from '../../app/ScreenModel';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { shareText } from '../../platform/dialogs/share';
import { openUrl } from '../../platform/links/openUrl';
import { decodeNumericEntities } from './decodeNumericEntities';
import { addFreeCreditMessages } from './texts';

/** The link for recommending the service, and the reward for it. */
export class AddFreeCreditScreenModel extends ScreenModel {
  @observed accessor isLoading = true;
  @observed accessor freeCreditInfoText = '';
  @observed accessor referralUrl = '';
  /**
   * Kept as received, unlike the offer's text, which is decoded on arrival.
   */
  @observed accessor messageSendByShare = '';

  /**
   * Read once when the model is created, so the request and the info page agree even if the
   * account changes meanwhile.
   */
  readonly isAffiliate = this.stores.accountStore.isAffiliate;

  protected override onShown(): void {
    this.loadUntilDone(reportingOnce(() => this.load()));
  }

  private async load(): Promise<void> {
    const { InviteService } = await getCoreClient();
    const answer = await InviteService.getReferralUrl({
      fields: 'offer_string',
      app: Platform.OS === 'ios' ? 'iOS' : 'Android',
      ...(this.isAffiliate && { type: AFFILIATE_CATEGORY.toUpperCase() as 'AFFILIATE' }),
    });
    this.take(answer);
  }

  /**
   * An action, so that the texts and the end of loading reach the screen together. Without an
   * answer nothing changes and the loading state stays; fields missing from an answer become empty
   * texts.
   */
  @action
  private take(answer: { offer_string?: string; url?: string; message_to_share?: string } | undefined): void {
    if (answer) {
      this.freeCreditInfoText = decodeNumericEntities(answer.offer_string ?? '');
      this.referralUrl = answer.url ?? '';
      this.messageSendByShare = answer.message_to_share ?? '';
      this.isLoading = false;
    }
  }

  openInfo = (): void => {
    openUrl(this.isAffiliate ? KALVORA_AFFILIATE : KALVORA_REFERRALS);
  };

  shareReferalUrl = async (): Promise<void> => {
    try {
      // The one place where the message is decoded. A second pass could decode a reference which
      // the first has only just produced.
      await shareText(decodeNumericEntities(this.messageSendByShare));
    } catch {
      // A failure ends here as a notification, so callers need not wait for the promise or catch
      // its errors.
      this.stores.notificationsStore.addTextNotification(
        intl.formatMessage(addFreeCreditMessages.messageSharingFailed),
      );
    }
  };
}
