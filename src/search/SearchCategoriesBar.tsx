import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet } from 'react-native';
import { Button } from '../ui/buttons/Button';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import type { SearchCategory } from './SearchCategory';
import { searchCategoryMessages } from './texts';

interface SearchCategoriesBarProps {
  categories: readonly SearchCategory[];
  currentSelectedCategory: SearchCategory;
  handleSelectCategory: (category: SearchCategory) => void;
}

/** Chooses what of the results is listed. */
export function SearchCategoriesBar({
  categories,
  currentSelectedCategory,
  handleSelectCategory,
}: SearchCategoriesBarProps) {
  const { formatMessage } = useIntl();
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.bar}
      contentContainerStyle={styles.row}
    >
      {categories.map((category) => (
        <Button
          key={category}
          title={formatMessage(searchCategoryMessages[category])}
          onPress={() => handleSelectCategory(category)}
          style={[styles.button, category === currentSelectedCategory && styles.selected]}
          textStyle={Typography.Small3}
        />
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  bar: { flexGrow: 0, flexShrink: 0 },
  row: { height: 50, alignItems: 'center' },
  button: { height: 42, borderRadius: 0, paddingHorizontal: 12 },
  selected: { borderBottomWidth: 1, borderBottomColor: Palette.DarkBlue },
});
