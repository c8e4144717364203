/*
 * Turns the typing participants of a conversation into a column of rows, each with an avatar and a
 * bubble of pulsing dots, or draws an empty placeholder when nobody else is typing. Each address
 * is first looked up as a person, and one without a person gets no row. Every bubble runs its own
 * animation from mounting to unmounting, and a single animated value drives its three dots.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Animated, Easing, Platform, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Palette } from '../../ui/tokens/Palette';
import { AVATAR_GUTTER, SIDE_SPACE } from './layout';
import { renderAuthorAvatar } from './renderAuthorAvatar';

interface TypingIndicatorProps {
  conversation: AnyConversation;
  /** The user's own address: their own typing isn't shown. */
  userJid: string;
  /** Style of the placeholder while nobody is typing. */
  emptyViewStyle?: StyleProp<ViewStyle>;
}

/** Shows who is typing in the conversation. */
export const TypingIndicator = observer(({ conversation, userJid, emptyViewStyle }: TypingIndicatorProps) => {
  // The keys come as an iterator, so they are spread into an array before filtering.
  const jids = [...conversation.typingParticipants.keys()].filter((jid) => jid !== userJid);
  if (!jids.length) {
    return <View style={emptyViewStyle} />;
  }
  return (
    <View style={styles.column}>
      {jids.map((jid) => {
        const person = getTypingPerson(conversation, jid);
        return person && <TypingPerson key={jid} conversation={conversation} person={person} />;
      })}
    </View>
  );
});

function getTypingPerson(
  { participant }: AnyConversation,
  jid: string,
): ConversationPerson | null | undefined {
  // The conversation's own participant is preferred, and the store is asked only about others.
  return participant?.jid === jid
    ? participant
    : StoreAwareModel.stores.conversationPeopleStore.getConversationPersonByJid(jid);
}

interface TypingPersonProps {
  conversation: AnyConversation;
  person: ConversationPerson;
}

const TypingPerson = observer(({ conversation, person }: TypingPersonProps) => (
  <View style={styles.row}>
    <View style={styles.gutter}>{renderAuthorAvatar(conversation, person)}</View>
    <View style={styles.bubble} accessibilityLabel={`${person.name} …`}>
      <TypingDots />
    </View>
  </View>
));

const BEAT_MS = 1200;

/** Three dots that pulse one after the other. */
export function TypingDots() {
  // The initializer runs once, so the value survives later renders. A new one at each render would
  // restart the effect and make the dots jump.
  const [beat] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // Linear time keeps the fractions used below proportional to the beat. The jump from 1 back to
    // 0 can't be seen, because each dot has the opacity 0.3 at both ends.
    const loop = Animated.loop(
      Animated.timing(beat, {
        toValue: 1,
        duration: BEAT_MS,
        easing: Easing.linear,
        useNativeDriver: Platform.OS !== 'web',
      }),
    );
    loop.start();
    // Without this the endless loop would go on after the bubble is gone.
    return () => loop.stop();
  }, [beat]);

  return (
    <View style={styles.dots}>
      {[0.1, 0.3, 0.5].map((start) => {
        // With start 0.3 a dot is dim until 360 ms, brightest at 540 ms and dim again from 840 ms;
        // the next dot follows 240 ms later. The input range must not descend, so a start can't be
        // above 0.6.
        const opacity = beat.interpolate({
          inputRange: [0, start, start + 0.15, start + 0.4, 1],
          outputRange: [0.3, 0.3, 1, 0.3, 0.3],
        });
        return <Animated.View key={start} style={[styles.dot, { opacity }]} />;
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { paddingHorizontal: SIDE_SPACE, paddingBottom: 8, gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center' },
  gutter: { width: AVATAR_GUTTER },
  bubble: {
    paddingHorizontal: 12,
    paddingVertical: 12,
    borderRadius: 6,
    borderTopLeftRadius: 0,
    backgroundColor: Palette.SoftAccent,
  },
  dots: {
    width: 30,
    height: 10,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  dot: { width: 7, height: 7, borderRadius: 3.5, backgroundColor: Palette.DarkGrey },
});
