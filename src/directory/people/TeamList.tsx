import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { useIntl } from 'react-intl';
import { View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { Person } from '../../people/team/Person';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { icon_add_people } from '../../ui/images/icons';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { ActionRow } from '../ActionRow';
import { inviteContactsMessages } from '../invitations/texts';
import { LetterList } from './LetterList';
import { TeamListModel } from './TeamListModel';
import { teamListMessages } from './texts';

/** The user's team by name. Admins can invite people to it. */
export const TeamList = observer(({ navigation }: { navigation: ScreenNavigation }) => {
  const list = useScreenModel(() => new TeamListModel(navigation));
  const { formatMessage } = useIntl();
  const renderRow = useCallback(
    (person: Person, showLetter: boolean) => (
      <PersonListRow
        person={person}
        showLetter={showLetter}
        useLetterPadding
        onPress={() => list.onPersonPress(person)}
      />
    ),
    [list],
  );

  if (list.isLoading) {
    return <ListPlaceholder />;
  }
  if (!list.people.length) {
    return <ListPlaceholder text={formatMessage(teamListMessages.noPeopleText)} />;
  }
  return (
    <LetterList
      people={list.people}
      keyOf={keyOf}
      renderRow={renderRow}
      header={list.canInvite ? <Invitations list={list} /> : undefined}
    />
  );
});

const keyOf = ({ id, jid }: Person) => id ?? jid ?? '';

/** Invites people, and lists the pending invitations. */
const Invitations = observer(({ list }: { list: TeamListModel }) => {
  const { formatMessage } = useIntl();
  return (
    <View>
      <ActionRow
        icon={icon_add_people}
        text={formatMessage(teamListMessages.invitePeopleText)}
        useLetterPadding
        onPress={list.showInviteOptions}
      />
      {list.invitations.map((invitation) => (
        <PersonListRow
          key={invitation.id}
          person={invitation.invitee}
          subText={formatMessage(inviteContactsMessages.invitedButtonText)}
          showLetter={false}
          useLetterPadding
          onPress={() => list.showInvitationOptions(invitation)}
          onLongPress={() => list.showInvitationOptions(invitation)}
        />
      ))}
    </View>
  );
});
