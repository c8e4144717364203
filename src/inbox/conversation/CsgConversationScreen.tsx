/*
 * Lays out the screen of one customer conversation: header, messages, reply area and dialogs. A
 * single screen model, built from the navigation, is passed to all parts and holds both the
 * conversation and the composer. Typing, sending and suggested answers go from the views into the
 * composer; the composer sets observable flags, and the dialogs open and close by them. The views
 * decide nothing about sending themselves, only what is visible in which state.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CallOptionsDialog } from '../../calls/options/CallOptionsDialog';
import { MessageInput } from '../../conversations/composer/MessageInput';
import { ConversationContent } from '../../conversations/conversation/ConversationContent';
import { TypingIndicator } from '../../conversations/conversation/TypingIndicator';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { useLaterFrame } from '../../ui/screens/useLaterFrame';
import { Palette } from '../../ui/tokens/Palette';
import { CsgConversationHeader } from './CsgConversationHeader';
import { CsgConversationScreenModel } from './CsgConversationScreenModel';
import { SuggestedAnswersStrip } from './SuggestedAnswersStrip';
import { csgConversationMessages } from './texts';

export const CsgConversationScreen = observer(({ navigation }: ScreenProps<'csgConversation'>) => {
  // Passed as a function, so that rendering again doesn't by itself build another model.
  const screen = useScreenModel(() => new CsgConversationScreenModel(navigation));
  return (
    <View style={styles.screen}>
      <CsgConversationHeader screen={screen} />
      <ConversationContent screen={screen} navigation={navigation} />
      {screen.view !== 'loading' && <Reply screen={screen} />}
      <KeyboardSpacer movesAlong={false} />
      <Dialogs screen={screen} navigation={navigation} />
    </View>
  );
});

interface PartProps {
  screen: CsgConversationScreenModel;
}

/** The customer's typing indicator, the suggested answers and the composer. */
const Reply = observer(({ screen }: PartProps) => {
  // What is shown depends on the view: nothing of this while loading, no suggested answers after
  // an error, and otherwise all of it. The input stays after an error, so the agent can still
  // write.
  const { formatMessage } = useIntl();
  // The composer's messageTextChange has to stay connected to the input: it reports typing to the
  // customer, and brings suggested answers back when the field is emptied.
  const { composer, conversation, view } = screen;
  // In preview mode the input is hidden, so editing an answer is not offered either: its text
  // would land in a field nobody sees. Accepting and rejecting remain. When canTakeOver is true
  // the input is limited to text, because the composer carries only a text over into the new
  // conversation.
  const { canTakeOver, channel, isEmpty, isPreviewMode } = conversation;
  return (
    <>
      <TypingIndicator conversation={conversation} userJid={StoreAwareModel.stores.userStore.jid} />
      {view !== 'error' && (
        <SuggestedAnswersStrip
          suggestedAnswers={composer.answers.suggestedAnswers}
          onAccept={composer.suggestedAnswerAccept}
          onEdit={composer.suggestedAnswerEdit}
          onReject={composer.suggestedAnswerReject}
          editOptionAvailable={!isPreviewMode}
        />
      )}
      <MessageInput
        input={composer.messageInput}
        conversationJid={conversation.jid?.bare ?? ''}
        onSendClick={composer.validateMessageBeforeSending}
        onChange={composer.messageTextChange}
        onFileSelected={composer.onFileSelected}
        onFocus={screen.loadNews}
        placeholderText={formatMessage(csgConversationMessages.messagePlaceholderText)}
        placeholderNoteText={formatMessage(csgConversationMessages.messageInternalNotePlaceholderText)}
        placeholderSmsText={formatMessage(csgConversationMessages.smsPlaceholderText)}
        buttonText={formatMessage(csgConversationMessages.sendMessageButtonText)}
        cancelRecordingText={formatMessage(commonMessages.cancel)}
        autoFocus={isEmpty}
        mentioner
        internalNoteSupport
        smsSupport={!canTakeOver && channel === ConversationChannel.SMS}
        textOnly={canTakeOver}
        visible={!isPreviewMode}
      />
    </>
  );
});

/**
 * The dialogs are left out until useLaterFrame yields true, so the first render of the screen
 * doesn't have to build them. A flag set before then takes effect once they are mounted.
 */
const Dialogs = observer(({ screen, navigation }: PartProps & ScreenProps) =>
  useLaterFrame() ? (
    <>
      <CallOptionsDialog
        person={screen.conversation.participant}
        navigate={navigation.navigate}
        visible={screen.callOptionsVisible}
        onClose={screen.onCallOptionsClose}
      />
      <ConfirmNoteDialog screen={screen} />
      <TakeOverDialog screen={screen} />
    </>
  ) : null,
);

/**
 * onHide is as necessary as onClose. Closing marks the dialog as not yet hidden, and the take-over
 * dialog waits until onHide reports that it is. For a reply that mentions a colleague and goes to
 * another agent's customer, both questions come up in turn; without onHide the second would not
 * appear.
 */
const ConfirmNoteDialog = observer(({ screen: { composer } }: PartProps) => {
  const { formatMessage } = useIntl();
  const {
    confirmPostNoteDialogBody,
    confirmPostNoteDialogButtonMessage,
    confirmPostNoteDialogButtonNote,
    confirmPostNoteDialogTitle,
  } = csgConversationMessages;
  return (
    <ModalDialog
      name="confirm-note"
      visible={composer.postAsInternalNoteDialogVisible}
      title={formatMessage(confirmPostNoteDialogTitle)}
      body={formatMessage(confirmPostNoteDialogBody)}
      buttons={[
        {
          id: 1,
          text: formatMessage(confirmPostNoteDialogButtonMessage),
          // Sends to the customer, which can still lead to the take-over question.
          callback: () => composer.postAs(false),
        },
        {
          id: 2,
          text: formatMessage(confirmPostNoteDialogButtonNote),
          // A note skips the take-over question, since it doesn't go to the customer.
          callback: () => composer.postAs(true),
        },
      ]}
      onClose={composer.closeConfirmPostNoteDialog}
      onHide={composer.onConfirmPostNoteDialogHide}
    />
  );
});

/**
 * Cancelling drops the remembered text but leaves the message field alone, so the agent can go on
 * with the draft. Starting the new conversation clears the flag only after it has succeeded; after
 * an error the text is still remembered, and the button can be pressed again. Presses during a
 * running attempt are ignored by the composer.
 */
const TakeOverDialog = observer(({ screen: { composer } }: PartProps) => {
  const { formatMessage } = useIntl();
  const { takeoverPopupContent, takeoverPopupStartNewConversation, takeoverPopupTitle } =
    csgConversationMessages;
  return (
    <ModalDialog
      name="take-over-conversation"
      visible={composer.takeOverConversationDialogVisible}
      title={formatMessage(takeoverPopupTitle)}
      body={formatMessage(takeoverPopupContent)}
      buttons={[
        {
          id: 1,
          text: formatMessage(commonMessages.cancel),
          callback: composer.closeTakeOverConversationDialog,
        },
        {
          id: 2,
          text: formatMessage(takeoverPopupStartNewConversation),
          callback: composer.onTakeoverConversation,
        },
      ]}
      onClose={composer.closeTakeOverConversationDialog}
    />
  );
});

/**
 * flex: 1 gives the column the full height, which the messages share with the reply area and the
 * keyboard spacer.
 */
const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: Palette.White } });
