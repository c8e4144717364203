import { StyleSheet } from 'react-native';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { Palette } from '../../ui/tokens/Palette';

interface TargetSearchProps {
  placeholder: string;
  onTextChange: (text: string) => void;
}

/** The field over the targets, in which a number can be typed as well. */
export const TargetSearch = ({ placeholder, onTextChange }: TargetSearchProps) => (
  <SearchInput
    displaySearchIcon
    placeholder={placeholder}
    onTextUpdate={onTextChange}
    onTextClear={() => onTextChange('')}
    containerStyle={styles.search}
  />
);

const styles = StyleSheet.create({
  search: { height: 48, paddingHorizontal: 16, borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
});
