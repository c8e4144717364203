/*
 * Draws a screen that invites the user to tell friends, with one button that opens an action
 * sheet. The sheet leads either to the invitation screen set up for email or to the flow that
 * starts from the contacts. Both get there through the navigation object passed to the screen.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../app/language/commonMessages';
import { inviteFromContacts } from '../directory/invitations/inviteFromContacts';
import type { ScreenProps } from '../shell/navigation/ScreenNavigation';
import { Button } from '../ui/buttons/Button';
import { showActionSheet } from '../ui/dialogs/showActionSheet';
import { useScreenTitle } from '../ui/focus/useScreenTitle';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { FormScrollContainer } from '../ui/screens/FormScrollContainer';
import { Palette } from '../ui/tokens/Palette';
import { PAGE_MARGIN } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';
import { notificationDetailsMessages as messages } from './texts';

/** Says what the user and the user's friends gain, and leads to the ways of inviting them. */
export function TellFriendScreen({ navigation }: ScreenProps) {
  const { formatMessage } = useIntl();

  // Builds the sheet on each press, so its labels come from the formatMessage of the latest
  // render.
  const onTellFriendsNotificationClick = () =>
    showActionSheet([
      {
        text: formatMessage(messages.tellFriendOptionsEmail),
        // The parameters preselect email and the refer mode, and the screen opens with the modal
        // transition.
        callback: () =>
          navigation.navigate('InvitePeople', {
            transition: 'modal',
            inviteBy: 'email',
            inviteMode: 'refer',
          }),
      },
      {
        text: formatMessage(messages.tellFriendOptionsContacts),
        // Hands over navigation because the contacts flow runs outside this component and has no
        // access to its props.
        callback: () => inviteFromContacts(navigation),
      },
      { text: formatMessage(commonMessages.cancel), cancel: true },
    ]);

  // The result is the ref of the heading below, so it must stay attached to that Text. Both use
  // the same message, which keeps the title given to the hook equal to the visible one.
  const title = useScreenTitle(formatMessage(messages.tellFriendTitle));
  return (
    <FormScrollContainer header={<HeaderButton onPress={() => navigation.goBack()} />}>
      <View style={styles.content}>
        <Text ref={title} accessibilityRole="header" style={styles.title}>
          {formatMessage(messages.tellFriendTitle)}
        </Text>
        <Text style={styles.subtitle}>{formatMessage(messages.tellFriendSubtitle)}</Text>
        <Button
          componentStyle="success"
          title={formatMessage(messages.tellFriendButton)}
          onPress={onTellFriendsNotificationClick}
        />
      </View>
    </FormScrollContainer>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1, padding: PAGE_MARGIN },
  title: { ...Typography.Heading0, textAlign: 'center' },
  subtitle: {
    ...Typography.Regular1,
    color: Palette.DarkGrey,
    textAlign: 'center',
    marginTop: 8,
    marginBottom: 48,
  },
});
