/*
 * Lets the user pick a company for a customer, with a search field above the list and ways to add,
 * edit and delete. The component holds no state: typed text goes to the model, whose filtered list
 * comes back through the observer. Picking a company sets its id on the participant in the route's
 * parameters and goes back.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { FlatList, StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_add } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { CompaniesScreenModel } from './CompaniesScreenModel';
import { CompanyListItem } from './CompanyListItem';
import { companiesMessages, companyEditMessages } from './texts';

export const CompaniesScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  const screen = useScreenModel(() => new CompaniesScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Until the companies are loaded, the spinner replaces the search field as well as the list. The
  // search field only reports its text and isn't given the model's value. Typing "AC" keeps
  // "Acme", as the model compares in lower case. Each row's handlers are wrapped in functions
  // because the model's methods need both their object and the company. Taps are handled while the
  // keyboard is up, so choosing a search result takes one tap instead of a first one to close the
  // keyboard. Every listed company is expected to have an id.
  return (
    <>
      <ScreenHeader
        title={formatMessage(companiesMessages.title)}
        left={<HeaderButton onPress={screen.goBack} />}
        right={
          <IconButton
            src={icon_add}
            onPress={screen.onNewCompany}
            accessibilityLabel={formatMessage(companyEditMessages.titleNew)}
            imageStyle={styles.add}
          />
        }
      />
      {screen.isLoading ? (
        <ProgressView style={styles.progress} />
      ) : (
        <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
          <SearchInput
            displaySearchIcon
            placeholder={formatMessage(companiesMessages.searchPlaceholder)}
            onTextUpdate={screen.updateSearchText}
            onTextClear={screen.resetSearchText}
            containerStyle={styles.search}
          />
          <FlatList
            data={screen.companies}
            keyExtractor={({ id }) => id!}
            renderItem={({ item }) => (
              <CompanyListItem
                company={item}
                onClick={() => screen.onSelectCompany(item)}
                onEditClick={() => screen.onEditCompany(item)}
                onDeleteClick={() => screen.onDeleteCompany(item)}
              />
            )}
            initialNumToRender={10}
            keyboardShouldPersistTaps="handled"
          />
        </ScreenContainer>
      )}
      <KeyboardSpacer />
    </>
  );
});

/**
 * The automatic margins centre the spinner in the height left below the header.
 */
const styles = StyleSheet.create({
  add: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  progress: { marginVertical: 'auto' },
  search: {
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderBottomWidth: 1,
    borderBottomColor: Palette.MidGrey,
  },
});
