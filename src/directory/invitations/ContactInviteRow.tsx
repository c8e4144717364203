/*
 * Shows one contact's avatar and name beside a button that sends the invitation. The button's text
 * and look are derived from the contact on each render: whether it is a user already, whether
 * there is data to invite it with, and the state of its invitation. The row keeps no state of its
 * own, so a change in the observed contact is all it takes to move it on.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import type { Contact } from '../../people/contacts/Contact';
import { INVITE_STATES } from '../../people/contacts/contactConstants';
import { Avatar } from '../../ui/avatars/Avatar';
import { Button } from '../../ui/buttons/Button';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { inviteContactsMessages } from './texts';

/** A contact with a button that invites them to the team and shows its progress. */
export const ContactInviteRow = observer(({ contact }: { contact: Contact }) => {
  const person = contact.conversationPerson ?? contact;
  // An empty name also gives way to the listed one, which ?? wouldn't do.
  const name = contact.conversationPerson?.name || contact.listedName;
  return (
    <View style={styles.row}>
      <Avatar
        size="small"
        src={person.avatar}
        status={person.presenceStatus}
        text={name}
        uniqueValue={contact.key}
      />
      <Text style={styles.name} numberOfLines={1}>
        {name}
      </Text>
      <InviteButton contact={contact} />
    </View>
  );
});

const texts = {
  [INVITE_STATES.NOT_INVITED]: inviteContactsMessages.inviteButtonText,
  [INVITE_STATES.INVITING]: inviteContactsMessages.invitingButtonText,
  [INVITE_STATES.INVITED]: inviteContactsMessages.invitedButtonText,
};

const InviteButton = observer(({ contact }: { contact: Contact }) => {
  const { formatMessage } = useIntl();
  const isUser = !!contact.userId;
  const canBeInvited = !!contact.dataToInvite.data;
  const text = isUser ? inviteContactsMessages.inviteUserButtonText : texts[contact.inviteStatus];
  const isDim = isUser || !canBeInvited;
  // Only a contact that can't be invited and is still marked as not invited gets no button. One
  // that is marked as invited but has no data still shows its state, dimmed and without the pill.
  if (!isUser && !canBeInvited && contact.inviteStatus === INVITE_STATES.NOT_INVITED) {
    return null;
  }
  // Nothing awaits the promise of invite(), so a rejection has to be caught in the press handler
  // itself.
  return (
    <Button
      title={formatMessage(text)}
      disabled={isUser}
      handledDisabledStyle
      onPress={() => void contact.invite().catch((error) => handleApiError({ error }))}
      truncateText
      style={[styles.button, !isDim && styles.pill]}
      textStyle={[styles.text, isDim && styles.dimText]}
    />
  );
});

/**
 * The button's radius of 16 is half its height of 32, which rounds its ends fully.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 16, paddingHorizontal: 16, minHeight: 64 },
  name: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  button: { height: 32, borderRadius: 16, paddingHorizontal: 8 },
  pill: { backgroundColor: Palette.LightGrey },
  text: { ...Typography.Small3, color: Palette.Accent, paddingVertical: 0 },
  dimText: { color: Palette.DarkGrey },
});
