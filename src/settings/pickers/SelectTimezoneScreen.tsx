/*
 * Shows the time zones of the location store. A press hands the zone to `choice`, if there is one,
 * and closes the screen.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Picker } from './Picker';
import { ReferenceListModel } from './ReferenceListModel';
import { pickerMessages } from './texts';

export const SelectTimezoneScreen = observer(({ navigation }: ScreenProps) => {
  const picker = useScreenModel(() => new ReferenceListModel(navigation, 'timezone', 'Timezones'));
  const { formatMessage } = useIntl();
  const { locationStore, userStore } = StoreAwareModel.stores;
  // The mark follows the time zone in the user's location, not `choice`. Ids are compared as text,
  // so 5 and '5' count as the same zone.
  const entries = picker.entriesOf(
    locationStore.timezones,
    ({ id }) => String(id) === String(userStore.location.timezoneId),
    (timezone) => {
      picker.choice?.replaceData(timezone);
      picker.goBack();
    },
  );

  return <Picker navigation={navigation} title={formatMessage(pickerMessages.timezone)} entries={entries} />;
});
