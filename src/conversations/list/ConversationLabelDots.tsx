/*
 * Draws one coloured dot for each label. The dots form a single image to screen readers, whose
 * label joins the names with commas. `memo` compares the props by identity, so a changed selection
 * has to arrive as a new array, and a style built anew at each render would defeat it.
 */
import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { LabelType } from '../../inbox/labels/LabelType';

interface ConversationLabelDotsProps {
  selectedLabelTypes: readonly LabelType[];
  style?: StyleProp<ViewStyle>;
}

/** The colours of a conversation's labels, and their names for screen readers. */
export const ConversationLabelDots = memo(({ selectedLabelTypes, style }: ConversationLabelDotsProps) =>
  selectedLabelTypes.length > 0 ? (
    <View
      accessibilityRole="image"
      accessibilityLabel={selectedLabelTypes.map(({ name }) => name).join(', ')}
      style={[styles.row, style]}
    >
      {selectedLabelTypes.map(({ id, color }) => (
        <View key={id} style={[styles.dot, { backgroundColor: color }]} />
      ))}
    </View>
  ) : null,
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginLeft: 4 },
  dot: { width: 8, height: 8, borderRadius: 4, marginRight: 2 },
});
