/*
 * Provides the texts and the buttons of a banner that offers a conversation, and the same offer as
 * one sentence for screen readers. The channel decides throughout: a call and a chat differ in
 * wording and in what the upper button does. The buttons get their effects on the banner from
 * outside, as `onPreview` and `onHide`, while declining goes to the conversations store directly.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { notificationsMessages as messages } from '../texts';

interface SuggestedConversationProps {
  conversation: CsgConversation;
}

/**
 * Whatever isn't a call is worded and handled as a chat, so a new channel falls under chat without
 * a change here.
 */
const isCall = ({ channel }: CsgConversation) => channel === ConversationChannel.CALL;

/**
 * `csg` can be missing, and then the third line is left out.
 */
const Texts = observer(({ conversation }: SuggestedConversationProps) => {
  const { formatMessage } = useIntl();
  const { csg, name } = conversation;
  return (
    <View style={styles.texts}>
      <Text style={styles.name} numberOfLines={1}>
        {name}
      </Text>
      <Text style={styles.channel} numberOfLines={1}>
        {formatMessage(isCall(conversation) ? messages.callChannel : messages.chatChannel)}
      </Text>
      {csg && (
        <Text style={styles.group} numberOfLines={1}>
          {csg.name.toUpperCase()}
        </Text>
      )}
    </View>
  );
});

/** The offer in one text, for screen readers. */
export function describeOffer(conversation: CsgConversation): string {
  // A plain function can't use the `useIntl` hook, hence the shared `intl`. The group keeps its
  // own spelling here, whereas the banner draws it in capitals: "Orders" is read out, "ORDERS" is
  // shown. A missing name or group leaves no empty place between the commas.
  const { csg, name } = conversation;
  const channel = intl.formatMessage(isCall(conversation) ? messages.callChannel : messages.chatChannel);
  return [intl.formatMessage(messages.suggestedToYou), name, channel, csg?.name].filter(Boolean).join(', ');
}

/**
 * `onPreview` is the same action as a tap on the banner, and serves chats; the button for calls
 * doesn't use it.
 */
interface ButtonsProps extends SuggestedConversationProps {
  onPreview: () => void;
  onHide: () => void;
}

const Buttons = observer(({ conversation, onPreview, onHide }: ButtonsProps) => {
  const { formatMessage } = useIntl();
  const { optionCallAnswer, optionCallDecline, optionChatDecline, optionChatPreview } = messages;

  const acceptSuggestedCall = () => {
    deferredAlert('Not supported right now');
    onHide();
  };
  const declineSuggestedConversation = () => {
    // The request isn't awaited: the banner goes at once, and a failure is handed to
    // `handleApiError` without bringing it back.
    StoreAwareModel.stores.csgConversationsStore
      .unsuggestConversation(conversation)
      .catch((error) => handleApiError({ error }));
    onHide();
  };

  return (
    <View style={styles.buttons}>
      <PlatformTouchable onPress={isCall(conversation) ? acceptSuggestedCall : onPreview}>
        <View style={styles.button}>
          <Text style={styles.accept} numberOfLines={1}>
            {formatMessage(isCall(conversation) ? optionCallAnswer : optionChatPreview)}
          </Text>
        </View>
      </PlatformTouchable>
      <View style={styles.line} />
      <PlatformTouchable onPress={declineSuggestedConversation}>
        <View style={styles.button}>
          <Text style={styles.decline} numberOfLines={1}>
            {formatMessage(isCall(conversation) ? optionCallDecline : optionChatDecline)}
          </Text>
        </View>
      </PlatformTouchable>
    </View>
  );
});

/** The two parts of the banner that offers a customer's conversation. */
export const SuggestedConversation = { Texts, Buttons };

/**
 * The column of buttons is 87 high: twice 43, and 1 for the line between them. That is more than
 * the banner's `minHeight` of 64, so an offer makes its banner taller.
 */
const styles = StyleSheet.create({
  texts: { flex: 1 },
  name: { ...Typography.Small1, textAlign: 'left' },
  channel: { ...Typography.Small2, color: Palette.DarkGrey },
  group: { ...Typography.UPPERCASE, color: Palette.DarkGrey, marginTop: 2, textAlign: 'left' },
  buttons: { minWidth: 88, borderLeftWidth: 1, borderLeftColor: Palette.MidGrey },
  button: { height: 43, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 8 },
  accept: { ...Typography.Small1, color: Palette.Accent },
  decline: { ...Typography.Small1, color: Palette.AlertRed },
  line: { height: 1, backgroundColor: Palette.MidGrey },
});
