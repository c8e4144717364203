/*
 * Lets the user pick people and add them to a group. The selector reports each change of the
 * selection to the model, which in turn decides whether the submit button is shown. Submitting
 * invites and adds the people and then leaves the screen; after an error the screen stays open
 * with its selection, ready for another try.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { SelectPeople } from '../../conversations/peopleSelector/SelectPeople';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { AddPeopleScreenModel } from './AddPeopleScreenModel';
import { addPeopleMessages } from './texts';

export const AddPeopleScreen = observer(({ navigation }: ScreenProps<'conversation'>) => {
  // One model serves the header and the selector. It ignores further presses while a submission is
  // running, so the button may stay mounted and show its progress.
  const group = useScreenModel(() => new AddPeopleScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <>
      <ScreenHeader
        title={formatMessage(addPeopleMessages.headerText)}
        left={<HeaderButton icon={Platform.OS === 'ios' ? 'close' : 'back'} onPress={group.goBack} />}
        right={
          group.hasSelectedPeople && (
            <HeaderTextButton
              title={formatMessage(addPeopleMessages.submitButton)}
              loading={group.submitInProgress}
              onPress={group.addPeople}
            />
          )
        }
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <SelectPeople
          selectionChanged={group.selectedPeopleListChanged}
          filteredJids={group.filteredJids}
          supportsInvite
        />
      </ScreenContainer>
      <KeyboardSpacer />
    </>
  );
});
