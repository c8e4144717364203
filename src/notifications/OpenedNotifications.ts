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

const LAST_OPENED_KEY = 'LAST_OPENED_NOTIFICATION';

/** Leads to what the notifications in the phone's tray are about, the app's own and those that were pushed. */
class OpenedNotificationsFollower {
  private stopListening: (() => void) | undefined;
  private lastOpened: string | undefined;

  /** Each time that the app is drawn: a notification may be what has led to it. */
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

  /** Once: the system reports a notification in more than one way, and after a restart again. */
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
  const link = linkIn(payload);
  const externalLink = textIn(payload, 'external-link');
  const archiveId = textIn(payload, 'message-archive-id');
  try {
    // Whoever has sent the push must not choose who is signed in.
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
