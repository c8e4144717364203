/*
 * A row for one person's number, with the typed part set off from the rest. The number is cut
 * wherever the typed text occurs, and that text is put back between the pieces in its own style.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { NumberRow } from '../../people/team/peopleHelpers';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface DialPadListItemProps {
  row: NumberRow;
  /** What is typed: it stands out in the number. */
  prefix: string;
  /**
   * Gets the row back, so one handler can serve the whole list. A new function for each row would
   * make memo useless.
   */
  onPress: (row: NumberRow) => void;
}

export const DialPadListItem = memo(({ row, prefix, onPress }: DialPadListItemProps) => {
  // The number '+123123' with the prefix '12' gives '+', '3' and '3', and the prefix is drawn
  // before each piece but the first. A number that doesn't contain the prefix stays one piece,
  // with nothing marked.
  const [first, ...others] = row.number.split(prefix);
  return (
    <PlatformTouchable onPress={() => onPress(row)}>
      <View style={styles.row}>
        <Avatar size="small" src={row.avatar} text={row.name} style={styles.avatar} />
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={1}>
            {row.name}
          </Text>
          <Text style={styles.number} numberOfLines={1}>
            {first}
            {others.map((piece, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have nothing else to tell them apart
              <Text key={place}>
                <Text style={styles.typed}>{prefix}</Text>
                {piece}
              </Text>
            ))}
          </Text>
        </View>
      </View>
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, paddingVertical: 8 },
  avatar: { marginRight: 16 },
  texts: { flex: 1 },
  name: { ...Typography.Regular1, textAlign: 'left' },
  number: { ...Typography.Small1, color: Palette.DarkGrey, textAlign: 'left' },
  typed: { ...Typography.Small3, color: Palette.DarkGrey },
});
