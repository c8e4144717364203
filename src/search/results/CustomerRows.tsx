/*
 * Draws the customers and companies that a search has found. Neither row receives a navigation
 * object; a press stores the id under the history key of its kind, PARTICIPANT or
 * PARTICIPANT_COMPANY, and the two keys must not be mixed up, as the id alone doesn't tell the
 * kind.
 */
import { useIntl } from 'react-intl';
import { commonMessages } from '../../app/language/commonMessages';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { icon_company } from '../../ui/images/icons';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { GlobalSearchService } from '../GlobalSearchService';
import type { FoundCompany, FoundParticipant } from '../SearchResultItem';
import { SearchRow } from './SearchRow';

/** A found customer isn't opened, but is from then on among the recent searches. */
export function ParticipantRow({ searchData: { displayName, value } }: { searchData: FoundParticipant }) {
  const { formatMessage } = useIntl();
  return (
    <PersonListRow
      person={value}
      optionalPersonName={displayName}
      subText={formatMessage(commonMessages.customer)}
      showLetter={false}
      useLetterPadding={false}
      onPress={() => GlobalSearchService.setRecentSearchEntry('PARTICIPANT', value.id)}
    />
  );
}

export function CompanyRow({ searchData: { displayName, value } }: { searchData: FoundCompany }) {
  // A company isn't a person, so it takes the general row with a fixed icon and has no subtitle.
  return (
    <SearchRow
      picture={<IconAvatar size="small" src={icon_company} />}
      text={displayName}
      onPress={() => GlobalSearchService.setRecentSearchEntry('PARTICIPANT_COMPANY', value.id)}
    />
  );
}
