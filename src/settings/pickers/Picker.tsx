/*
 * Draws a header with a back button above a list of options, or a placeholder while the options
 * are undefined. The caller supplies each entry with its text, selected state and press handler,
 * so nothing here knows what is being chosen.
 */
import { LegendList } from '@legendapp/list/react-native';
import { StyleSheet } from 'react-native';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { PickerOptionRow } from './PickerOptionRow';

export interface PickerEntry {
  /**
   * Identifies the row in the list, so it must be unique among the entries.
   */
  key: string;
  text: string;
  selected: boolean;
  onPress: () => void;
}

interface PickerProps {
  navigation: ScreenNavigation;
  title: string;
  /** Undefined while they are on their way. */
  entries: readonly PickerEntry[] | undefined;
}

/** The look of every screen on which one of many values is chosen. It opens where the chosen one is. */
export function Picker({ navigation, title, entries }: PickerProps) {
  // Gives -1 both while loading and when nothing is selected, and the list then starts at index 0.
  // If the third entry is selected, the index is 2 and the list opens with that row in the middle.
  // With several selected, the first counts.
  const chosen = entries?.findIndex(({ selected }) => selected) ?? -1;
  return (
    <>
      <ScreenHeader title={title} left={<HeaderButton onPress={() => navigation.goBack()} />} />
      {entries ? (
        <LegendList
          data={entries}
          keyExtractor={({ key }) => key}
          renderItem={({ item: { text, selected, onPress } }) => (
            <PickerOptionRow text={text} selected={selected} onPress={onPress} />
          )}
          estimatedItemSize={48}
          initialScrollIndex={{ index: Math.max(0, chosen), viewPosition: 0.5 }}
          {...pressedBesideKeyboard}
          style={styles.list}
        />
      ) : (
        <ListPlaceholder />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: Palette.White },
});
