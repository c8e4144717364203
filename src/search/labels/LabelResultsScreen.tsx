/*
 * Shows the messages, conversations and files that have one label, which comes with the route. The
 * screen model searches and keeps the selected category; the screen shows a placeholder while it
 * loads, and then the results. The bar of categories appears only when something was found,
 * whereas `SearchResults` is there in either case, as it also gets the actions for retrying and
 * going back.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { SearchResults } from '../results/SearchResults';
import { SearchCategoriesBar } from '../SearchCategoriesBar';
import { ALL_CONVERSATIONS_CATEGORIES } from '../SearchCategory';
import { searchLabelsMessages } from '../texts';
import { LabelResultsScreenModel } from './LabelResultsScreenModel';

export const LabelResultsScreen = observer(({ navigation }: ScreenProps<'labelType'>) => {
  // Some of the model's methods are passed on as bare functions, so they have to work without
  // being called on the model.
  const label = useScreenModel(() => new LabelResultsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Used for the title and also as the search text of the results. The list takes the category as
  // its key, so choosing another category mounts a new list, which keeps nothing of the old one,
  // such as its scroll position.
  const labelName = navigation.params.labelType.name;
  return (
    <>
      <ScreenHeader
        title={formatMessage(searchLabelsMessages.labelsHeader, { labelName })}
        left={<HeaderButton onPress={label.goBack} />}
      />
      <View style={styles.body}>
        {label.isLoading ? (
          <ListPlaceholder />
        ) : (
          <>
            {label.hasFound && (
              <SearchCategoriesBar
                categories={ALL_CONVERSATIONS_CATEGORIES}
                currentSelectedCategory={label.currentSelectedCategory}
                handleSelectCategory={label.handleSetSelectedCategoryAsActive}
              />
            )}
            <SearchResults
              key={label.currentSelectedCategory}
              results={label.results}
              searchText={labelName}
              navigation={navigation}
              retry={label.search.retry}
              tryDifferentSearch={label.goBack}
            />
          </>
        )}
      </View>
    </>
  );
});

const styles = StyleSheet.create({ body: { flex: 1, backgroundColor: Palette.White } });
