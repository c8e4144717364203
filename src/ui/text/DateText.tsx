import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, type TextProps } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

interface DateTextProps extends TextProps {
  date: Date | null | undefined;
  dateFormatter: (date: Date) => string;
}

/** A date or time in words that depend on today and the time zone, such as "Yesterday". It follows both. */
export const DateText = observer(({ date, dateFormatter, style, ...view }: DateTextProps) => {
  // Observed, so that the text is redrawn after midnight, and in another time zone.
  void StoreAwareModel.stores.datesStore.currentDateStamp;
  return (
    <Text numberOfLines={1} style={[styles.whole, style]} {...view}>
      {date && dateFormatter(date)}
    </Text>
  );
});

/** The name beside it shrinks instead. */
const styles = StyleSheet.create({ whole: { flexShrink: 0 } });
