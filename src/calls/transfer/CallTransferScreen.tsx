/*
 * Lets the user pick who gets a call and then hands the call over. Four tabs each list one kind of
 * target and report their choice to the screen model along with the tab's index. The model also
 * hears which tab is in view, and from both it knows the current target. The button in the header
 * depends on that target and starts the transfer.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_transfer } from '../../ui/images/icons';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { TabbedView } from '../../ui/tabs/TabbedView';
import { Palette } from '../../ui/tokens/Palette';
import { callMessages } from '../screen/texts';
import { CallTransferScreenModel } from './CallTransferScreenModel';
import { ContactsListForTransfer } from './ContactsListForTransfer';
import { CsgListForTransfer } from './CsgListForTransfer';
import { DevicesListForTransfer } from './DevicesListForTransfer';
import { PeopleListForTransfer } from './PeopleListForTransfer';
import type { TransferTarget } from './TransferTarget';
import { callTransferMessages } from './texts';

export const CallTransferScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new CallTransferScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { headerText, tabTeam, tabServiceGroups, tabContacts, tabDevices } = callTransferMessages;
  // Binds a list to its tab's index. A list that calls back without a target reports that nothing
  // is chosen there.
  const onTab = (index: number) => (target?: TransferTarget) => screen.onTargetChanged(index, target);

  // Titles, views and the numbers given to onTab must keep the same order. The service groups, for
  // example, are second in both arrays and report as 1; if one is moved alone, a choice would
  // count for the wrong tab.
  return (
    <>
      <ScreenHeader
        title={formatMessage(headerText)}
        left={<HeaderButton icon="close" onPress={() => navigation.goBack()} />}
        right={<TransferButton screen={screen} />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <TabbedView
          titles={[tabTeam, tabServiceGroups, tabContacts, tabDevices].map((title) => formatMessage(title))}
          views={[
            <PeopleListForTransfer key="team" selectionChanged={onTab(0)} />,
            <CsgListForTransfer key="csgs" selectionChanged={onTab(1)} />,
            <ContactsListForTransfer key="contacts" navigation={navigation} selectionChanged={onTab(2)} />,
            <DevicesListForTransfer key="devices" selectionChanged={onTab(3)} />,
          ]}
          navigation={navigation}
          onTabChange={screen.onTabChange}
        />
      </ScreenContainer>
      <KeyboardSpacer />
    </>
  );
});

/**
 * An observer of its own, so a new choice redraws this button without redrawing the tabs. The
 * press handler is set even while no target is chosen, so transfer has to cope with that itself.
 */
const TransferButton = observer(({ screen }: { screen: CallTransferScreenModel }) => {
  const { formatMessage } = useIntl();
  const isActive = !!screen.currentTarget;
  return (
    <IconButton
      src={icon_transfer}
      onPress={screen.transfer}
      accessibilityLabel={formatMessage(callMessages.optionTransfer)}
      aria-disabled={!isActive}
      imageStyle={isActive && styles.active}
    />
  );
});

const styles = StyleSheet.create({ active: { tintColor: Palette.Accent } });
