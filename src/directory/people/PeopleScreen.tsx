import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { tabNames } from '../../shell/mainBar/texts';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderSearchButton } from '../../ui/headers/HeaderSearchButton';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { TabbedView } from '../../ui/tabs/TabbedView';
import { Palette } from '../../ui/tokens/Palette';
import { ContactsList } from './ContactsList';
import { PeopleScreenModel } from './PeopleScreenModel';
import { TeamList } from './TeamList';
import { peopleMessages } from './texts';

const MARGIN = 16;
const BACK_BUTTON_WIDTH = 50;
const CONTACTS_TAB = 1;

/** The tabs with the team and the phone's contacts. */
export function PeopleScreen({ navigation }: ScreenProps) {
  useScreenModel(() => new PeopleScreenModel());
  const { formatMessage } = useIntl();
  useScreenTitle(formatMessage(tabNames.People));
  const { width } = useSafeAreaFrame();
  const { cameFromOutside } = navigation.params;
  const searchWidth = width - MARGIN - (cameFromOutside ? BACK_BUTTON_WIDTH : MARGIN);

  return (
    <>
      <ScreenHeader
        left={
          <>
            {cameFromOutside && <HeaderButton onPress={() => navigation.goBack()} />}
            <HeaderSearchButton
              text={formatMessage(commonMessages.commonSearch)}
              onPress={() => navigation.navigate('GlobalSearch')}
              containerStyle={[styles.search, { width: searchWidth }, cameFromOutside && styles.besideButton]}
            />
          </>
        }
      />
      <TabbedView
        titles={[formatMessage(peopleMessages.tabNameTeam), formatMessage(peopleMessages.tabNameContacts)]}
        views={[
          <TeamList key="team" navigation={navigation} />,
          <ContactsList key="contacts" navigation={navigation} />,
        ]}
        navigation={navigation}
        initialTabIndex={navigation.params.isContactsTab ? CONTACTS_TAB : 0}
      />
      <KeyboardSpacer />
    </>
  );
}

const styles = StyleSheet.create({
  besideButton: { marginLeft: 0 },
  search: { height: 45, marginLeft: MARGIN, borderRadius: 6, backgroundColor: Palette.LightGrey },
});
