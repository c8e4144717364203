/*
 * Feeds the team's groups to TargetList, which does the searching, choosing and reporting. A
 * group's csgId is both the key of its row and the destination of the transfer, while its name is
 * what the search matches. As an observer, the component draws again when observable group data
 * that it has read changes.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { sortByKey } from '../../app/sortByKey';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { icon_csg } from '../../ui/images/icons';
import { TargetList } from './TargetList';
import type { TargetTabProps } from './TransferTarget';
import { csgListForTransferMessages } from './texts';

/** The team's groups of customer service. */
export const CsgListForTransfer = observer(({ selectionChanged }: TargetTabProps) => {
  const { formatMessage } = useIntl();
  // Names that differ only in case, such as 'Sales' and 'sales', get the same sort key.
  const csgs = sortByKey(StoreAwareModel.stores.csgStore.teamCsgsIds, ({ name }) => name.toLowerCase());
  return (
    <TargetList
      targets={csgs.map(({ csgId, name }) => ({ key: csgId, destination: csgId, name }))}
      searchPlaceholderText={formatMessage(csgListForTransferMessages.searchPlaceholderText)}
      noResultText={formatMessage(csgListForTransferMessages.noCsgText)}
      renderRow={({ name }, state) => (
        <BottomSheetOption text={name} image={<IconAvatar size="small" src={icon_csg} />} {...state} />
      )}
      selectionChanged={selectionChanged}
    />
  );
});
