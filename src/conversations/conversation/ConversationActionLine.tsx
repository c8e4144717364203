/*
 * Turns the conversationAction of a message into one centred, translated line. The type of the
 * action picks the text, and the people store supplies the first name for the address in it. Since
 * getText runs during the observer's render, a name that changes in the store can redraw the line.
 */
import { observer } from 'mobx-react-lite';
import { type IntlShape, useIntl } from 'react-intl';
import { StyleSheet, Text } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CONVERSATION_ACTIONS } from '../../messaging/messages/ConversationAction';
import type { Message } from '../../messaging/messages/Message';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { messageBoxMessages } from '../messages/texts';

/** An event in a customer's conversation, such as its closing, as a line among the messages. */
export const ConversationActionLine = observer(({ message }: { message: Message }) => (
  <Text style={styles.line}>{getText(message, useIntl())}</Text>
));

function getText({ conversationAction, from }: Message, { formatMessage }: IntlShape): string {
  // The caller must pass only messages that carry a conversationAction; without one this
  // destructuring throws.
  const { type, jid, body } = conversationAction!;
  const nameOf = (address: string | undefined) =>
    StoreAwareModel.stores.conversationPeopleStore.getConversationPersonByJid(address).firstName;
  switch (type) {
    case CONVERSATION_ACTIONS.CONVERSATION_ASSIGN:
      // An empty first name falls back to the bare address, which is why || is used and not ??.
      return formatMessage(messageBoxMessages.actionAssigned, { name: nameOf(jid) || jid! });
    case CONVERSATION_ACTIONS.CONVERSATION_SUGGEST:
      return formatMessage(messageBoxMessages.actionSuggested, { name: nameOf(jid) || jid! });
    case CONVERSATION_ACTIONS.CONVERSATION_CLOSE:
      // A closing names the sender of the message, whereas assigning and suggesting name the
      // person in the action's jid.
      return formatMessage(messageBoxMessages.actionClosed, { name: nameOf(from) || from! });
    case CONVERSATION_ACTIONS.CONVERSATION_PARTICIPANT_INFO:
      if (body?.content === 'email') {
        return formatMessage(messageBoxMessages.actionVisitorLeftEmail);
      }
      return body?.content === 'sms' ? formatMessage(messageBoxMessages.actionVisitorLeftPhone) : '';
    default:
      // An unknown type yields an empty line and no error.
      return '';
  }
}

const styles = StyleSheet.create({
  line: { ...Typography.ExtraSmall1, color: Palette.DarkGrey, textAlign: 'center', paddingVertical: 4 },
});
