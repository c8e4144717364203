import { handleApiError } from '../app/errors/apiErrors';
import {
  type NotificationPayload,
  type OpenedNotification,
  systemNotifications,
} from '../platform/notifications/systemNotifications';
import { storage } from '../platform/storage/storage';
import { DeepLinkService } from '../shell/links/DeepLinkService';
import { deepLinkPrefix, matchLink } from '../shell/links/linkPatterns';
import { linkIn, textIn } from './conversationLink';
import { CALLER_ID } from './NotificationsStore';

const LAST_OPENED_KEY = 'LAST_OPENED_NOTIFICATION';

/** Follows the links of tapped notifications in the phone's tray, the app's own and pushed ones. */
class OpenedNotificationsFollower {
  private stopListening: (() => void) | undefined;
  private lastOpened: string | undefined;

  /** Runs each time that the app is drawn, since a tapped notification may have started it. */
  init(): void {
    this.stopListening?.();
    this.stopListening = systemNotifications.onOpened((opened) => this.follow(opened));
    const initial = systemNotifications.getInitial();
    if (initial) {
      this.follow(initial);
    }
  }

  destroy(): void {
    this.stopListening?.();
  }

  /** Duplicate: the system reports a tap in more than one way, and again after a restart. */
  private async follow({ id, payload }: OpenedNotification): Promise<void> {
    if (id === this.lastOpened) {
      return;
    }
    this.lastOpened = id;
    const lastOpened = await storage.read(LAST_OPENED_KEY).catch(() => undefined);
    if (id !== lastOpened) {
      storage.write(LAST_OPENED_KEY, id).catch(console.error);
      await handleRemoteNotification(payload);
    }
  }
}

export const OpenedNotifications = new OpenedNotificationsFollower();

/** Never fails. */
async function handleRemoteNotification(payload: NotificationPayload): Promise<void> {
  if (CALLER_ID in payload) {
    // The call's screen is there already.
    return;
  }
  const link = linkIn(payload);
  const externalLink = textIn(payload, 'external-link');
  const archiveId = textIn(payload, 'message-archive-id');
  try {
    // Security: a link with a token would sign somebody in, which a push must not do.
    if (link && !matchLink(link.replace(/^\//, ''))?.values.token) {
      const url = deepLinkPrefix + link + (archiveId ? `?message=${archiveId}` : '');
      await DeepLinkService.handleOpenDeepLinkURL(url, undefined, true);
    } else if (externalLink) {
      await DeepLinkService.openWebAppLink(externalLink);
    } else {
      await DeepLinkService.handleRoutes('messages/notifications', undefined, undefined, true);
    }
  } catch (error) {
    handleApiError({ error, errorHandled: true });
  }
}
