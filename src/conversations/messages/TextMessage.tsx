import { memo } from 'react';
import {
  Platform,
  type StyleProp,
  StyleSheet,
  type TextProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import type { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { AckStatus } from '../../messaging/messages/ackStatus';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import { PlatformTouchable, ripples } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { LinkPreview } from './LinkPreview';
import { MeasuredTextView } from './MeasuredTextView';
import { MessageText } from './MessageText';
import { ResendingPicture } from './ResendingPicture';
import { useLinkPreviews } from './useLinkPreviews';

interface TextMessageProps {
  /** The author, for screen readers. */
  author?: string;
  /** Somebody else has written it. */
  isIncoming: boolean;
  /** The last of consecutive messages of one author. */
  lastInGroup?: boolean;
  references?: readonly MessageReference[];
  /** The archive id, under which the text's width is reported. */
  messageId: string;
  content?: string;
  channel?: ConversationChannel;
  /** For screens on which messages can't be answered. */
  readOnly?: boolean;
  isInternalNote?: boolean;
  /** The measured width of the text; 0 for its natural width. */
  messageTextWidth?: number;
  onPress?: () => void;
  onLongPress?: () => void;
  ack?: AckStatus;
}

/** The bubble of a written message, with the previews of its links below it. */
export const TextMessage = memo(
  ({
    author,
    isIncoming,
    lastInGroup = false,
    references,
    messageId,
    content = '',
    channel,
    readOnly = false,
    isInternalNote = false,
    messageTextWidth = 0,
    onPress,
    onLongPress,
    ack = AckStatus.SERVER_ASKED,
  }: TextMessageProps) => {
    const ogData = useLinkPreviews(content);
    const kind = isInternalNote ? 'note' : isIncoming ? 'incoming' : 'own';
    const isUndelivered = ack === AckStatus.ACKNOWLEDGE_TIME_OUT || ack === AckStatus.RESEND;
    const fill = fills[channel === 'sms' ? 'sms' : kind];
    // White can't be read on the paler fills.
    const isPale = isUndelivered || (readOnly && (channel === 'sms' || kind === 'note'));
    const color = !isPale && (channel === 'sms' || kind === 'own') ? white : darkBlue;

    const bubble: StyleProp<ViewStyle> = [
      styles.bubble,
      kind === 'incoming' ? styles.onTheLeft : styles.onTheRight,
      readOnly ? fill.readOnly : fill.usual,
      lastInGroup && styles.last,
      isUndelivered && styles.undelivered,
    ];
    const text: StyleProp<TextStyle> = [
      styles.text,
      color,
      messageTextWidth > 0 && { width: messageTextWidth },
    ];

    const written = (
      <>
        <MeasuredTextView messageId={messageId} style={text} {...(author && nameAuthor(author, content))}>
          <MessageText
            content={content}
            references={references}
            mentionStyle={styles.mention}
            linkStyle={color}
            onLinkLongPress={onLongPress}
          />
        </MeasuredTextView>
        {ack === AckStatus.RESEND && <ResendingPicture />}
      </>
    );

    return (
      <View style={kind === 'incoming' ? styles.startColumn : styles.endColumn}>
        <PlatformTouchable
          onPress={onPress}
          onLongPress={onLongPress}
          accessibilityRole="text"
          // The iPhone's screen reader would read an accessible view as a whole, and hide the links in it.
          accessible={Platform.OS !== 'ios'}
          style={[bubble, styles.withinColumn]}
        >
          {ripples() ? <View style={bubble}>{written}</View> : written}
        </PlatformTouchable>
        {ogData.map((preview, place) => (
          // The same link may occur twice.
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes once it is there
          <LinkPreview key={place} ogData={preview} />
        ))}
      </View>
    );
  },
);

/** Phones read a label instead of the text, the browser reads a group's name before it. */
const nameAuthor = (author: string, content: string): TextProps =>
  Platform.OS === 'web'
    ? { role: 'group', accessibilityLabel: author }
    : { accessibilityLabel: `${author}, ${content}` };

const RADIUS = 6;

const { white, darkBlue } = StyleSheet.create({
  white: { color: Palette.White },
  darkBlue: { color: Palette.DarkBlue },
});

/** The two digits after a colour are its opacity. */
const fills = {
  note: StyleSheet.create({
    usual: { backgroundColor: `${Palette.SoftAccent}4D` },
    readOnly: { backgroundColor: `${Palette.DarkGrey}26` },
  }),
  incoming: StyleSheet.create({
    usual: { backgroundColor: Palette.LightGrey },
    readOnly: { backgroundColor: Palette.SuperLightGrey },
  }),
  own: StyleSheet.create({
    usual: { backgroundColor: Palette.Accent },
    readOnly: { backgroundColor: Palette.LightBlue },
  }),
  sms: StyleSheet.create({
    usual: { backgroundColor: Palette.Malibu },
    readOnly: { backgroundColor: `${Palette.Malibu}26` },
  }),
};

const styles = StyleSheet.create({
  startColumn: { alignSelf: 'stretch', alignItems: 'flex-start' },
  endColumn: { alignSelf: 'stretch', alignItems: 'flex-end' },
  /** Lets the browser break words that are longer than a line. */
  withinColumn: { maxWidth: '100%' },
  bubble: { paddingHorizontal: 12, paddingVertical: 8 },
  onTheLeft: { borderTopRightRadius: RADIUS, borderBottomRightRadius: RADIUS },
  onTheRight: { borderTopLeftRadius: RADIUS, borderBottomLeftRadius: RADIUS },
  last: { borderBottomLeftRadius: RADIUS, borderBottomRightRadius: RADIUS },
  undelivered: { backgroundColor: `${Palette.AlertRed}32` },
  text: { ...Typography.Regular1, flexShrink: 1 },
  mention: { fontFamily: Typography.Regular3.fontFamily },
});
