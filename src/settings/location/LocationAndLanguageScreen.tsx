/*
 * Shows the user's country, language and timezone, each as a captioned row that opens its choice.
 * The names shown and the press handlers both come from LocationAndLanguageScreenModel, so the
 * screen only lays them out.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ListRow } from '../../ui/rows/ListRow';
import { SettingsPage, SettingsSection } from '../SettingsPage';
import { LocationAndLanguageScreenModel } from './LocationAndLanguageScreenModel';
import { locationMessages } from './texts';

export const LocationAndLanguageScreen = observer(({ navigation }: ScreenProps) => {
  // The model is given the navigation because the rows call its handlers directly, with nothing in
  // between to pass it along.
  const settings = useScreenModel(() => new LocationAndLanguageScreenModel(navigation));
  const { formatMessage } = useIntl();

  // Until isLoaded holds, SettingsPage shows progress in place of the three sections, so no row is
  // seen or pressed before its value is there.
  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(locationMessages.title)}
      subtitle={formatMessage(locationMessages.subtitle)}
      loading={!settings.isLoaded}
    >
      <SettingsSection caption={formatMessage(locationMessages.country)}>
        <ListRow text={settings.countryName} onPress={settings.onChooseCountryClick} />
      </SettingsSection>
      <SettingsSection caption={formatMessage(locationMessages.language)}>
        <ListRow text={settings.languageName} onPress={settings.onChooseLanguageClick} />
      </SettingsSection>
      <SettingsSection caption={formatMessage(locationMessages.timezone)}>
        <ListRow text={settings.timezoneName} onPress={settings.onChooseTimezoneClick} />
      </SettingsSection>
    </SettingsPage>
  );
});
