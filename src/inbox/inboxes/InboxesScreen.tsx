/*
 * Shows the menu with the two inboxes, each a row with its count on the right. InboxesScreenModel
 * formats the counts and opens the chosen inbox. Meanwhile the screen has the code of the
 * conversation screen loaded ahead, since a conversation is what the user is heading for.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { conversationCode } from '../../conversations/conversation/conversationCode';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { useLoadedAhead } from '../../ui/screens/useLoadedAhead';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { InboxesScreenModel } from './InboxesScreenModel';
import { inboxesMessages } from './texts';

/**
 * Each entry wraps its require in a function, so the module is evaluated when that function is
 * called and not when the menu is imported. As a module constant, the array is the same one on
 * each render.
 */
const customersConversationCode = [
  ...conversationCode,
  () => require('../conversation/CsgConversationScreen'),
];

export const InboxesScreen = observer(({ navigation }: ScreenProps) => {
  const inboxes = useScreenModel(() => new InboxesScreenModel(navigation));
  useLoadedAhead(customersConversationCode);
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer>
      <ScreenTitle title={formatMessage(inboxesMessages.title)} />
      <View style={styles.content}>
        <ListRow
          text={formatMessage(inboxesMessages.optionMyInbox)}
          rightText={inboxes.myInboxNumber}
          onPress={inboxes.onUserOptionClick}
        />
        <ListRow
          text={formatMessage(inboxesMessages.optionUnassigned)}
          rightText={inboxes.unassignedNumber}
          onPress={inboxes.onUnassignedOptionClick}
        />
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({ content: { paddingLeft: PAGE_MARGIN } });
