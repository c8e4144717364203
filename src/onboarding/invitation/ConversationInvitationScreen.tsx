/*
 * Shows an opened invitation in one of two ways, as its screen model decides: a form for the
 * guest's details, or a waiting view over which a question can appear. The model does the work and
 * moves on to other routes, while this component passes the answers back to it.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { WaitingView } from '../../shell/links/WaitingView';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { ConversationInvitationScreenModel } from './ConversationInvitationScreenModel';
import { ConversationInviteForm } from './ConversationInviteForm';
import { conversationInviteMessages } from './texts';

export const ConversationInvitationScreen = observer(({ navigation }: ScreenProps) => {
  const invitation = useScreenModel(() => new ConversationInvitationScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { email } = StoreAwareModel.stores.userStore;

  // The form takes the place of the waiting view and the question, so the two never show together.
  if (invitation.form) {
    return <ConversationInviteForm form={invitation.form} />;
  }
  // Leaving the waiting view and closing the question call the same method, which is not the
  // answer "no": that one has its own callback.
  return (
    <>
      <WaitingView onLeave={invitation.hideConfirmationInviteModal} />
      <ModalDialog
        name="confirm-invitation"
        visible={invitation.shouldDisplayInviteConfirmationModal}
        title={formatMessage(conversationInviteMessages.title)}
        body={formatMessage(conversationInviteMessages.shouldWeAddGuest, { email })}
        buttons={[
          {
            id: 0,
            text: formatMessage(conversationInviteMessages.no),
            callback: invitation.dontAddGuestToConversation,
          },
          {
            id: 1,
            text: formatMessage(conversationInviteMessages.yes),
            callback: invitation.addGuestToConversation,
          },
        ]}
        onClose={invitation.hideConfirmationInviteModal}
      />
    </>
  );
});
