import { LegendList } from '@legendapp/list/react-native';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { PlatformTouchable } from '../ui/buttons/PlatformTouchable';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import type { ConversationSegment } from './ConversationSegment';
import type { Timeline, TimelinePeriod } from './Timeline';
import { segmentMessages } from './texts';

const ROW_HEIGHT = 38;
/** The height of the period's selector, which floats above. */
const TOP_SPACE = 64;
const END_SPACE = 24;
const TITLE_HEIGHT = 56;
/** Room beside the longest bar for the number of topics, in every language. */
const TOPICS_WIDTH = 80;
const labelWidths: Record<TimelinePeriod, number> = { day: 28, week: 80, month: 48 };
/** Larger texts would leave the bars no room. */
const LARGEST_SCALE = 1.5;

/** The widths are those of the texts. */
const useTextScale = () => Math.min(useWindowDimensions().fontScale, LARGEST_SCALE);

interface TimelineCalendarProps {
  timelineData: Timeline;
  currentSelectedConversationSegment: ConversationSegment | undefined;
  /** The calendar is scrolled to it. */
  relatedSegment: ConversationSegment | undefined;
  onPress: (segment: ConversationSegment) => void;
  onLongPress: (segment: ConversationSegment) => void;
}

/** A row for each day, week or month, with a bar for the amount of text. */
export function TimelineCalendar({
  timelineData: { items, maxBarWidthValue, period },
  currentSelectedConversationSegment: selected,
  relatedSegment,
  onPress,
  onLongPress,
}: TimelineCalendarProps) {
  const { bottom } = useSafeAreaInsets();
  const labelWidth = labelWidths[period] * useTextScale();
  // The titles of months or years are rows of their own, so that they can be sticky.
  const rows = items.flatMap((item, place) =>
    item.group === items[place - 1]?.group ? [item] : [item.group, item],
  );
  const titles = rows.flatMap((row, place) => (typeof row === 'string' ? [place] : []));
  const first = relatedSegment
    ? rows.findIndex((row) => typeof row !== 'string' && row.segment === relatedSegment)
    : -1;
  return (
    <LegendList
      data={rows}
      extraData={selected}
      keyExtractor={(row) => (typeof row === 'string' ? row : `${row.group} ${row.label}`)}
      getItemType={(row) => (typeof row === 'string' ? 'title' : 'item')}
      renderItem={({ item: row }) =>
        typeof row === 'string' ? (
          <ScreenTitle smallerTitleSize title={row} style={styles.title} />
        ) : (
          <View style={styles.row}>
            <Text
              maxFontSizeMultiplier={LARGEST_SCALE}
              style={[styles.label, { width: labelWidth }, !row.segment && styles.emptyLabel]}
            >
              {row.label}
            </Text>
            {row.segment ? (
              <TimelineCalendarChartBar
                segment={row.segment}
                isActive={row.segment === selected}
                share={maxBarWidthValue && row.segment.segmentBarWidthValue / maxBarWidthValue}
                onPress={() => onPress(row.segment!)}
                onLongPress={() => onLongPress(row.segment!)}
              />
            ) : (
              <View style={styles.line} />
            )}
          </View>
        )
      }
      stickyHeaderIndices={titles}
      initialScrollIndex={first > 0 ? { index: first, viewOffset: TITLE_HEIGHT } : undefined}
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
  /** The bar's length relative to the longest one. */
  share: number;
  onPress: () => void;
  onLongPress: () => void;
}

function TimelineCalendarChartBar({ segment, isActive, share, ...presses }: ChartBarProps) {
  const { formatMessage } = useIntl();
  const marginRight = TOPICS_WIDTH * useTextScale();
  const topicsCount = segment.segmentTopics.length;
  const topics = `${topicsCount} ${formatMessage(segmentMessages.topicsSuffix, { topicsCount })}`;
  return (
    <PlatformTouchable
      accessibilityLabel={`${segment.displayName}, ${topics}`}
      {...presses}
      style={styles.touchArea}
    >
      <View style={[styles.strip, { marginRight }, isActive && styles.activeStrip]}>
        <View style={[styles.bar, { width: `${share * 100}%` }]} />
        <Text maxFontSizeMultiplier={LARGEST_SCALE} style={styles.topics} numberOfLines={1}>
          {topics}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  /** The sticky titles cover the rows, but not the shadow of the selector above. */
  list: { flex: 1, marginTop: TOP_SPACE, isolation: 'isolate' },
  title: {
    height: TITLE_HEIGHT,
    justifyContent: 'center',
    paddingVertical: 0,
    backgroundColor: Palette.White,
  },
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', marginLeft: 16, marginRight: 24 },
  label: { ...Typography.Small1, color: Palette.DarkGrey },
  emptyLabel: { color: Palette.MidGrey },
  line: { flex: 1, height: 1, backgroundColor: Palette.MidGrey },
  touchArea: { flex: 1 },
  strip: { flexDirection: 'row', alignItems: 'center', opacity: 0.4 },
  activeStrip: { opacity: 1 },
  bar: {
    height: 32,
    borderTopRightRadius: 5,
    borderBottomRightRadius: 5,
    backgroundColor: Palette.MediumPurple,
  },
  // Beside a full bar the text exceeds the row.
  topics: { ...Typography.Small1, flexShrink: 0, color: Palette.DarkGrey, marginLeft: 10 },
});
