import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ConversationCallDialogs } from '../../calls/options/ConversationCallDialogs';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_graph, icon_progress_color } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ConversationErrorView } from '../../ui/screens/ConversationErrorView';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MessageInput } from '../composer/MessageInput';
import { ConversationHeader } from './ConversationHeader';
import { ConversationScreenModel } from './ConversationScreenModel';
import { ConversationScrollView } from './ConversationScrollView';
import { GroupNameInput } from './GroupNameInput';
import { TypingIndicator } from './TypingIndicator';
import { conversationScreenMessages } from './texts';

export const ConversationScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new ConversationScreenModel(navigation));
  const { view } = screen;
  return (
    <View style={styles.screen}>
      <ConversationHeader screen={screen} />
      {view !== 'loading' && <GroupName screen={screen} />}
      <View style={styles.content}>
        {view === 'loading' && <PictureView src={icon_progress_color} style={styles.progress} />}
        {view === 'empty' && <FirstTimeText screen={screen} />}
        {view === 'error' && <ConversationErrorView onButtonPress={screen.goBack} />}
        {view === 'messages' && <Messages screen={screen} navigation={navigation} />}
        {(view === 'error' || view === 'messages') && <TimelineButton screen={screen} />}
      </View>
      <Composer screen={screen} />
      <KeyboardSpacer />
      <CallOptions screen={screen} navigation={navigation} />
    </View>
  );
});

interface PartProps {
  screen: ConversationScreenModel;
}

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

const FirstTimeText = observer(({ screen: { conversation } }: PartProps) => {
  const { formatMessage } = useIntl();
  const { firstConversationText, firstGroupConversationText } = conversationScreenMessages;
  return (
    <Text style={styles.firstTime}>
      {conversation.isGroup
        ? formatMessage(firstGroupConversationText)
        : formatMessage(firstConversationText, { firstName: conversation.name })}
    </Text>
  );
});

const Messages = observer(({ screen, navigation }: PartProps & ScreenProps) => (
  <ConversationScrollView
    ref={screen.list}
    conversation={screen.conversation}
    messages={screen.messages}
    isUpToDate={screen.isUpToDate}
    initialArchiveId={screen.initialElementArchiveId}
    onStartReached={screen.onListStartReached}
    onEndReached={screen.onListEndReached}
    onShowCallOptions={screen.onCallButtonPress}
    navigate={navigation.navigate}
  />
));

const CallOptions = observer(({ screen, navigation }: PartProps & ScreenProps) => (
  <ConversationCallDialogs
    conversation={screen.conversation}
    navigate={navigation.navigate}
    visible={screen.callOptionsVisible}
    onClose={screen.onCallOptionsClose}
  />
));

const TimelineButton = observer(({ screen }: PartProps) => {
  const { formatMessage } = useIntl();
  return screen.dailyTimelineData.length ? (
    <IconButton
      rounded
      src={icon_graph}
      onPress={screen.onTimeLineWrapperPress}
      accessibilityLabel={formatMessage(conversationScreenMessages.timeline)}
      style={styles.timeline}
      imageStyle={styles.timelineIcon}
    />
  ) : null;
});

const Composer = observer(({ screen }: PartProps) => {
  const { formatMessage } = useIntl();
  const { composer, conversation, view } = screen;
  const { userIsGuest, jid } = StoreAwareModel.stores.userStore;
  const { senderNumbers, recipientNumbers } = composer.smsSettings;
  // Once it is there it stays: the user may be writing while messages are loaded afresh.
  const [isReady, setIsReady] = useState(view !== 'loading');
  if (!isReady && view !== 'loading') {
    setIsReady(true);
  }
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
  content: { flex: 1, justifyContent: 'center' },
  progress: { width: 26, height: 26, alignSelf: 'center' },
  firstTime: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center', paddingHorizontal: 24 },
  timeline: {
    position: 'absolute',
    top: 10,
    right: 25,
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: Palette.MidGrey,
    backgroundColor: Palette.White,
  },
  timelineIcon: { width: 18, height: 18 },
});
