/*
 * Shows one notice as a dialog with a single button. The kind of notice decides what that button
 * says and does, while closing the dialog goes through the notifications store.
 */
import { useIntl } from 'react-intl';
import { commonMessages } from '../app/language/commonMessages';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ModalDialog } from '../ui/dialogs/ModalDialog';
import { offersToKeepNumber } from './feed/noticeKinds';
import type { XmppNotification } from './feed/XmppNotification';
import { handleCtaXmppNotification, openAccountSettings } from './openNotification';
import { notificationDetailsMessages } from './texts';

/** A notice of the service that the user has opened. */
export function NotificationModalDialog({ notification }: { notification: XmppNotification }) {
  const { formatMessage } = useIntl();
  const { title, text, longText, ctaText } = notification;
  // The offer to keep a number comes first: such a notice gets the fixed label even if it has its
  // own ctaText. Otherwise an empty ctaText falls back to OK.
  const button = offersToKeepNumber(notification)
    ? {
        text: formatMessage(notificationDetailsMessages.keepTestNumberButton),
        callback: openAccountSettings,
      }
    : {
        text: ctaText || formatMessage(commonMessages.ok),
        callback: () => handleCtaXmppNotification(notification),
      };
  // An empty longText counts as none, so the body is then text, shown without HTML.
  return (
    <ModalDialog
      name="notification"
      visible
      title={title ?? ''}
      body={longText || (text ?? '')}
      displayBodyAsHTML={!!longText}
      buttons={[{ id: 1, ...button }]}
      onClose={() => StoreAwareModel.stores.notificationsStore.hideXmppNotification()}
    />
  );
}
