/*
 * Shows a customer's merged messages read-only, under a title with the number of conversations.
 * The model supplies the conversation and loads older messages when the list reports its end.
 * Until the model has a conversation to show, a progress view takes the place of the messages,
 * also after a failed first request.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ConversationScrollView } from '../../conversations/conversation/ConversationScrollView';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import { MergedConversationsScreenModel } from './MergedConversationsScreenModel';
import { participantConversationsMessages } from './texts';

export const MergedConversationsScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  // The model is passed as a function because a plain "new" here would build another one on each
  // render.
  const screen = useScreenModel(() => new MergedConversationsScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { conversation, customer } = screen;
  // The number comes from the customer, not from the loaded messages, so the title does not wait
  // for them. With 4 conversations it reads "All Conversations (4)".
  const { conversationsNumber } = customer;
  return (
    <View style={styles.screen}>
      <ScreenHeader
        title={formatMessage(participantConversationsMessages.mergedTitle, { conversationsNumber })}
        left={<HeaderButton onPress={screen.goBack} />}
      />
      {conversation ? (
        <ConversationScrollView
          conversation={conversation}
          messages={conversation.messages}
          isUpToDate
          readOnly
          onEndReached={screen.onListEndReached}
          navigate={navigation.navigate}
        />
      ) : (
        <ProgressView style={styles.progress} />
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.White },
  progress: { marginVertical: 'auto' },
});
