/*
 * Draws the timelines of a conversation as a calendar, under a floating selector for the period
 * and a button that closes the screen. The screen model holds the state: presses in the selector
 * and the calendar go to it, and the observer renders again with what they changed. The selector
 * lists just the periods that have a timeline, so after a failed first load neither it nor the
 * calendar is there, while the close button is there throughout.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { commonMessages } from '../app/language/commonMessages';
import { useScreenModel } from '../app/ScreenModel';
import type { ScreenProps } from '../shell/navigation/ScreenNavigation';
import { Button } from '../ui/buttons/Button';
import { IconButton } from '../ui/buttons/IconButton';
import { icon_close } from '../ui/images/icons';
import { ProgressView } from '../ui/images/ProgressView';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { TimelineCalendar } from './TimelineCalendar';
import { TimelineScreenModel } from './TimelineScreenModel';
import { periodMessages } from './texts';

export const TimelineScreen = observer(({ navigation }: ScreenProps) => {
  // The calendar's key is made from this model's state. A long press on a month may give `week
  // 2019-12-30`, and a press on the selector `week undefined`, so the calendar starts afresh. The
  // segment opened last is not in the key: selecting a bar keeps the scroll position.
  const timeline = useScreenModel(() => new TimelineScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Absolutely placed children ignore the screen's padding, so the selector and the close button
  // add the inset themselves: with an inset of 47 they sit at 67.
  const { top } = useSafeAreaInsets();
  // Undefined until the timelines are loaded, and also when the chosen period has none.
  const { currentTimelineData } = timeline;
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      {timeline.loadingData && <ProgressView />}
      {currentTimelineData && (
        // The key remounts the calendar, since its start position only counts once.
        <TimelineCalendar
          key={`${currentTimelineData.period} ${timeline.relatedSegment?.id}`}
          timelineData={currentTimelineData}
          currentSelectedConversationSegment={timeline.currentSelectedConversationSegment}
          relatedSegment={timeline.relatedSegment}
          onPress={timeline.handleSelectConversationSegment}
          onLongPress={timeline.handleLongPressOnConversationSegment}
        />
      )}
      {timeline.timelines.length > 0 && (
        <View style={[styles.selector, { top: top + 20 }]} accessibilityRole="tablist">
          {timeline.timelines.map(({ period }) => (
            <Button
              key={period}
              title={formatMessage(periodMessages[period])}
              onPress={() => timeline.showPeriod(period)}
              selected={period === currentTimelineData?.period}
              maxFontSizeMultiplier={1.3}
              style={styles.period}
              textStyle={[
                Typography.Small1,
                { color: period === currentTimelineData?.period ? Palette.DarkBlue : Palette.DarkGrey },
              ]}
            />
          ))}
        </View>
      )}
      <IconButton
        rounded
        roundedSize="small"
        src={icon_close}
        onPress={timeline.goBack}
        accessibilityLabel={formatMessage(commonMessages.close)}
        style={[styles.close, { top: top + 20 }]}
        imageStyle={styles.closeIcon}
      />
    </View>
  );
});

/**
 * The selector and the close button take no room in the layout and lie over the calendar because
 * they are rendered after it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.White, justifyContent: 'center' },
  selector: {
    position: 'absolute',
    alignSelf: 'center',
    flexDirection: 'row',
    justifyContent: 'space-evenly',
    minWidth: 200,
    height: 40,
    borderRadius: 20,
    backgroundColor: Palette.White,
    boxShadow: '0 1px 6px rgba(0, 0, 0, 0.2)',
  },
  period: { height: 40, paddingHorizontal: 8 },
  close: { position: 'absolute', right: 15, backgroundColor: Palette.White },
  closeIcon: { width: 18, height: 18 },
});
