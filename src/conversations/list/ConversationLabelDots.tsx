import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LabelType } from '../../inbox/labels/LabelType';

/** The colours of a conversation's labels. */
export const ConversationLabelDots = memo(
  ({ selectedLabelTypes }: { selectedLabelTypes: readonly LabelType[] }) =>
    selectedLabelTypes.length > 0 ? (
      <View style={styles.row}>
        {selectedLabelTypes.map(({ id, color }) => (
          <View key={id} style={[styles.dot, { backgroundColor: color }]} />
        ))}
      </View>
    ) : null,
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', marginLeft: 4, marginTop: 5 },
  dot: { width: 8, height: 8, borderRadius: 4, marginRight: 2 },
});
