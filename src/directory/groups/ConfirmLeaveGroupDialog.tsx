/*
 * Asks for confirmation before the user leaves or closes a group. It keeps no state: the parent
 * controls its visibility and must hide it when `onClose` is called.
 */
import { useIntl } from 'react-intl';
import { commonMessages } from '../../app/language/commonMessages';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { confirmLeaveGroupDialogMessages as messages } from './texts';

interface ConfirmLeaveGroupDialogProps {
  visible?: boolean;
  /** Without the user the group would have one member or none, so it is closed instead. */
  isCloseMode?: boolean;
  /**
   * Called on cancelling, on dismissal and also on confirming, so it must not be taken as a sign
   * that the user has declined.
   */
  onClose: () => void;
  onConfirmLeaveConversation: () => void;
}

export function ConfirmLeaveGroupDialog({
  visible = false,
  isCloseMode = false,
  onClose,
  onConfirmLeaveConversation,
}: ConfirmLeaveGroupDialogProps) {
  const { formatMessage } = useIntl();
  // Title, body and button text are chosen together, so that one mode's question cannot appear
  // with the other's answer.
  const [title, body, confirm] = isCloseMode
    ? [messages.buttonCloseConversation, messages.leavePopupContentClose, messages.leavePopupConfirmClose]
    : [messages.buttonLeaveConversation, messages.leavePopupContentLeave, messages.leavePopupConfirmLeave];

  return (
    <ModalDialog
      name="confirm-leave-group"
      visible={visible}
      title={formatMessage(title)}
      body={formatMessage(body)}
      buttons={[
        { id: 1, text: formatMessage(commonMessages.cancel), callback: onClose },
        {
          id: 2,
          text: formatMessage(confirm),
          callback: () => {
            // Closes first, so the dialog is already on its way out when leaving the group begins.
            onClose();
            onConfirmLeaveConversation();
          },
          important: true,
        },
      ]}
      onClose={onClose}
    />
  );
}
