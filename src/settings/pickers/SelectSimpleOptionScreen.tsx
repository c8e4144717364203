/*
 * Shows the options that another screen put into `choice`, and answers by writing `selectedValue`
 * back into that same object before closing.
 */
import { observer } from 'mobx-react-lite';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Picker } from './Picker';
import { PickerModel } from './PickerModel';

export const SelectSimpleOptionScreen = observer(({ navigation }: ScreenProps) => {
  const picker = useScreenModel(() => new PickerModel(navigation, 'selectSimpleOptions'));
  const { choice } = picker;
  // Values must differ as text too, since 1 and '1' would share the key '1'.
  const entries = choice?.options.map(({ label, value }) => ({
    key: String(value),
    text: label,
    selected: value === choice.selectedValue,
    onPress: () => {
      choice.selectedValue = value;
      picker.goBack();
    },
  }));

  return <Picker navigation={navigation} title={choice?.title ?? ''} entries={entries} />;
});
