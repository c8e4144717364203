import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useIntl } from 'react-intl';
import { FlatList, StyleSheet, Text } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { SubConversationListItem } from './SubConversationListItem';
import { subConversationListMessages } from './texts';

/** The subtopics of a group that the user follows, or the internal notes of a customer-service conversation. */
export const SubConversationsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { conversation: group, csgConversation } = navigation.params;
  const subConversations = csgConversation?.renderedSubConversations ?? group?.visibleUnmutedSubTopics;
  const { emptyInternalNotes, emptySubtopics, internalNotesTitle, subtopicsTitle } =
    subConversationListMessages;

  useEffect(() => {
    // Only those that the user follows are listed, and that is not known of all of them.
    if (group) {
      StoreAwareModel.stores.conversationsStore.initializeSubTopicsMuteSettingsForGroupConversation(group);
    }
  }, [group]);

  return (
    <>
      <ScreenHeader left={<HeaderButton onPress={() => navigation.goBack()} />} />
      <FlatList
        data={subConversations}
        renderItem={({ item }) => (
          <SubConversationListItem conversation={item} navigate={navigation.navigate} />
        )}
        keyExtractor={keyOf}
        initialNumToRender={10}
        ListHeaderComponent={
          <ScreenTitle
            title={formatMessage(csgConversation ? internalNotesTitle : subtopicsTitle)}
            style={styles.title}
          />
        }
        ListEmptyComponent={
          <Text style={styles.empty}>
            {formatMessage(csgConversation ? emptyInternalNotes : emptySubtopics)}
          </Text>
        }
        contentContainerStyle={styles.content}
      />
    </>
  );
});

const keyOf = ({ jid, id }: Conversation) => jid?.bare ?? id;

const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  title: { paddingHorizontal: 24, paddingTop: 16, paddingBottom: 24 },
  empty: {
    ...Typography.Regular2,
    color: Palette.VeryLightGrey,
    textAlign: 'center',
    paddingHorizontal: 24,
    marginVertical: 'auto',
  },
});
