/*
 * Shows what the service found in one segment: its topics, its labels and its moods, each in a
 * titled box that is left out when it has nothing to list. Topics and moods are read straight from
 * the segment, so they are there at the first render. The labels come from the screen model, which
 * looks them up after the screen is shown, and a progress view stands above their place until
 * then.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../app/ScreenModel';
import type { ScreenProps } from '../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { icon_emojiNegative, icon_emojiNeutral, icon_emojiPositive } from '../ui/images/icons';
import { type Picture, PictureView } from '../ui/images/Picture';
import { ProgressView } from '../ui/images/ProgressView';
import { FormScrollContainer } from '../ui/screens/FormScrollContainer';
import { Palette } from '../ui/tokens/Palette';
import { PAGE_MARGIN } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';
import { SegmentInfoScreenModel } from './SegmentInfoScreenModel';
import { segmentMessages } from './texts';

/** The moods that are shown; others are left out. */
const sentiments: Partial<Record<string, { icon: Picture; tintColor: string }>> = {
  POSITIVE: { icon: icon_emojiPositive, tintColor: Palette.Accent },
  NEGATIVE: { icon: icon_emojiNegative, tintColor: Palette.AlertRed },
  NEUTRAL: { icon: icon_emojiNeutral, tintColor: Palette.DarkGrey },
};

/** The analysis of one day, week or month of a conversation. */
export const SegmentInfoScreen = observer(({ navigation }: ScreenProps<'segment'>) => {
  const info = useScreenModel(() => new SegmentInfoScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { segment, segmentLabels } = info;
  // The messages for topics and labels hold only the word in its plural form, so the titles below
  // put the number in front: 1 gives `1 Topic`, 3 gives `3 Topics`.
  const topics = segment.segmentTopics;
  // The match is case-sensitive: `POSITIVE` stays, `positive` would be dropped. Filtering before
  // rendering also keeps the box away when no known mood is left.
  const moods = segment.segmentSentiments.filter((sentiment) => sentiments[sentiment]);
  return (
    <FormScrollContainer header={<HeaderButton onPress={info.goBack} />}>
      <ScreenTitle smallerTitleSize title={segment.displayName} />
      <View style={styles.content}>
        {topics.length > 0 && (
          <Box
            title={`${topics.length} ${formatMessage(segmentMessages.referredTopics, { topicsCount: topics.length })}`}
          >
            {topics.map((topic) => (
              <Row key={topic} text={topic} />
            ))}
          </Box>
        )}
        {info.loadingData && <ProgressView />}
        {segmentLabels.length > 0 && (
          <Box
            title={`${segmentLabels.length} ${formatMessage(segmentMessages.referredLabels, { labelsCount: segmentLabels.length })}`}
          >
            {segmentLabels.map(({ id, color, name }) => (
              <Row key={id} text={name} sign={<View style={[styles.dot, { backgroundColor: color }]} />} />
            ))}
          </Box>
        )}
        {moods.length > 0 && (
          <Box title={formatMessage(segmentMessages.sentiment)}>
            {moods.map((mood) => {
              // The `!` relies on the filter that made `moods`; without it an unknown mood would
              // fail here.
              const { icon, tintColor } = sentiments[mood]!;
              const sign = <PictureView src={icon} style={[styles.icon, { tintColor }]} />;
              // `capitalize` in the row's style only raises first letters, so the text is lowered
              // first: `POSITIVE` becomes `positive` and is shown as `Positive`.
              return <Row key={mood} text={mood.toLowerCase()} sign={sign} />;
            })}
          </Box>
        )}
      </View>
    </FormScrollContainer>
  );
});

/**
 * Draws its title even without children, so callers check for an empty list first.
 */
function Box({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.box}>
      <Text style={Typography.Small3}>{title}</Text>
      {children}
    </View>
  );
}

/**
 * `sign` stands before the text: a dot for labels, a face for moods, nothing for topics.
 */
function Row({ text, sign }: { text: string; sign?: ReactNode }) {
  return (
    <View style={styles.row}>
      {sign}
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

/**
 * `flexShrink` on the text lets a long name wrap beside its sign instead of running out of the
 * row.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: PAGE_MARGIN, paddingTop: 8, paddingBottom: 24, gap: 24 },
  box: { gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  text: { ...Typography.Small1, flexShrink: 1, color: Palette.DarkGrey, textTransform: 'capitalize' },
  dot: { width: 12, height: 12, borderRadius: 6 },
  icon: { width: 18, height: 18 },
});
