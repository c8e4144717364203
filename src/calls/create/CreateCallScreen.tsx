/*
 * Shows the screen on which a call is begun: a search field, the row for a new call, the list of
 * people and a button for the keypad. The model holds the search text, the entries and the chosen
 * party, and the components here only read them and pass presses back. A press on an entry's phone
 * button sets `chosen` and the visible flag in the model, which opens the options dialog at the
 * bottom. Video presses skip the dialog, because the model starts that call itself.
 */
import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { KeypadButton } from '../dialPad/KeypadButton';
import { CallOptionsDialog } from '../options/CallOptionsDialog';
import { CallEntryRow } from './CallEntryRow';
import { CreateCallScreenModel } from './CreateCallScreenModel';
import { NewCallRow } from './NewCallRow';
import { createCallMessages } from './texts';

export const CreateCallScreen = observer(({ navigation }: ScreenProps) => {
  // The model gets `navigation` because it opens the call, keypad and group call screens itself.
  // Only closing the screen is done from here.
  const screen = useScreenModel(() => new CreateCallScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Either flag puts the placeholder in place of the list. `isOpening` covers the recent calls,
  // which stand on top: without it they would push the people down under the user's finger. Search
  // field and new-call row stay usable meanwhile.
  const isLoading = screen.isOpening || screen.isLoading;

  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(createCallMessages.title)}
        left={<HeaderButton icon="close" onPress={() => navigation.goBack()} />}
        right={<CreditBalance />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <SearchInput
          displaySearchIcon
          placeholder={formatMessage(createCallMessages.searchPlaceholderText)}
          onTextUpdate={screen.updateSearchText}
          onTextClear={screen.resetSearchText}
          containerStyle={styles.search}
        />
        <View style={styles.newCall}>
          <NewCallRow screen={screen} />
        </View>
        {isLoading ? (
          <ListPlaceholder />
        ) : (
          <LegendList
            data={screen.callEntries}
            keyExtractor={({ key }) => key}
            renderItem={({ item }) => <CallEntryRow entry={item} screen={screen} />}
            estimatedItemSize={64}
            recycleItems={false}
            {...pressedBesideKeyboard}
            style={styles.list}
            contentContainerStyle={styles.people}
          />
        )}
        <KeypadButton onPress={screen.onKeypadPress} style={styles.keypadButton} />
      </ScreenContainer>
      <KeyboardSpacer />
      <CallOptionsDialog
        navigate={navigation.navigate}
        person={screen.chosen.party}
        phoneNumber={screen.chosen.number}
        visible={screen.callOptionsDialogVisible}
        onClose={screen.onCallOptionsDialogClose}
      />
    </>
  );
});

/** What the company can still spend on calls. */
const CreditBalance = observer(() => {
  // A component of its own, so a changed balance redraws this text and not the whole screen.
  const { formatNumber } = useIntl();
  const { accountStore, userStore } = StoreAwareModel.stores;
  const { creditBalance, creditBalanceCurrency: currency } = accountStore;
  // Only admins see the balance, and only once the currency is known, as the currency style can't
  // format without one. A missing balance counts as 0, so with EUR it reads as zero euros.
  return userStore.isAdmin && currency ? (
    <Text style={styles.balance}>{formatNumber(creditBalance ?? 0, { style: 'currency', currency })}</Text>
  ) : null;
});

const styles = StyleSheet.create({
  search: { height: 48, paddingHorizontal: 16, borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  /** Stays while the people scroll out below it. */
  newCall: { borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  list: { flex: 1 },
  /** The last one can be scrolled out from under the keypad's button. */
  people: { paddingBottom: 96 },
  keypadButton: { right: 24 },
  balance: { ...Typography.Small1, color: Palette.DarkGrey, marginRight: 16 },
});
