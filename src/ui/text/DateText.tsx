import { observer } from 'mobx-react-lite';
import { Text, type TextProps } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

interface DateTextProps extends TextProps {
  date: Date | null | undefined;
  dateFormatter: (date: Date) => string;
}

/** A date in words that depend on today, such as "Yesterday"; it changes with the day. */
export const DateText = observer(({ date, dateFormatter, ...view }: DateTextProps) => {
  // Reading it is what redraws the text after midnight.
  void StoreAwareModel.stores.datesStore.currentDateStamp;
  return <Text {...view}>{date && dateFormatter(date)}</Text>;
});
