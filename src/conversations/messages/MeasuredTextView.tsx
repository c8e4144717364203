import { DeviceEventEmitter, Platform, Text, type TextProps } from 'react-native';

/** Tells that a message's text, which is named by the message's archive id, needs less room than it has taken. */
export const TEXT_VIEW_WIDTH_CHANGED = 'textViewWidthChanged';

export interface TextViewWidth {
  messageId: string;
  width: number;
}

/**
 * The text of a message. Android makes a text of several lines as wide as it may become, and leaves an empty strip
 * beside it, so there the width of its longest line is reported. The list keeps it for when the message is drawn
 * again.
 */
export const MeasuredTextView =
  Platform.OS === 'android'
    ? ({ messageId, ...text }: TextProps & { messageId: string }) => (
        <Text
          {...text}
          onTextLayout={({ nativeEvent: { lines } }) => {
            if (lines.length > 1) {
              const width = Math.ceil(Math.max(...lines.map((line) => line.width)));
              DeviceEventEmitter.emit(TEXT_VIEW_WIDTH_CHANGED, { messageId, width } satisfies TextViewWidth);
            }
          }}
        />
      )
    : ({ messageId: _, ...text }: TextProps & { messageId: string }) => <Text {...text} />;
