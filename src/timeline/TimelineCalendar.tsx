import { LegendList } from '@legendapp/list/react-native';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PlatformTouchable } from '../ui/buttons/PlatformTouchable';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import type { ConversationSegment } from './ConversationSegment';
import type { Timeline, TimelinePeriod } from './Timeline';
import { segmentMessages } from './texts';

const ROW_HEIGHT = 38;
const END_SPACE = 24;
/** How far below the screen's top the row stands that the calendar begins at: clear of what floats over it. */
const FIRST_ROW_OFFSET = 170;
const labelWidths: Record<TimelinePeriod, number> = { day: 28, week: 80, month: 48 };

interface TimelineCalendarProps {
  timelineData: Timeline;
  currentSelectedConversationSegment: ConversationSegment | undefined;
  /** The calendar begins here, and else at its first row. */
  relatedSegment: ConversationSegment | undefined;
  onPress: (segment: ConversationSegment) => void;
  onLongPress: (segment: ConversationSegment) => void;
}

/** A row for each day, week or month, with a bar as long as what was written then. */
export function TimelineCalendar({
  timelineData: { items, maxBarWidthValue, period },
  currentSelectedConversationSegment: selected,
  relatedSegment,
  onPress,
  onLongPress,
}: TimelineCalendarProps) {
  const { bottom } = useSafeAreaInsets();
  const first = relatedSegment ? items.findIndex(({ segment }) => segment === relatedSegment) : -1;
  return (
    <LegendList
      data={items}
      extraData={selected}
      keyExtractor={({ group, label }) => `${group} ${label}`}
      renderItem={({ item: { group, label, segment }, index }) => (
        <View style={styles.item}>
          {group !== items[index - 1]?.group && (
            <ScreenTitle smallerTitleSize title={group} style={styles.group} />
          )}
          <View style={styles.row}>
            <Text style={[styles.label, { width: labelWidths[period] }, !segment && styles.emptyLabel]}>
              {label}
            </Text>
            {segment ? (
              <TimelineCalendarChartBar
                segment={segment}
                isActive={segment === selected}
                share={maxBarWidthValue && segment.segmentBarWidthValue / maxBarWidthValue}
                onPress={() => onPress(segment)}
                onLongPress={() => onLongPress(segment)}
              />
            ) : (
              <View style={styles.line} />
            )}
          </View>
        </View>
      )}
      ListHeaderComponent={<View style={styles.spacer} />}
      initialScrollIndex={first > 0 ? { index: first, viewOffset: FIRST_ROW_OFFSET } : undefined}
      estimatedItemSize={ROW_HEIGHT}
      recycleItems
      style={styles.list}
      contentContainerStyle={{ paddingBottom: END_SPACE + bottom }}
    />
  );
}

interface ChartBarProps {
  segment: ConversationSegment;
  isActive: boolean;
  /** Of the longest bar's length. */
  share: number;
  onPress: () => void;
  onLongPress: () => void;
}

function TimelineCalendarChartBar({ segment, isActive, share, ...presses }: ChartBarProps) {
  const { formatMessage } = useIntl();
  const topicsCount = segment.segmentTopics.length;
  return (
    <PlatformTouchable accessibilityLabel={segment.displayName} {...presses} style={styles.touchArea}>
      <View style={[styles.strip, isActive && styles.activeStrip]}>
        <View style={[styles.bar, { width: `${share * 100}%` }]} />
        <Text style={styles.topics} numberOfLines={1}>
          {topicsCount} {formatMessage(segmentMessages.topicsSuffix, { topicsCount })}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  spacer: { height: 64 },
  item: { paddingRight: 24 },
  group: { margin: 16 },
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', marginLeft: 16 },
  label: { ...Typography.Small1, color: Palette.DarkGrey },
  emptyLabel: { color: Palette.MidGrey },
  line: { flex: 1, height: 1, backgroundColor: Palette.MidGrey },
  touchArea: { flex: 1 },
  strip: { width: '80%', flexDirection: 'row', alignItems: 'center', opacity: 0.4 },
  activeStrip: { opacity: 1 },
  bar: {
    height: 32,
    borderTopRightRadius: 5,
    borderBottomRightRadius: 5,
    backgroundColor: Palette.MediumPurple,
  },
  // Beside a full bar it stands beyond the strip.
  topics: { ...Typography.Small1, flexShrink: 0, color: Palette.DarkGrey, marginLeft: 10 },
});
