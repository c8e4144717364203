import { FlatList, StyleSheet } from 'react-native';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { PickerOptionRow } from './PickerOptionRow';

export interface PickerEntry {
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

/** The look of every screen on which one of many values is chosen. */
export function Picker({ navigation, title, entries }: PickerProps) {
  return (
    <>
      <ScreenHeader title={title} left={<HeaderButton onPress={() => navigation.goBack()} />} />
      {entries ? (
        <FlatList
          data={entries}
          keyExtractor={({ key }) => key}
          renderItem={({ item: { text, selected, onPress } }) => (
            <PickerOptionRow text={text} selected={selected} onPress={onPress} />
          )}
          initialNumToRender={20}
          keyboardShouldPersistTaps="handled"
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
