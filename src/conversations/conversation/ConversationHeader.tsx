/*
 * Builds the header from the conversation in the screen model and from whether the user is a
 * guest. The way to the details depends on the platform: the title on iOS, an info button
 * elsewhere, and neither for a guest. Being an observer, it follows the name, the unread count and
 * the state of the call button.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTitle } from '../../ui/headers/HeaderTitle';
import { icon_info, icon_phone } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import type { ConversationScreenModel } from './ConversationScreenModel';
import { conversationScreenMessages } from './texts';
import { unreadDotStyles } from './unreadDotStyles';

/**
 * The room reserved per button on the right, which the title needs to know. On Android a chat with
 * a recipient has two buttons, 48 * 2 = 96; on iOS only the call button remains, 48; a guest in a
 * group has none, 0.
 */
const BUTTON_WIDTH = 48;

/** The conversation's name and the buttons for calls and details. On the iPhone the title leads to the details. */
export const ConversationHeader = observer(({ screen }: { screen: ConversationScreenModel }) => {
  const { formatMessage } = useIntl();
  // Without a recipient there is nobody to call, so the call button is left out and not just
  // disabled.
  const { isNew, name, recipient, unreadUnmutedSubConversationMessagesCount } = screen.conversation;
  const { userIsGuest } = StoreAwareModel.stores.userStore;
  const isIOS = Platform.OS === 'ios';
  const hasInfoButton = !isIOS && !userIsGuest;
  // Counts the messages in subconversations that are not muted. The title gets the dot on each
  // platform, the info button too where it exists.
  const hasUnreadDot = unreadUnmutedSubConversationMessagesCount > 0;

  return (
    <ScreenHeader
      left={
        <HeaderButton
          text={isNew ? formatMessage(conversationScreenMessages.cancelHeaderButtonText) : ''}
          onPress={screen.goBack}
        />
      }
      title={
        <HeaderTitle
          text={name}
          hasHeaderLeft
          hasUnreadDot={hasUnreadDot}
          onPress={isIOS && !userIsGuest ? screen.onConversationDetailsPress : undefined}
          headerRightWidth={BUTTON_WIDTH * (Number(!!recipient) + Number(hasInfoButton))}
        />
      }
      right={
        <>
          {recipient && (
            <IconButton
              src={icon_phone}
              onPress={screen.onCallButtonPress}
              disabled={!screen.isCallButtonEnabled}
              accessibilityLabel={formatMessage(conversationScreenMessages.call)}
              imageStyle={styles.icon}
            />
          )}
          {hasInfoButton && (
            <IconButton
              src={icon_info}
              onPress={screen.onConversationDetailsPress}
              hasUnreadDot={hasUnreadDot}
              unreadDotContainerStyle={unreadDotStyles.infoIconUnreadDot}
              accessibilityLabel={formatMessage(conversationScreenMessages.details)}
              style={styles.info}
              imageStyle={styles.icon}
            />
          )}
        </>
      }
    />
  );
});

const styles = StyleSheet.create({
  icon: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  info: { marginLeft: 4 },
});
