/*
 * Draws the top bar of a customer conversation in one of two forms, chosen by the conversation's
 * preview mode. An offered conversation gets decline and accept buttons; any other gets the way
 * back, the name, and buttons for calling, details and settings. The bar keeps no state: it reads
 * the conversation through the screen model and sends every press back there. As its parts are
 * observers, accepting an offer swaps the form while the screen stays open.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, Text, View } from 'react-native';
import { conversationScreenMessages } from '../../conversations/conversation/texts';
import { unreadDotStyles } from '../../conversations/conversation/unreadDotStyles';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { HeaderTitle } from '../../ui/headers/HeaderTitle';
import { icon_caret_down, icon_elipses, icon_info, icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Appearing } from '../../ui/taps/Appearing';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import type { CsgConversationScreenModel } from './CsgConversationScreenModel';
import { csgConversationMessages } from './texts';

/**
 * Room reckoned for each button on the right. The title needs the total, as it is told the width
 * of its neighbours instead of measuring them.
 */
const BUTTON_WIDTH = 44;

/**
 * The parts get the whole model, not single values, so that each observer follows only the
 * properties it reads.
 */
interface HeaderProps {
  screen: CsgConversationScreenModel;
}

/**
 * The customer, and the buttons for the conversation. A suggested one is accepted or declined here, also when it was
 * open before.
 */
export const CsgConversationHeader = observer(({ screen }: HeaderProps) => {
  // Appearing is given 'true' or 'false' as a string, so its value changes at the moment the two
  // headers change places.
  const { isPreviewMode } = screen.conversation;
  return (
    <Appearing shows={String(isPreviewMode)} style={styles.header}>
      {isPreviewMode ? <OfferHeader screen={screen} /> : <WorkHeader screen={screen} />}
    </Appearing>
  );
});

/**
 * The decline button takes the left slot, where WorkHeader has its back button. The assign call is
 * wrapped in a function so that nothing the button passes to onPress reaches the model as an
 * argument.
 */
const OfferHeader = observer(({ screen }: HeaderProps) => {
  const { formatMessage } = useIntl();
  const { buttonAssignConversation, buttonDeclineSettingsConversation } = csgConversationMessages;
  return (
    <ScreenHeader
      isTitleCentred
      title={screen.conversation.name}
      left={
        <PlatformTouchable onPress={screen.onConversationDeclineSettings}>
          <View style={styles.decline}>
            <Text style={styles.declineText}>{formatMessage(buttonDeclineSettingsConversation)}</Text>
            <PictureView src={icon_caret_down} style={styles.caret} />
          </View>
        </PlatformTouchable>
      }
      right={
        <HeaderTextButton
          title={formatMessage(buttonAssignConversation)}
          onPress={() => screen.onConversationAssignToMe()}
        />
      }
    />
  );
});

/**
 * The participant's details open from the title on iOS and from a separate info button elsewhere.
 * Both ways call the same method, so a platform must have one of them.
 */
const WorkHeader = observer(({ screen }: HeaderProps) => {
  const { formatMessage } = useIntl();
  const { name, unreadSubConversationMessagesCount } = screen.conversation;
  const isIOS = Platform.OS === 'ios';
  // Counts unread messages in sub-conversations only, such as answers to internal notes. Unread
  // messages from the customer don't bring up the dot.
  const hasUnreadDot = unreadSubConversationMessagesCount > 0;
  // Must agree with the buttons rendered on the right. Settings is always there and counts 1; on
  // Android with a call button the sum is 1 + 1 + 1 = 3, so 132 is kept free, and on iOS without
  // one it is 1, so 44. A button added below without being counted here would make the title
  // reckon with too little room.
  const buttons = 1 + Number(screen.isCallButtonVisible) + Number(!isIOS);
  return (
    <ScreenHeader
      left={<HeaderButton onPress={screen.goBack} />}
      title={
        <HeaderTitle
          text={name}
          hasHeaderLeft
          hasUnreadDot={hasUnreadDot}
          onPress={isIOS ? screen.onParticipantInfo : undefined}
          headerRightWidth={BUTTON_WIDTH * buttons}
        />
      }
      right={
        <>
          {screen.isCallButtonVisible && (
            <IconButton
              src={icon_phone}
              onPress={screen.onCallButtonPress}
              disabled={!screen.isCallButtonEnabled}
              accessibilityLabel={formatMessage(conversationScreenMessages.call)}
              imageStyle={styles.icon}
            />
          )}
          {!isIOS && (
            <IconButton
              src={icon_info}
              onPress={screen.onParticipantInfo}
              hasUnreadDot={hasUnreadDot}
              unreadDotContainerStyle={unreadDotStyles.infoIconUnreadDot}
              accessibilityLabel={formatMessage(conversationScreenMessages.details)}
              imageStyle={styles.icon}
            />
          )}
          <IconButton
            src={icon_elipses}
            onPress={screen.onConversationSettings}
            accessibilityLabel={formatMessage(csgConversationMessages.settings)}
            imageStyle={styles.icon}
          />
        </>
      }
    />
  );
});

/**
 * minHeight keeps the decline button as high as a touch target even when its text and caret need
 * less.
 */
const styles = StyleSheet.create({
  /** Its shadow falls on the messages. */
  header: { zIndex: 1 },
  icon: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  decline: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: TOUCH_SIZE,
    paddingHorizontal: 16,
    gap: 4,
  },
  declineText: { ...Typography.Regular1, color: Palette.DarkGrey },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
});
