import { useRef } from 'react';
import { DeviceEventEmitter, Platform, Text, type TextProps } from 'react-native';

/** Event: a message's text, named by its archive id, is narrower than its view. */
export const TEXT_VIEW_WIDTH_CHANGED = 'textViewWidthChanged';

export interface TextViewWidth {
  messageId: string;
  width: number;
}

/**
 * The text of a message. Android makes a text with several lines as wide as it may become, which leaves an empty strip
 * beside it. So the width of the longest line is measured there, and the list keeps it for the next time that the
 * message is drawn.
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
