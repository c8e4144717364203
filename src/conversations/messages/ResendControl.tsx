import { useIntl } from 'react-intl';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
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
  // It shows again when there is still no answer.
  const resend = () => conversation.resendMessage(message.messageId!).catch(() => {});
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
