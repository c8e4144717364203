/*
 * Offers a row for each kind of picture and switches the matching flag in the global search store,
 * which narrows the list of found files. The screen has no state of its own: the rows show the
 * store's flags, and pressing one writes straight back. The header can clear all flags, and the
 * footer only leads back to the results.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ScreenHeader } from '../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../shell/navigation/ScreenNavigation';
import { Button } from '../ui/buttons/Button';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { ListRow } from '../ui/rows/ListRow';
import { ScreenContainer } from '../ui/screens/ScreenContainer';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { searchFileFiltersMessages } from './texts';

/**
 * `type` is both the row's key and its text, shown without translation. `as const` keeps each
 * `flag` as an exact field name, so that the store can be indexed with it; as a plain string it
 * wouldn't pass the type check. The jpg flag also covers files that end in jpeg.
 */
const filters = [
  { type: 'png', flag: 'pngFilterIsActive' },
  { type: 'jpg', flag: 'jpgFilterIsActive' },
  { type: 'gif', flag: 'gifFilterIsActive' },
] as const;

/** Filters the found files by kinds of pictures. Each change applies at once. */
export const SearchFileFiltersScreen = observer(({ navigation }: ScreenProps) => {
  // The flags add up: with png and gif on, files of either kind are listed, and with none on,
  // files of every kind.
  const { globalSearchStore } = StoreAwareModel.stores;
  const { formatMessage } = useIntl();
  // Shared by the close button and the one that shows the results. Since the changes are already
  // in the store, closing doesn't undo them.
  const goBack = () => navigation.goBack();
  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(searchFileFiltersMessages.filters)}
        left={<HeaderButton icon="close" onPress={goBack} />}
        right={
          <Button
            title={formatMessage(searchFileFiltersMessages.clear)}
            onPress={() => globalSearchStore.clearFilters()}
            style={styles.clear}
            textStyle={Typography.Regular3}
          />
        }
      />
      <ScrollView style={styles.screen} contentContainerStyle={styles.content}>
        <Text accessibilityRole="header" style={styles.heading}>
          {formatMessage(searchFileFiltersMessages.header)}
        </Text>
        {filters.map(({ type, flag }) => (
          <ListRow
            key={type}
            text={type}
            selectable="many"
            checked={globalSearchStore[flag]}
            onPress={() => {
              // Flips this flag alone and leaves the other two as they are. The field is observed,
              // so the row shows its new state without any local copy.
              globalSearchStore[flag] = !globalSearchStore[flag];
            }}
          />
        ))}
      </ScrollView>
      <ScreenContainer style={styles.footer}>
        <View style={styles.line} />
        <Button
          componentStyle="success"
          title={formatMessage(searchFileFiltersMessages.showResults)}
          onPress={goBack}
          style={styles.show}
        />
      </ScreenContainer>
    </>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.White },
  content: { padding: 25 },
  heading: { ...Typography.Regular3, marginTop: 15 },
  clear: { paddingHorizontal: 16 },
  footer: { backgroundColor: Palette.White },
  line: { height: 1, marginHorizontal: 16, backgroundColor: Palette.MidGrey },
  show: { margin: 16 },
});
