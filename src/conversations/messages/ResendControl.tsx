import { useIntl } from 'react-intl';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import { handleApiError, isRefusal } from '../../app/errors/apiErrors';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Message } from '../../messaging/messages/Message';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { messageBoxMessages } from './texts';

interface ResendControlProps {
  message: Message;
  /** Which holds the message. */
  conversation: AnyConversation;
  textAlign: TextStyle['textAlign'];
}

/** Says that a message was not sent; a tap sends it again. */
export function ResendControl({ message, conversation, textAlign }: ResendControlProps) {
  const { formatMessage } = useIntl();
  // It shows again when there is still no answer, and says why when there will never be one.
  const resend = () =>
    conversation
      .resendMessage(message.messageId!)
      .catch((error) => handleApiError({ error, errorHandled: !isRefusal(error) }));
  return (
    <PlatformTouchable onPress={resend}>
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
