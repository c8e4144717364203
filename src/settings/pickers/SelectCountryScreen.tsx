/*
 * Shows the countries and marks the one that `choice` holds. A press hands the country to `choice`
 * and then closes the screen; without a `choice` it only closes.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Picker } from './Picker';
import { ReferenceListModel } from './ReferenceListModel';
import { pickerMessages } from './texts';

export const SelectCountryScreen = observer(({ navigation }: ScreenProps) => {
  const picker = useScreenModel(() => new ReferenceListModel(navigation, 'country', 'Countries'));
  const { formatMessage } = useIntl();
  const { choice } = picker;
  // When the choice has a `longCode`, codes alone decide, so a country of the same name but
  // another code stays unmarked.
  const entries = picker.entriesOf(
    StoreAwareModel.stores.locationStore.nativeCountries,
    // Of a customer's company only the country's name is known.
    ({ longCode, name }) => (choice?.longCode ? longCode === choice.longCode : name === choice?.name),
    (country) => {
      choice?.replaceData(country);
      picker.goBack();
    },
  );

  return <Picker navigation={navigation} title={formatMessage(pickerMessages.country)} entries={entries} />;
});
