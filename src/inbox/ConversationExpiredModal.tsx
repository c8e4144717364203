import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ModalDialog } from '../ui/dialogs/ModalDialog';
import { conversationExpiredMessages } from './texts';

/** Tells the user that the conversation is no longer offered to them. */
export function ConversationExpiredModal() {
  const { formatMessage } = useIntl();
  const close = () => {
    StoreAwareModel.stores.csgConversationsStore.suggestionTimedOut = false;
  };
  return (
    <ModalDialog
      name="suggestion-timed-out"
      visible
      title={formatMessage(conversationExpiredMessages.suggestionTimedOut)}
      body={formatMessage(conversationExpiredMessages.toEnsureThatTheCustomer)}
      buttons={[{ id: 1, text: formatMessage(conversationExpiredMessages.close), callback: close }]}
      onClose={close}
    />
  );
}
