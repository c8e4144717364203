import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import { avatarDiameters } from '../../ui/avatars/avatarSizes';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import type { Call } from '../call/Call';
import { CallAvatar } from './CallAvatar';
import { callStyles } from './callStyles';

interface CallHeadProps {
  call: Call;
  /** Of the picture, where the window has the room. */
  size: 'extraLarge' | 'large';
  /** How the call stands. */
  children: ReactNode;
}

const PICTURE_SIZES = ['extraLarge', 'large', 'medium'] as const;
const GAP = 24;

/**
 * The other side and the state of the call. It takes the room that the buttons below leave, which is little in a split
 * screen and with large texts: then the picture becomes smaller, or goes.
 */
export const CallHead = observer(({ call, size, children }: CallHeadProps) => {
  const [room, setRoom] = useState(Number.POSITIVE_INFINITY);
  const title = useScreenTitle(call.activeParticipantName);
  const [textHeight, setTextHeight] = useState(0);
  const fitting = PICTURE_SIZES.slice(PICTURE_SIZES.indexOf(size)).find(
    (each) => avatarDiameters[each] + GAP + textHeight <= room,
  );
  return (
    <View style={styles.head} onLayout={(event) => setRoom(heightOf(event))}>
      {fitting && <CallAvatar call={call} size={fitting} style={styles.avatar} />}
      <View style={styles.texts} onLayout={(event) => setTextHeight(heightOf(event))}>
        {call.activeParticipantName !== '' && (
          <Text ref={title} accessibilityRole="header" style={callStyles.name} numberOfLines={2}>
            {call.activeParticipantName}
          </Text>
        )}
        {children}
      </View>
    </View>
  );
});

const heightOf = ({ nativeEvent }: LayoutChangeEvent) => nativeEvent.layout.height;

const styles = StyleSheet.create({
  head: { flex: 1, alignItems: 'center', paddingHorizontal: 24, overflow: 'hidden' },
  avatar: { marginBottom: GAP },
  texts: { alignItems: 'center' },
});
