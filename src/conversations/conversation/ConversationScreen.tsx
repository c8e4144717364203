/*
 * Lays out one open chat from top to bottom: the header, a prompt for a group's missing name, the
 * messages, the input and the call dialogs. A single ConversationScreenModel is made from the
 * navigation and handed to the parts, which call its handlers and read its state. The parts are
 * observers, so a change of the model redraws those that have read the changed value. The model's
 * view steers most of it: 'loading' holds back the name prompt and the typing indicator, 'empty'
 * focuses the input, and only 'messages' lifts the input's limit to text.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { LOAD_STATES } from '../../app/appConstants';
import { commonMessages } from '../../app/language/commonMessages';
import { isLoading } from '../../app/loadStates';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ConversationCallDialogs } from '../../calls/options/ConversationCallDialogs';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ProgressView } from '../../ui/images/ProgressView';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { useLaterFrame } from '../../ui/screens/useLaterFrame';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MessageInput } from '../composer/MessageInput';
import { ConversationContent } from './ConversationContent';
import { ConversationHeader } from './ConversationHeader';
import { ConversationScreenModel } from './ConversationScreenModel';
import { GroupNameInput } from './GroupNameInput';
import { TypingIndicator } from './TypingIndicator';
import { conversationScreenMessages } from './texts';

export const ConversationScreen = observer(({ navigation }: ScreenProps<'conversation'>) => {
  const screen = useScreenModel(() => new ConversationScreenModel(navigation));
  const { view } = screen;
  return (
    <View style={styles.screen}>
      <ConversationHeader screen={screen} />
      {view !== 'loading' && <GroupName screen={screen} />}
      <ConversationContent
        screen={screen}
        navigation={navigation}
        emptyView={<FirstTimeText screen={screen} />}
      />
      <Composer screen={screen} />
      <KeyboardSpacer movesAlong={false} />
      <CallOptions screen={screen} navigation={navigation} />
    </View>
  );
});

interface PartProps {
  screen: ConversationScreenModel;
}

/**
 * The prompt goes away by itself when isGroupNameAskedFor turns false, whether the name was set or
 * refused. Both handlers are passed on without their object, so in the model they have to stay
 * bound to it.
 */
const GroupName = observer(({ screen }: PartProps) => {
  const { formatMessage } = useIntl();
  return screen.isGroupNameAskedFor ? (
    <View style={styles.groupName}>
      <GroupNameInput
        placeholder={formatMessage(conversationScreenMessages.nameGroupPlaceholder)}
        onSubmit={screen.handleGroupInputSetName}
        onReject={screen.closeGroupNameInput}
      />
    </View>
  ) : null;
});

/**
 * Handed to the content as its empty view. It has three outcomes: progress while loading, the
 * greeting once the status is LOADED, and nothing in any other state, such as a chat that could
 * not be loaded yet.
 */
const FirstTimeText = observer(({ screen: { conversation } }: PartProps) => {
  const { formatMessage } = useIntl();
  const { firstConversationText, firstGroupConversationText } = conversationScreenMessages;
  if (isLoading(conversation.loadingStatus)) {
    return <ProgressView />;
  }
  // Until the first page is here, nobody knows: they may have talked for months.
  return conversation.loadingStatus === LOAD_STATES.LOADED ? (
    <Text style={styles.firstTime}>
      {conversation.isGroup
        ? formatMessage(firstGroupConversationText)
        : formatMessage(firstConversationText, { firstName: conversation.name })}
    </Text>
  ) : null;
});

/**
 * Nothing is mounted until useLaterFrame returns true. After that the dialogs stay mounted, and
 * callOptionsVisible alone shows and hides them.
 */
const CallOptions = observer(({ screen, navigation }: PartProps & ScreenProps) =>
  useLaterFrame() ? (
    <ConversationCallDialogs
      conversation={screen.conversation}
      navigate={navigation.navigate}
      visible={screen.callOptionsVisible}
      onClose={screen.onCallOptionsClose}
    />
  ) : null,
);

const Composer = observer(({ screen }: PartProps) => {
  const { formatMessage } = useIntl();
  const { composer, conversation, view } = screen;
  const { userIsGuest, jid } = StoreAwareModel.stores.userStore;
  const { senderNumbers, recipientNumbers } = composer.smsSettings;
  // The composer stays once it is shown: the user may be writing while the messages are reloaded.
  const [isReady, setIsReady] = useState(view !== 'loading');
  // Setting state during rendering makes React render again at once, before the children are
  // drawn. The check of isReady keeps this from looping. If view goes from 'loading' to 'messages'
  // and back to 'loading', isReady goes from false to true and stays true, while the typing
  // indicator disappears again.
  if (!isReady && view !== 'loading') {
    setIsReady(true);
  }
  // Guests and groups get no SMS whatever numbers there are. Otherwise one recipient number is
  // enough to offer SMS, and the settings appear only when there is a choice: with one sender and
  // one recipient number they are hidden, with a second recipient number they are shown.
  const takesSms = !userIsGuest && !conversation.isGroup;
  const { messagePlaceholderText, smsPlaceholderText, sendMessageButtonText } = conversationScreenMessages;
  return (
    <>
      {view !== 'loading' && <TypingIndicator conversation={conversation} userJid={jid} />}
      <MessageInput
        input={composer.messageInput}
        conversationJid={conversation.jid?.bare ?? ''}
        onSendClick={composer.messageSend}
        onChange={composer.messageTextChange}
        onFileSelected={composer.onFileSelected}
        onSettingsClick={screen.onSettingsClick}
        placeholderText={formatMessage(messagePlaceholderText)}
        placeholderSmsText={formatMessage(smsPlaceholderText)}
        buttonText={formatMessage(sendMessageButtonText)}
        cancelRecordingText={formatMessage(commonMessages.cancel)}
        autoFocus={view === 'empty'}
        mentioner={conversation.isGroup}
        smsSupport={takesSms && recipientNumbers.length > 0}
        smsSettingsSupport={takesSms && (senderNumbers.length > 1 || recipientNumbers.length > 1)}
        smsOnly={conversation.isSmsOnly}
        textOnly={view !== 'messages'}
        visible={isReady}
      />
    </>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.White },
  groupName: { height: 48, borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  firstTime: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center', paddingHorizontal: 24 },
});
