import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import type { Person } from '../../people/team/Person';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { icon_add_people } from '../../ui/images/icons';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { ActionRow } from '../ActionRow';
import { LetterList } from './LetterList';
import { ListPlaceholder } from './ListPlaceholder';
import { TeamListModel } from './TeamListModel';
import { teamListMessages } from './texts';

/** The user's team by name. Admins can invite more people to it. */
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
      header={
        list.canInvite ? (
          <ActionRow
            icon={icon_add_people}
            text={formatMessage(teamListMessages.invitePeopleText)}
            useLetterPadding
            onPress={list.showInviteOptions}
          />
        ) : undefined
      }
    />
  );
});

const keyOf = ({ id, jid }: Person) => id ?? jid ?? '';
