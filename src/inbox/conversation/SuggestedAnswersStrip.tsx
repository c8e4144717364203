/*
 * Shows suggested answers as a horizontal row of cards that snaps from one to the next. The strip
 * holds no answers itself: it draws the list it is given and reports a tap or a choice from the
 * long-press menu through the callbacks, so a card disappears only when the owner changes the
 * list. As an observer it also redraws when observable fields it reads, such as an answer's text,
 * change.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentRef, useLayoutEffect, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { Dimensions, Platform, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import type { SuggestedAnswer } from '../../messaging/suggestedAnswers/SuggestedAnswer';
import { PlatformTouchable, type PlatformTouchableProps } from '../../ui/buttons/PlatformTouchable';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { Appearing } from '../../ui/taps/Appearing';
import { LinkedText } from '../../ui/text/LinkedText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { csgConversationMessages, suggestedAnswersMessages } from './texts';

interface SuggestedAnswersStripProps {
  suggestedAnswers: readonly SuggestedAnswer[];
  onAccept: (answer: SuggestedAnswer) => void;
  onEdit: (answer: SuggestedAnswer) => void;
  onReject: (answer: SuggestedAnswer) => void;
  /**
   * Affects only the Edit row of the long-press menu; rejecting is offered either way.
   */
  editOptionAvailable: boolean;
}

/**
 * Serves as the outer padding, the gap and a part of the snap interval. These must stay equal, or
 * the cards drift from their resting place with each swipe.
 */
const MARGIN = 16;

/** The suggested answers as cards. A tap sends one. */
export const SuggestedAnswersStrip = observer((props: SuggestedAnswersStripProps) => {
  const { suggestedAnswers, onAccept, onEdit, onReject, editOptionAvailable } = props;
  const { formatMessage } = useIntl();
  // Leaves 64 free so that the next card peeks in: a window 360 wide gives 296, one 414 wide gives
  // the limit of 320. It is measured once, on mounting, and a later rotation does not change it.
  const [itemWidth] = useState(() => Math.min(320, Dimensions.get('window').width - 64));
  // Leaves room for the customer's message.
  const maxHeight = useWindowDimensions().height / 3;
  const strip = useRef<ComponentRef<typeof ScrollView>>(null);
  const { length } = suggestedAnswers;
  // Returns to the first card when the number of answers changes, before the new layout is
  // painted, so no jump is seen. With no answers the ScrollView is not mounted and there is
  // nothing to scroll.
  useLayoutEffect(() => {
    if (length) {
      strip.current?.scrollTo({ x: 0, animated: false });
    }
  }, [length]);

  const showOptions = (answer: SuggestedAnswer) => {
    const { editOption, rejectOption } = suggestedAnswersMessages;
    showActionSheet(
      [
        ...(editOptionAvailable ? [{ text: formatMessage(editOption), callback: () => onEdit(answer) }] : []),
        { text: formatMessage(rejectOption), destructive: true, callback: () => onReject(answer) },
        { text: formatMessage(commonMessages.cancel), cancel: true },
      ],
      answer.text,
    );
  };

  // Appearing gets the ids as one string, such as "7,9", which changes when an answer comes, goes
  // or moves. With cards 296 wide the row snaps every 312, exactly one card and one gap. Each card
  // scrolls vertically by itself, as a long answer may exceed maxHeight.
  return (
    <Appearing shows={suggestedAnswers.map(({ id }) => id).join()}>
      {length > 0 && (
        <ScrollView
          ref={strip}
          horizontal
          pagingEnabled={Platform.OS !== 'web'}
          snapToInterval={itemWidth + MARGIN}
          decelerationRate="fast"
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={styles.strip}
          contentContainerStyle={styles.cards}
        >
          {suggestedAnswers.map((answer) => (
            <ScrollView
              key={answer.id}
              nestedScrollEnabled
              style={[styles.card, { width: itemWidth, maxHeight }]}
            >
              <AnswerCard
                text={answer.text}
                onPress={() => void onAccept(answer)}
                onLongPress={() => showOptions(answer)}
              />
            </ScrollView>
          ))}
        </ScrollView>
      )}
    </Appearing>
  );
});

interface AnswerCardProps extends Pick<PlatformTouchableProps, 'onPress' | 'onLongPress'> {
  text: string;
}

/**
 * A component of its own because it calls hooks, which must not run inside the strip's map over a
 * list of varying length.
 */
function AnswerCard({ text, ...presses }: AnswerCardProps) {
  const { formatMessage } = useIntl();
  // It looks like a message, and nobody would expect a press to send it.
  const name = `${text}, ${formatMessage(csgConversationMessages.sendMessageButtonText)}`;
  useAnnouncement(name);
  return (
    <PlatformTouchable accessibilityLabel={name} {...presses}>
      <View style={styles.content}>
        <LinkedText style={styles.text} linkStyle={styles.text}>
          {text}
        </LinkedText>
      </View>
    </PlatformTouchable>
  );
}

/**
 * Cards differ in height with their text, and flex-end lines them up at the bottom. Without
 * growing, the strip takes only the height of its cards.
 */
const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0 },
  cards: {
    paddingLeft: MARGIN,
    paddingRight: MARGIN,
    paddingVertical: 8,
    gap: MARGIN,
    alignItems: 'flex-end',
  },
  card: { flexGrow: 0, borderRadius: 6, backgroundColor: Palette.MediumPurple },
  content: { padding: 12 },
  text: { ...Typography.Small1, color: Palette.White },
});
