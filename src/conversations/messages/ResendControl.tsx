import { useIntl } from 'react-intl';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { handleApiError, isRefusal } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Message } from '../../messaging/messages/Message';
import type { DialogButton } from '../../platform/dialogs/dialogs';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { messageBoxMessages } from './texts';

interface ResendControlProps {
  message: Message;
  /** The conversation that holds the message. */
  conversation: AnyConversation;
  textAlign: TextStyle['textAlign'];
}

/** Shows that a message was not sent. A tap retries it, or tells why that is impossible. */
export function ResendControl({ message, conversation, textAlign }: ResendControlProps) {
  const { formatMessage } = useIntl();
  const buttons: DialogButton[] = [
    { text: formatMessage(commonMessages.cancel), style: 'cancel' },
    {
      text: formatMessage(commonMessages.delete),
      style: 'destructive',
      onPress: () => conversation.removeMessage(message),
    },
  ];
  // After a timeout this is shown again. A message that the service refuses can only be deleted.
  const resend = () =>
    conversation
      .resendMessage(message.messageId!)
      .catch((error) => handleApiError({ error, errorHandled: !isRefusal(error), buttons }));
  return (
    <PlatformTouchable onPress={() => void resend()}>
      <View style={styles.box}>
        <Text style={[styles.alert, { textAlign }]}>{formatMessage(messageBoxMessages.ackFailTop)}</Text>
        <Text style={[styles.alert, { textAlign }]}>{formatMessage(messageBoxMessages.ackFailBottom)}</Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  box: { paddingVertical: 4 },
  alert: { ...Typography.ExtraSmall1, color: Palette.AlertRed },
});
