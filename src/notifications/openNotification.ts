/*
 * Takes a tap on a notification to its destination: a conversation, the notice itself, the account
 * settings or a link. Taps on a banner or list entry enter through handleNotificationClick, the
 * button of an open notice through handleCtaXmppNotification, and both can end in followLink.
 * Navigation is started but not awaited, and rejected promises go to handleApiError.
 */
import { Platform } from 'react-native';
import { handleApiError } from '../app/errors/apiErrors';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { DeepLinkService } from '../shell/links/DeepLinkService';
import { deepLinkPrefix } from '../shell/links/linkPatterns';
import { redirectDataOf } from './conversationLink';
import { OPEN_LINK, offersToKeepNumber } from './feed/noticeKinds';
import { XmppNotification } from './feed/XmppNotification';
import type { InAppNotification } from './InAppNotification';
import { isOnScreen } from './isWanted';

/** Opens what a banner, or a notice in the list, is about. */
export function handleNotificationClick(notification: InAppNotification): void {
  const { notificationsStore } = StoreAwareModel.stores;
  const { archiveId, conversation } = notification;
  if (notification instanceof XmppNotification) {
    openNotice(notification);
  } else if (conversation && !isOnScreen(conversation)) {
    DeepLinkService.redirectToConversation(redirectDataOf(conversation, archiveId)).catch((error) =>
      handleApiError({ error }),
    );
  }
  // Runs for every notification, even when its conversation is already on screen and nothing
  // opens. It doesn't wait for the redirect, so a redirect that fails later leaves nothing
  // pending.
  notificationsStore.removePendingNotification(notification);
}

function openNotice(notice: XmppNotification): void {
  if (notice.onClick !== OPEN_LINK) {
    StoreAwareModel.stores.notificationsStore.showXmppNotification(notice);
  } else if (offersToKeepNumber(notice)) {
    // Wins over the notice's own links, which are ignored here.
    openAccountSettings();
  } else {
    followLink(notice);
  }
}

export function openAccountSettings(): void {
  DeepLinkService.openAccountSettings().catch((error) => handleApiError({ error }));
}

/** Handles the button of the open notice. */
export function handleCtaXmppNotification(notice: XmppNotification): void {
  followLink(notice);
  StoreAwareModel.stores.notificationsStore.hideXmppNotification();
}

function followLink({ androidLink, iosLink, externalLink }: XmppNotification): void {
  // Every platform but Android takes iosLink. Without a link for the platform externalLink is
  // tried, and without either nothing opens.
  const link = Platform.OS === 'android' ? androidLink : iosLink;
  if (link) {
    DeepLinkService.handleDeepLink(deepLinkPrefix + link);
  } else if (externalLink) {
    DeepLinkService.openWebAppLink(externalLink).catch((error) => handleApiError({ error }));
  }
}
