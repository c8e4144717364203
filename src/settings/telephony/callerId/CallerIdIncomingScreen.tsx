/*
 * Lets the user choose which number is shown on incoming calls. The rows offer the caller's
 * number, the number called, one of the user's own virtual numbers, or none. Each row carries the
 * value that is stored in the settings, and a press hands that value to the model, whose
 * `shownNumber` then decides which row is ticked.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { LOAD_STATES } from '../../../app/appConstants';
import { useScreenModel } from '../../../app/ScreenModel';
import { StoreAwareModel } from '../../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { SettingsPage } from '../../SettingsPage';
import { CallerIdIncomingScreenModel } from './CallerIdIncomingScreenModel';
import { flagOf, ShownNumberRow } from './ShownNumberRow';
import { callerIdIncomingMessages as texts } from './texts';

/**
 * As an observer it renders again when the settings or the list of virtual numbers in the user
 * store change.
 */
export const CallerIdIncomingScreen = observer(({ navigation }: ScreenProps) => {
  const callerId = useScreenModel(() => new CallerIdIncomingScreenModel());
  const { formatMessage } = useIntl();
  // Spread into every row, so that all of them compare with the same value and save the same way.
  // `updateCallSettingsData` can be passed without its model because it is an arrow function
  // property.
  const choice = { chosen: callerId.shownNumber, onChosen: callerId.updateCallSettingsData };

  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      loading={callerId.loadState === LOAD_STATES.LOADING}
    >
      <ShownNumberRow text={formatMessage(texts.showTheNumberOfTheCaller)} value="caller" {...choice} />
      <ShownNumberRow text={formatMessage(texts.showTheNumberCalled)} value="called" {...choice} />
      {StoreAwareModel.stores.userStore.userCliSupportedVirtualNumbers.map((number) => (
        <ShownNumberRow
          key={number.phoneNumber}
          text={`${formatMessage(texts.showNumber)} ${number.readyToDisplayPhoneNumber}`}
          value={number.phoneNumber}
          image={flagOf(number.countryObj)}
          {...choice}
        />
      ))}
      <ShownNumberRow text={formatMessage(texts.showNoNumber)} value="none" {...choice} />
    </SettingsPage>
  );
});
