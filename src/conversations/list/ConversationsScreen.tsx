/*
 * Draws the conversations tab in one of two forms. A guest gets a single list with a floating
 * button for signing in, others get a header with search and an add button above two tabs, for all
 * conversations and for groups. Presses go to `ConversationsScreenModel`, which also decides the
 * form: its `isGuest` is fixed when the model is created, so a sign-out doesn't swap the form
 * while the screen closes.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { IconButton } from '../../ui/buttons/IconButton';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { HeaderSearchButton } from '../../ui/headers/HeaderSearchButton';
import { icon_add } from '../../ui/images/icons';
import { useLoadedAhead } from '../../ui/screens/useLoadedAhead';
import { TabbedView } from '../../ui/tabs/TabbedView';
import { Palette } from '../../ui/tokens/Palette';
import { conversationCode } from '../conversation/conversationCode';
import { createConversationMessages } from '../create/texts';
import { ConversationList } from './ConversationList';
import { ConversationsScreenModel } from './ConversationsScreenModel';
import { conversationsMessages } from './texts';

/** The margin, and the button for a new conversation. */
const ROOM_BESIDE_SEARCH = 76;

export function ConversationsScreen({ navigation }: ScreenProps) {
  const conversations = useScreenModel(() => new ConversationsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Gives the search button its width: a frame of 390 leaves 314 for it. The hook draws the screen
  // again when the frame changes, for example on rotation.
  const { width } = useSafeAreaFrame();
  // Guests see it in the header.
  useScreenTitle(conversations.isGuest ? '' : formatMessage(conversationsMessages.headerText));
  useLoadedAhead(conversationCode);

  // The hooks stand above this branch because React needs the same hooks in the same order at each
  // drawing.
  if (conversations.isGuest) {
    return (
      <>
        <ScreenHeader title={formatMessage(conversationsMessages.headerText)} />
        <ConversationList navigation={navigation} bottomSpace={96} />
        <View style={styles.signButtonPlace} pointerEvents="box-none">
          <Button
            floating
            componentStyle="success"
            title={formatMessage(conversationsMessages.guestSignButton)}
            onPress={conversations.onSignButtonPress}
            style={styles.signButton}
          />
        </View>
      </>
    );
  }
  // Titles and views belong together by their position, so a further tab needs an entry at the
  // same place in both arrays.
  return (
    <>
      <ScreenHeader
        left={
          <HeaderSearchButton
            text={formatMessage(commonMessages.commonSearch)}
            onPress={conversations.onSearchPress}
            containerStyle={[styles.search, { width: width - ROOM_BESIDE_SEARCH }]}
          />
        }
        right={
          <IconButton
            src={icon_add}
            imageStyle={styles.add}
            onPress={conversations.showOptions}
            accessibilityLabel={formatMessage(createConversationMessages.headerNewChatTitleText)}
          />
        }
      />
      <TabbedView
        titles={[
          formatMessage(conversationsMessages.tabNameAll),
          formatMessage(conversationsMessages.tabNameGroup),
        ]}
        views={[
          <ConversationList key="all" navigation={navigation} />,
          <ConversationList key="group" navigation={navigation} isGroup />,
        ]}
        navigation={navigation}
      />
    </>
  );
}

/**
 * The sign button takes up the lowest 80 points, 32 below it and 48 of its own height. The guest's
 * list therefore gets a `bottomSpace` of 96, which leaves 16 between its last row and the button.
 * The button's place spans the full width, and `box-none` lets touches beside the button through
 * to the rows.
 */
const styles = StyleSheet.create({
  search: { height: 45, marginLeft: 16, borderRadius: 6, backgroundColor: Palette.LightGrey },
  add: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  signButtonPlace: { position: 'absolute', left: 0, right: 0, bottom: 32, alignItems: 'center' },
  signButton: { height: 48, paddingHorizontal: 16 },
});
