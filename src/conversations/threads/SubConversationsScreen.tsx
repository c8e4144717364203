/*
 * Lists the subtopics of a group or the internal notes of a customer, depending on what the
 * route's parameters hold. The model decides which conversations belong in the list and whether
 * some are still unknown; this component observes both and picks the matching texts. Rows are
 * wrapped so that they can move when the list changes.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { FlatList, StyleSheet, Text } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ProgressView } from '../../ui/images/ProgressView';
import { MovingRow, MovingRows } from '../../ui/taps/MovingRows';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { SubConversationListItem } from './SubConversationListItem';
import { SubConversationsModel } from './SubConversationsModel';
import { subConversationListMessages } from './texts';

export const SubConversationsScreen = observer(({ navigation }: ScreenProps) => {
  const threads = useScreenModel(() => new SubConversationsModel(navigation));
  const { subConversations } = threads;
  const { formatMessage } = useIntl();
  const { emptyInternalNotes, emptySubtopics, internalNotesTitle, subtopicsTitle } =
    subConversationListMessages;

  // The empty component shows only when there are no rows: a spinner while follow settings are
  // still unknown, otherwise a text. Internal notes never count as loading, so without notes their
  // text appears at once. Subtopics already known to be followed are listed even while others are
  // still being loaded.
  return (
    <>
      <ScreenHeader left={<HeaderButton onPress={() => navigation.goBack()} />} />
      <MovingRows ids={subConversations.map(keyOf)} style={styles.list}>
        <FlatList
          data={subConversations}
          renderItem={({ item }) => (
            <MovingRow id={keyOf(item)}>
              <SubConversationListItem conversation={item} navigate={navigation.navigate} />
            </MovingRow>
          )}
          keyExtractor={keyOf}
          initialNumToRender={10}
          ListHeaderComponent={
            <ScreenTitle title={formatMessage(threads.isOfCustomer ? internalNotesTitle : subtopicsTitle)} />
          }
          ListEmptyComponent={
            threads.isLoading ? (
              <ProgressView style={styles.progress} />
            ) : (
              <Text style={styles.empty}>
                {formatMessage(threads.isOfCustomer ? emptyInternalNotes : emptySubtopics)}
              </Text>
            )
          }
          contentContainerStyle={styles.content}
        />
      </MovingRows>
    </>
  );
});

/**
 * Identifies a conversation by its bare jid, or by its id when it has no jid. MovingRows,
 * MovingRow and the FlatList must all get the same key for a row, so change it here and not in one
 * of them.
 */
const keyOf = ({ jid, id }: Conversation) => jid?.bare ?? id;

/**
 * The content grows to at least the height of the list, which gives the automatic margins room to
 * centre the spinner or the empty text vertically.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { flexGrow: 1 },
  progress: { marginVertical: 'auto' },
  empty: {
    ...Typography.Regular2,
    color: Palette.VeryLightGrey,
    textAlign: 'center',
    paddingHorizontal: 16,
    marginVertical: 'auto',
  },
});
