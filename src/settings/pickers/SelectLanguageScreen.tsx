/*
 * Joins the language list of the location store to the model that marks the current language and
 * carries out a press; the screen itself decides nothing.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Picker } from './Picker';
import { SelectLanguageScreenModel } from './SelectLanguageScreenModel';
import { pickerMessages } from './texts';

export const SelectLanguageScreen = observer(({ navigation }: ScreenProps) => {
  const picker = useScreenModel(() => new SelectLanguageScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { nativeLanguages } = StoreAwareModel.stores.locationStore;
  // Both callbacks are arrow-function fields of the model, so they keep their `this` although they
  // are passed on bare.
  const entries = picker.entriesOf(nativeLanguages, picker.isCurrent, picker.onItemClick);

  return <Picker navigation={navigation} title={formatMessage(pickerMessages.language)} entries={entries} />;
});
