/*
 * Draws one event in a list as a pressable row of two lines: the title with the date, then the
 * value with a caret. The texts are worked out from the raw record at each render, and the parent
 * decides what a press does.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { eventTime } from './eventTime';
import { type EventRecord, getHumanReadableEvent } from './getHumanReadableEvent';

interface ParticipantEventRowProps {
  event: EventRecord;
  onPress: () => void;
}

export function ParticipantEventRow({ event, onPress }: ParticipantEventRowProps) {
  // An event of an unknown kind has an empty title and value. Its row is still drawn with the date
  // and can be pressed.
  const { title, value } = getHumanReadableEvent(useIntl(), event);
  return (
    <PlatformTouchable onPress={onPress}>
      <View style={styles.row}>
        <View style={styles.line}>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          <DateText date={eventTime(event)} dateFormatter={getDisplayDate} style={styles.value} />
        </View>
        <View style={styles.line}>
          <Text style={[styles.value, styles.wide]} numberOfLines={1}>
            {value}
          </Text>
          <PictureView src={icon_caret} style={styles.caret} />
        </View>
      </View>
    </PlatformTouchable>
  );
}

/**
 * The left margin and the right padding are both 16, so the bottom border starts in line with the
 * text but runs on to the right edge. The flexible title and value take the spare width and are
 * cut to one line, which leaves room for the date and the caret.
 */
const styles = StyleSheet.create({
  row: {
    gap: 4,
    marginLeft: 16,
    paddingRight: 16,
    paddingVertical: 14,
    borderBottomWidth: 1,
    borderBottomColor: Palette.MidGrey,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  title: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  value: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  wide: { flex: 1 },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
});
