/*
 * Lists the countries under a search field and lets one be picked. Typing changes the model's
 * search text, which narrows `list.countries` and redraws the list. A tap hands the country to the
 * model, which stores it and goes back, so nothing is returned to the previous screen through the
 * route.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { FlatList, StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { CountryCodeRow } from './CountryCodeRow';
import { CountryListScreenModel } from './CountryListScreenModel';
import { signupSelectCountryMessages } from './texts';

export const CountryListScreen = observer(({ navigation }: ScreenProps) => {
  const list = useScreenModel(() => new CountryListScreenModel(navigation));
  const { formatMessage } = useIntl();

  // The search field is passed as an element, not as an inline component, which would be mounted
  // anew on each render and lose its focus while typing. `keyboardShouldPersistTaps="handled"`
  // lets the first tap on a row choose it while the keyboard is open, instead of merely closing
  // the keyboard.
  return (
    <>
      <ScreenHeader
        title={formatMessage(signupSelectCountryMessages.title)}
        left={<HeaderButton onPress={list.goBack} />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <FlatList
          data={list.countries}
          keyExtractor={({ id }) => String(id)}
          renderItem={({ item }) => <CountryCodeRow country={item} onClick={() => list.onItemClick(item)} />}
          ListHeaderComponent={
            <SearchInput
              placeholder={formatMessage(signupSelectCountryMessages.searchPlaceholder)}
              onTextUpdate={list.updateSearchText}
              onTextClear={list.resetSearchText}
              displaySearchIcon
              containerStyle={styles.search}
            />
          }
          initialNumToRender={20}
          keyboardShouldPersistTaps="handled"
        />
      </ScreenContainer>
      <KeyboardSpacer />
    </>
  );
});

const styles = StyleSheet.create({ search: { paddingHorizontal: PAGE_MARGIN, paddingVertical: 8 } });
