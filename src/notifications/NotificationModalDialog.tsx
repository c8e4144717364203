import { useIntl } from 'react-intl';
import { commonMessages } from '../app/language/commonMessages';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ModalDialog } from '../ui/dialogs/ModalDialog';
import type { XmppNotification } from './NotificationsStore';

/** A notice of the service that the user has opened. */
export function NotificationModalDialog({ notification }: { notification: XmppNotification }) {
  const { formatMessage } = useIntl();
  const { title, text, longText, ctaText } = notification;
  const close = () => StoreAwareModel.stores.notificationsStore.hideXmppNotification();
  return (
    <ModalDialog
      name="notification"
      visible
      title={title}
      body={longText || text}
      displayBodyAsHTML={!!longText}
      buttons={[{ id: 1, text: ctaText || formatMessage(commonMessages.ok), callback: close }]}
      onClose={close}
    />
  );
}
