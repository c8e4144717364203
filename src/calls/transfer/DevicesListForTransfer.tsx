/*
 * Offers the user's verified phones through TargetList, which does the searching, choosing and
 * reporting. Each target carries its phone along, so that renderRow can hand it to UserPhoneRow.
 * Since numberTarget makes the number the name as well, the search goes by digits: '46' finds
 * '+4670'.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { UserPhoneRow } from '../../settings/telephony/advanced/UserPhoneRow';
import { TargetList } from './TargetList';
import { numberTarget, type TargetTabProps } from './TransferTarget';
import { devicesListForTransferMessages } from './texts';

/** The user's own phones, as far as they are known to be the user's. */
export const DevicesListForTransfer = observer(({ selectionChanged }: TargetTabProps) => {
  const { formatMessage } = useIntl();
  // Other phones are gone before the search runs, so typing their digits doesn't list them.
  const phones = StoreAwareModel.stores.userStore.phones.filter(({ isVerified }) => isVerified);
  return (
    <TargetList
      targets={phones.map((phone) => ({ key: phone.id, phone, ...numberTarget(phone.number) }))}
      searchPlaceholderText={formatMessage(devicesListForTransferMessages.searchPlaceholderText)}
      noResultText={formatMessage(devicesListForTransferMessages.noElementText)}
      renderRow={({ phone }, state) => (
        <UserPhoneRow phone={phone} selectable="single-marked" elementStyle={styles.row} {...state} />
      )}
      selectionChanged={selectionChanged}
    />
  );
});

const styles = StyleSheet.create({ row: { paddingLeft: 16 } });
