/*
 * Draws a group's members below a title and a row for adding people. The model supplies the sorted
 * members and the handlers, and a press on a row hands that row's person back to it. Two guest
 * flags meet here: group.isGuest is about the signed-in user and makes the rows unselectable,
 * while data.isMemberTypeGuest is about the person in the row.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_add } from '../../ui/images/icons';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ActionRow } from '../ActionRow';
import { GroupMembersScreenModel } from './GroupMembersScreenModel';
import { groupMembersMessages } from './texts';

/**
 * The observer wrapper redraws the list when observed data read here changes, such as the members
 * after somebody was added.
 */
export const GroupMembersScreen = observer(({ navigation }: ScreenProps<'conversation'>) => {
  const group = useScreenModel(() => new GroupMembersScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer header={<HeaderButton onPress={group.goBack} />}>
      <ScreenTitle title={formatMessage(groupMembersMessages.title)} />
      <ActionRow
        icon={icon_add}
        text={formatMessage(groupMembersMessages.buttonAddPeople)}
        onPress={group.addPeoplePress}
      />
      <View>
        {group.orderedPeopleList.map(({ jid, data }) => (
          <PersonListRow
            key={jid}
            person={data}
            showLetter={false}
            useLetterPadding={false}
            selectable={group.isGuest ? 'none' : 'single'}
            isGuest={data.isMemberTypeGuest}
            onPress={() => group.onPeopleListItemPress(data)}
          />
        ))}
      </View>
    </FormScrollContainer>
  );
});
