/*
 * Lets the user choose which number other people see on outgoing calls. The rows run from
 * automatic through the virtual numbers and the user's verified phones to showing no number. A
 * press sends the row's value to the model: `auto`, `none` or the phone number itself. The tick
 * follows `shownNumber`, so it moves with the settings and not with the press.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { LOAD_STATES } from '../../../app/appConstants';
import { useScreenModel } from '../../../app/ScreenModel';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { icon_auto, icon_block } from '../../../ui/images/icons';
import { SettingsPage } from '../../SettingsPage';
import { CallerIdOutgoingScreenModel } from './CallerIdOutgoingScreenModel';
import { flagOf, pictureOf, ShownNumberRow } from './ShownNumberRow';
import { callerIdOutgoingMessages as texts } from './texts';

export const CallerIdOutgoingScreen = observer(({ navigation }: ScreenProps) => {
  // Given as a function, so that `useScreenModel` decides when the model is made, and a render
  // does not itself construct one.
  const callerId = useScreenModel(() => new CallerIdOutgoingScreenModel());
  const { formatMessage } = useIntl();
  // The part that all rows share. While there are no settings `shownNumber` is undefined, which
  // equals no row's value, so nothing is ticked.
  const choice = { chosen: callerId.shownNumber, onChosen: callerId.updateCallSettingsData };

  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      subtitle={formatMessage(texts.subtitle)}
      loading={callerId.loadState === LOAD_STATES.LOADING}
    >
      <ShownNumberRow
        text={formatMessage(texts.optionAuto)}
        value="auto"
        image={pictureOf(icon_auto)}
        {...choice}
      />
      {callerId.uniqueVirtualNumbers.map(({ phoneNumber, readyToDisplayPhoneNumber, countryObj }) => (
        <ShownNumberRow
          key={`virtual ${phoneNumber}`}
          text={readyToDisplayPhoneNumber}
          value={phoneNumber}
          image={flagOf(countryObj)}
          {...choice}
        />
      ))}
      {callerId.verifiedPhones.map(({ id, number, country }) => (
        <ShownNumberRow key={id} text={number} value={number} image={flagOf(country)} {...choice} />
      ))}
      <ShownNumberRow
        text={formatMessage(texts.optionNone)}
        value="none"
        image={pictureOf(icon_block)}
        {...choice}
      />
    </SettingsPage>
  );
});
