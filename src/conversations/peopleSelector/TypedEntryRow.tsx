/*
 * Offers what the user has typed as an entry of its own, beside the people that were found. Text
 * that is not numeric is treated as an email address; a number becomes a transfer target if the
 * options support that, and otherwise an invitation by phone. The label tells whether the input is
 * complete, but the row can be pressed in either case, so the selector's handlers have to deal
 * with unfinished input. They are passed on as bare references and must work without being called
 * on the selector.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { TypedNumberRow } from '../../calls/transfer/TypedNumberRow';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { icon_blue_mail, icon_phone } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import type { SelectPeopleModel } from './SelectPeopleModel';
import { selectPeopleMessages } from './texts';

/** Offers to invite the typed address or number, or to transfer the call there. */
export const TypedEntryRow = observer(({ selector }: { selector: SelectPeopleModel }) => {
  const { formatMessage } = useIntl();
  const { isNumberComplete, searchText } = selector;

  if (!selector.isNumeric) {
    return (
      <BottomSheetOption
        text={formatMessage(
          selector.isValidEmail ? selectPeopleMessages.email : selectPeopleMessages.completeEmailToInvite,
        )}
        subText={searchText}
        image={<IconAvatar size="small" randomColor={false} src={icon_blue_mail} imageStyle={styles.mail} />}
        onPress={selector.handleEmailSelection}
      />
    );
  }
  // This check comes after the email case, so typed text that is not numeric gets the email row
  // even where transfers are supported. The row is checked only while the selected number equals
  // the typed text exactly; one more digit clears the mark.
  if (selector.options.supportsTransfer) {
    return (
      <TypedNumberRow
        number={searchText}
        checked={selector.selectedPhoneNumber === searchText}
        onPress={selector.handlePhoneNumberSelection}
      />
    );
  }
  const { completeNumberToInvite, phoneNumber } = selectPeopleMessages;
  return (
    <BottomSheetOption
      text={formatMessage(isNumberComplete ? phoneNumber : completeNumberToInvite)}
      subText={searchText}
      image={<IconAvatar size="small" randomColor={false} src={icon_phone} imageStyle={styles.phone} />}
      onPress={selector.handlePhoneNumberSelection}
    />
  );
});

const styles = StyleSheet.create({
  mail: { width: 24, height: 18, tintColor: Palette.Accent },
  phone: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});
