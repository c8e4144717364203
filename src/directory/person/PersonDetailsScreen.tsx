/*
 * Draws the details of one person with the buttons to write, call, edit, verify a number or leave
 * a group. A `PersonDetailsScreenModel` is made for the screen and handed to the parts below,
 * which read their values from it and pass presses back to its handlers. Being observers, the
 * parts redraw on their own when something they read changes. The two dialogs stay in the tree,
 * and flags in the model open and close them.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { CallOptionsDialog } from '../../calls/options/CallOptionsDialog';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Avatar } from '../../ui/avatars/Avatar';
import { Button } from '../../ui/buttons/Button';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_conversation, icon_edit, icon_phone } from '../../ui/images/icons';
import { DetailRow } from '../../ui/rows/DetailRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { ConfirmLeaveGroupDialog } from '../groups/ConfirmLeaveGroupDialog';
import { PersonDetailsScreenModel } from './PersonDetailsScreenModel';
import { personDetailsMessages } from './texts';

export const PersonDetailsScreen = observer(({ navigation }: ScreenProps) => {
  const details = useScreenModel(() => new PersonDetailsScreenModel(navigation));
  // Undefined when the route names nobody; the avatar then gets no picture or status, and `name`
  // is ''.
  const { userToRender } = details;

  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton onPress={() => navigation.goBack()} />
          <HeaderActions details={details} />
        </>
      }
    >
      <View style={styles.content}>
        <Avatar
          size="medium"
          src={userToRender?.avatar}
          text={details.name}
          status={userToRender?.presenceStatus}
          aria-hidden={false}
          uniqueValue={details.contact?.key ?? userToRender?.jid}
        />
        <ScreenTitle title={details.name} style={styles.title} />
        <DetailRows details={details} />
      </View>
      <GroupAction details={details} />
      <CallOptions details={details} />
    </FormScrollContainer>
  );
});

/**
 * The parts take the whole model instead of single values, so that a value is read, and its
 * changes are tracked, inside the part that needs it.
 */
interface PartProps {
  details: PersonDetailsScreenModel;
}

const HeaderActions = observer(({ details }: PartProps) => {
  const { formatMessage } = useIntl();
  // The same pen serves two targets, so the handler is passed in.
  const edit = (onPress: () => void) => (
    <IconButton
      src={icon_edit}
      onPress={onPress}
      accessibilityLabel={formatMessage(personDetailsMessages.edit)}
    />
  );
  // Comes first because the user may also have been opened as a contact with a `mobileId`; the pen
  // must then lead to their own form. Writing and calling are ruled out for the user by the model
  // anyway.
  if (details.isUserItself) {
    return edit(details.onEditMyselfClick);
  }
  // `canBeCalled` decides whether the phone icon exists, `isCallButtonEnabled` whether it can be
  // pressed: during a call with this person it stays in place, disabled.
  return (
    <View style={styles.actions}>
      {details.canBeChatted && (
        <IconButton
          src={icon_conversation}
          onPress={details.onChatClick}
          loading={details.creatingConvInProgress}
          loadingInColor
          accessibilityLabel={formatMessage(personDetailsMessages.write)}
        />
      )}
      {details.canBeCalled && (
        <IconButton
          src={icon_phone}
          onPress={details.onCallClick}
          disabled={!details.isCallButtonEnabled}
          accessibilityLabel={formatMessage(personDetailsMessages.call)}
        />
      )}
      {details.contact?.mobileId && edit(details.onEditContactClick)}
    </View>
  );
});

/**
 * For a colleague, `person` is the `conversationPerson` and `contact` their address book entry, if
 * one was found. For somebody else opened as a contact, `person` is that contact and `contact` is
 * undefined.
 */
const CallOptions = observer(({ details }: PartProps) => (
  <CallOptionsDialog
    person={details.contact ?? details.conversationPerson}
    contact={details.relatedContact}
    navigate={details.navigation.navigate}
    visible={details.callOptionsDialogVisible}
    onClose={details.onCallOptionsDialogClose}
  />
));

/**
 * Email labels are joined from the parts that aren't empty: 'Email - Private' with the label
 * 'Private', plain 'Email' with ''. The address can serve as React key because `detailsOf` removes
 * duplicates. The verify button needs both the user's own details and a number known to be
 * unverified.
 */
const DetailRows = observer(({ details }: PartProps) => {
  const { formatMessage } = useIntl();
  const { companyName, emails, phones, position, role } = details.userDetailsToRender;
  const { buttonVerifyPhoneNumber, labelCompany, labelEmail, labelPosition, labelRole } =
    personDetailsMessages;
  return (
    <>
      <DetailRow label={formatMessage(labelRole)} value={role} />
      <DetailRow label={formatMessage(labelPosition)} value={position} />
      <DetailRow label={formatMessage(labelCompany)} value={companyName} />
      {emails.map(({ label, email }) => (
        <DetailRow
          key={email}
          label={[formatMessage(labelEmail), label].filter(Boolean).join(' - ')}
          value={email}
        />
      ))}
      {phones.map(({ id, label, number, isUnverified }) => (
        <DetailRow key={id} label={label} value={number}>
          {details.isUserItself && isUnverified && (
            <Button
              title={formatMessage(buttonVerifyPhoneNumber)}
              onPress={() => details.onVerifyPhoneNumberClick(id)}
              extendedHitSlop
              style={styles.verify}
              textStyle={styles.verifyText}
            />
          )}
        </DetailRow>
      ))}
    </>
  );
});

/**
 * 'remove' calls `onRemovePerson` directly, while 'leave' and 'close' first open the dialog, which
 * calls the same method on confirmation. Without a group action the button is left out.
 */
const GroupAction = observer(({ details }: PartProps) => {
  const { formatMessage } = useIntl();
  const { groupAction, isCloseMode } = details;
  const { buttonCloseConversation, buttonLeaveGroup, buttonRemoveFromGroup } = personDetailsMessages;
  const text = { remove: buttonRemoveFromGroup, leave: buttonLeaveGroup, close: buttonCloseConversation };
  return (
    <>
      {groupAction && (
        <PlatformTouchable
          onPress={groupAction === 'remove' ? details.onRemovePerson : details.onLeaveConversationPress}
        >
          <View style={styles.groupAction}>
            <Text style={styles.groupActionText}>{formatMessage(text[groupAction])}</Text>
          </View>
        </PlatformTouchable>
      )}
      <ConfirmLeaveGroupDialog
        visible={details.confirmLeaveConversationDialogVisible}
        isCloseMode={isCloseMode}
        onClose={details.closeConfirmLeaveConversationDialog}
        onConfirmLeaveConversation={details.onRemovePerson}
      />
    </>
  );
});

/**
 * `title` drops its horizontal padding since `content` already indents by PAGE_MARGIN.
 * `groupAction` lies outside `content`, so it brings that margin itself and its border lines
 * aren't inset.
 */
const styles = StyleSheet.create({
  actions: { flexDirection: 'row' },
  content: { paddingHorizontal: PAGE_MARGIN, paddingTop: PAGE_MARGIN, paddingBottom: 24 },
  title: { paddingHorizontal: 0, paddingBottom: 8 },
  verify: { height: 24 },
  verifyText: { ...Typography.Small3, color: Palette.Accent, paddingVertical: 0, paddingHorizontal: 0 },
  groupAction: {
    minHeight: 64,
    justifyContent: 'center',
    paddingHorizontal: PAGE_MARGIN,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: Palette.MidGrey,
  },
  groupActionText: { ...Typography.Regular1, color: Palette.AlertRed },
});
