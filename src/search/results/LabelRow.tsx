/*
 * Shows a found label with its icon. A press passes the label type itself as the route parameter,
 * from which LabelResultsScreenModel takes the id for its search. Without isWrapped the name keeps
 * to one line, which is SearchRow's default.
 */
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { icon_label } from '../../ui/images/icons';
import type { FoundLabel } from '../SearchResultItem';
import { SearchRow } from './SearchRow';

interface LabelRowProps {
  searchData: FoundLabel;
  navigation: ScreenNavigation;
  isWrapped?: boolean;
}

/** Leads to everything with this label. */
export function LabelRow({ searchData: { displayName, value }, navigation, isWrapped }: LabelRowProps) {
  return (
    <SearchRow
      picture={<IconAvatar size="small" src={icon_label} />}
      text={displayName}
      isWrapped={isWrapped}
      onPress={() => navigation.navigate('LabelAssociatedWithConversations', { labelType: value })}
    />
  );
}
