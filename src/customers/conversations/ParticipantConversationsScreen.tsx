/*
 * Lists a customer's conversations, with an entry below them that leads to the merged view.
 * ListScreen does the layout, while the model supplies the rows, loads further pages when the end
 * is reached and handles the way back. Rows are undefined while loading and an empty array if
 * there are none, and this difference has to survive on the way to ListScreen.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { ListScreen } from '../ListScreen';
import { ParticipantConversationListItem } from './ParticipantConversationListItem';
import { ParticipantConversationsScreenModel } from './ParticipantConversationsScreenModel';
import { participantConversationsMessages as messages } from './texts';

export const ParticipantConversationsScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  const screen = useScreenModel(() => new ParticipantConversationsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Rows are keyed by the bare JID, and by the id only if a conversation has no JID. The key has
  // to stay the same for a conversation while pages are added, or its row would be mounted anew.
  return (
    <ListScreen
      title={formatMessage(messages.title)}
      subtitle={screen.customer.name}
      rows={screen.conversations}
      keyOf={({ id, jid }) => jid?.bare ?? id}
      renderRow={(conversation) => (
        <ParticipantConversationListItem conversation={conversation} navigate={navigation.navigate} />
      )}
      emptyText={formatMessage(messages.emptyPastConversations)}
      footer={<ViewAll onPress={screen.onViewAllClick} />}
      onEndReached={screen.onEndReached}
      onBack={screen.goBack}
    />
  );
});

/**
 * Declared outside the screen so that it stays the same component between renders; defined inside,
 * it would be remounted each time. It needs no observer, since it reads nothing but its props and
 * the texts.
 */
function ViewAll({ onPress }: { onPress: () => void }) {
  const { formatMessage } = useIntl();
  return (
    <PlatformTouchable onPress={onPress}>
      <View style={styles.viewAll}>
        <View style={styles.line}>
          <Text style={styles.title} numberOfLines={1}>
            {formatMessage(messages.viewAllTitle)}
          </Text>
          <PictureView src={icon_caret} style={styles.caret} />
        </View>
        <Text style={styles.body} numberOfLines={1}>
          {formatMessage(messages.viewAllBody)}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

/**
 * The top border sets the footer apart from the conversations above it.
 */
const styles = StyleSheet.create({
  viewAll: { gap: 4, padding: 16, borderTopWidth: 1, borderTopColor: Palette.MidGrey },
  line: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  title: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
  body: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
});
