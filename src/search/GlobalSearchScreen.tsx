/*
 * Draws the search screen from one GlobalSearchScreenModel, which its parts share. The model's
 * mode decides between a header with the search field and one with a title and a back button. Its
 * `view` decides what stands below: a placeholder, the recent searches or the results. Within the
 * results the selected category chooses the list and the row above it. Input goes back to the
 * model's handlers, and the observers redraw what depends on it.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { commonMessages } from '../app/language/commonMessages';
import { useScreenModel } from '../app/ScreenModel';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { ContactsList } from '../directory/people/ContactsList';
import { ScreenHeader } from '../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../shell/navigation/ScreenNavigation';
import { IconButton } from '../ui/buttons/IconButton';
import { useScreenTitle } from '../ui/focus/useScreenTitle';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { HeaderTextButton } from '../ui/headers/HeaderTextButton';
import { icon_edit, icon_filter, icon_search } from '../ui/images/icons';
import { PictureView } from '../ui/images/Picture';
import { SearchInput } from '../ui/inputs/SearchInput';
import { ListPlaceholder } from '../ui/rows/ListPlaceholder';
import { KeyboardSpacer } from '../ui/screens/KeyboardSpacer';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { GlobalSearchScreenModel } from './GlobalSearchScreenModel';
import { RecentSearchesView } from './RecentSearchesView';
import { SearchResults } from './results/SearchResults';
import { SearchRow } from './results/SearchRow';
import { SearchCategoriesBar } from './SearchCategoriesBar';
import { SearchCategory } from './SearchCategory';
import { globalSearchMessages, searchFileFiltersMessages } from './texts';

/** The width of the margin and the button that closes the search. */
const ROOM_BESIDE_SEARCH = 92;

export const GlobalSearchScreen = observer(({ navigation }: ScreenProps) => {
  // Typing in the header, choosing a category and repeating a recent search all change this one
  // model.
  const search = useScreenModel(() => new GlobalSearchScreenModel(navigation));
  // In conversation mode the text is only a title and can't be edited. The back button doesn't
  // leave the screen: it returns to the first mode and searches there for the same text.
  return (
    <>
      {search.isConversationMode ? (
        <ScreenHeader
          title={search.text}
          left={<HeaderButton onPress={() => void search.handleBackFromConversationsMode()} />}
        />
      ) : (
        <SearchHeader search={search} />
      )}
      <View style={styles.body}>
        {search.view === 'loading' && <ListPlaceholder />}
        {search.view === 'recent' && (
          <RecentSearchesView navigation={navigation} searchText={search.searchText} />
        )}
        {search.view === 'results' && <Results search={search} />}
      </View>
      <KeyboardSpacer />
    </>
  );
});

/**
 * The parts get the whole model and read its values themselves, so that each is redrawn for what
 * it reads, even when the component above it isn't.
 */
interface PartProps {
  search: GlobalSearchScreenModel;
}

/**
 * The field shows the store's text, not one of its own. A keystroke goes through the model to the
 * store and comes back as `value`, and a repeated recent search appears in the field in the same
 * way.
 */
const SearchHeader = observer(({ search }: PartProps) => {
  const { formatMessage } = useIntl();
  // The field's width follows the frame, also after a rotation: 390 wide leaves 390 - 92 = 298 for
  // it.
  const { width } = useSafeAreaFrame();
  useScreenTitle(formatMessage(commonMessages.commonSearch));
  return (
    <ScreenHeader
      left={
        <SearchInput
          placeholder={formatMessage(globalSearchMessages.search)}
          value={search.text}
          onTextUpdate={search.handleChangeSearchText}
          displaySearchIcon
          autoFocus
          containerStyle={[styles.field, { width: width - ROOM_BESIDE_SEARCH }]}
          style={Typography.Small1}
        />
      }
      right={<HeaderTextButton title={formatMessage(commonMessages.cancel)} onPress={search.goBack} />}
    />
  );
});

const Results = observer(({ search }: PartProps) => {
  const { formatMessage } = useIntl();
  const { categories, currentSelectedCategory: category, navigation, text } = search;
  // Counts the active file filters for the badge. Above 0 it also changes the colour of the filter
  // icon, which is shown for files only.
  const { activeFileFiltersNumber } = StoreAwareModel.stores.globalSearchStore;
  // The contacts have a list of their own that searches by the text, so they get neither `results`
  // nor `retry`. The other categories share SearchResults. Its `key` makes React build a new one
  // for each category, so no state of the former list, such as its scroll position, is carried
  // over.
  return (
    <>
      <SearchCategoriesBar
        categories={categories}
        currentSelectedCategory={category}
        handleSelectCategory={search.handleSetSelectedCategoryAsActive}
      />
      {category === SearchCategory.FILES && (
        <View style={styles.filter}>
          <IconButton
            src={icon_filter}
            onPress={search.goToFileFilters}
            accessibilityLabel={formatMessage(searchFileFiltersMessages.filters)}
            badgeNumber={activeFileFiltersNumber}
            badgeStyle={styles.badge}
            imageStyle={[styles.icon, activeFileFiltersNumber > 0 && styles.activeFilter]}
          />
        </View>
      )}
      {category === SearchCategory.MY_CONTACTS ? (
        <ContactsList navigation={navigation} searchText={text} isSearchResultTypeContact />
      ) : (
        <SearchResults
          key={category}
          results={search.results}
          searchText={text}
          navigation={navigation}
          header={<NavigatorRow search={search} />}
          retry={search.retry}
          tryDifferentSearch={search.resetSearchToInitialState}
        />
      )}
    </>
  );
});

/** Leads from the results to another kind of search. */
const NavigatorRow = observer(({ search }: PartProps) => {
  const { formatMessage } = useIntl();
  // The row for all results repeats the same text in the message history, within this screen.
  switch (search.currentSelectedCategory) {
    case SearchCategory.ALL:
      return (
        <SearchRow
          picture={<PictureView src={icon_search} style={styles.icon} />}
          text={formatMessage(globalSearchMessages.searchConversationHistory)}
          isWrapped
          onPress={() => void search.goToConversationSearchMode()}
        />
      );
    // Unlike the row above, this one opens another screen and leaves the mode of the search as it
    // is.
    case SearchCategory.LABELS:
      return (
        <SearchRow
          picture={<PictureView src={icon_edit} style={styles.icon} />}
          text={formatMessage(globalSearchMessages.showAllLabels)}
          isWrapped
          onPress={search.goToLabelMode}
        />
      );
    // The row is passed as a header for these categories too, so it has to draw nothing.
    default:
      return null;
  }
});

/**
 * Later styles in an array win, so `activeFilter` has to follow `icon` to replace its tint.
 */
const styles = StyleSheet.create({
  body: { flex: 1, backgroundColor: Palette.White },
  field: {
    flexShrink: 1,
    height: 45,
    marginLeft: 16,
    paddingHorizontal: 10,
    borderRadius: 6,
    backgroundColor: Palette.LightGrey,
  },
  filter: { alignItems: 'center', borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  icon: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  activeFilter: { tintColor: Palette.Accent },
  badge: { position: 'absolute', right: 4, top: 2, color: Palette.Accent },
});
