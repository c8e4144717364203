import { useRef } from 'react';
import { DeviceEventEmitter, Platform, Text, type TextProps } from 'react-native';

/** Tells that a message's text, which is named by the message's archive id, needs less room than it has taken. */
export const TEXT_VIEW_WIDTH_CHANGED = 'textViewWidthChanged';

export interface TextViewWidth {
  messageId: string;
  width: number;
}

/**
 * The text of a message. Android makes a text whose lines it had to break as wide as it may become, and leaves an
 * empty strip beside them, so there the width of the longest line is reported. The list keeps it for when the message
 * is drawn again.
 */
export function MeasuredTextView({ messageId, ...text }: TextProps & { messageId: string }) {
  const view = useRef(0);
  const longestLine = useRef(0);
  if (Platform.OS !== 'android') {
    return <Text {...text} />;
  }
  const report = () => {
    const width = Math.ceil(longestLine.current);
    if (width > 0 && view.current > width) {
      DeviceEventEmitter.emit(TEXT_VIEW_WIDTH_CHANGED, { messageId, width } satisfies TextViewWidth);
    }
  };
  return (
    <Text
      {...text}
      onLayout={({ nativeEvent: { layout } }) => {
        view.current = layout.width;
        report();
      }}
      onTextLayout={({ nativeEvent: { lines } }) => {
        longestLine.current = Math.max(0, ...lines.map(({ width }) => width));
        report();
      }}
    />
  );
}
