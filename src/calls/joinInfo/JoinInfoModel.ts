import type { Id } from 'core-client';
import { runInAction } from 'mobx';
import { buildSettings } from '../../app/buildSettings';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { clipboard } from '../../platform/device/clipboard';
import { startGroupCall } from '../options/groupCalls';
import { groupJoinInfoMessages } from './texts';

interface JoinInfo {
  displayNumber: string;
  countryCode: string;
  pin: string;
}

/** How an ordinary phone gets into a group's call. */
export class JoinInfoModel extends StoreAwareModel {
  @observed accessor loading = false;
  @observed accessor joinInfo: JoinInfo | undefined;
  private lastLoad = 0;

  /** Starts the group's call if none is running. Yields whether the sheet has something to show, or still may. */
  async loadInstructions(conversationId: Id): Promise<boolean> {
    const load = ++this.lastLoad;
    // Stale response: the sheet may have been closed and opened again, for another group.
    const isLast = () => load === this.lastLoad;
    this.loading = true;
    try {
      const { Call: service } = await getCoreClient();
      const token = await startGroupCall(conversationId);
      const { country_code, display_number, pin } = await service.getGroupCallJoinInstructions(token);
      runInAction(() => {
        if (isLast()) {
          this.joinInfo = { displayNumber: display_number, countryCode: country_code, pin };
          this.loading = false;
        }
      });
      return true;
    } catch (error) {
      if (!isLast()) {
        return true;
      }
      this.loading = false;
      return handleApiError({ error });
    }
  }

  /** Drops the response that is still on its way. */
  stopLoading(): void {
    this.lastLoad++;
  }

  copy(): void {
    const { countryCode, displayNumber, pin: room } = this.joinInfo!;
    const number = `+${countryCode} ${displayNumber}`;
    const address = `${buildSettings.WEB_SITE_HOST}/conference-numbers`;
    clipboard
      .copy(intl.formatMessage(groupJoinInfoMessages.textToCopy, { number, room, address }))
      .catch(console.error);
    this.stores.notificationsStore.addTextNotification(intl.formatMessage(groupJoinInfoMessages.textCopied));
  }
}
