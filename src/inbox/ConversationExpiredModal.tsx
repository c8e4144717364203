/*
 * Reports a suggestion that has timed out in one of two ways, by a dialog or a passing
 * notification, and clears `suggestionTimedOut` in the store in both.
 */
import { useEffect, useState } from 'react';
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { getFocusedField } from '../platform/device/focusedField';
import { ModalDialog } from '../ui/dialogs/ModalDialog';
import { conversationExpiredMessages } from './texts';

/** Tells the user that the conversation is no longer offered to them; whoever is writing only in passing. */
export function ConversationExpiredModal() {
  const { formatMessage } = useIntl();
  // Found out once, in the first render: focus that changes later must not turn the notification
  // into a dialog.
  const [isWriting] = useState(() => !!getFocusedField());
  const title = formatMessage(conversationExpiredMessages.suggestionTimedOut);
  // biome-ignore lint/correctness/useExhaustiveDependencies: told once
  useEffect(() => {
    // Nothing is rendered in this case, so the user has nothing to close; the flag is cleared at
    // once.
    if (isWriting) {
      StoreAwareModel.stores.notificationsStore.addTextNotification(title);
      close();
    }
  }, []);
  return isWriting ? null : (
    <ModalDialog
      name="suggestion-timed-out"
      visible
      title={title}
      body={formatMessage(conversationExpiredMessages.toEnsureThatTheCustomer)}
      buttons={[{ id: 1, text: formatMessage(conversationExpiredMessages.close), callback: close }]}
      onClose={close}
    />
  );
}

function close(): void {
  StoreAwareModel.stores.csgConversationsStore.suggestionTimedOut = false;
}
