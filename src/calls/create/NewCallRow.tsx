/*
 * One row whose role follows the text being searched: while that text isn't numeric it offers a
 * group call, otherwise it offers to call the number and shows it beneath. As an observer it
 * changes over while the user types.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { isCompleteNumber } from '../../people/phones/phoneNumberHelpers';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { Palette } from '../../ui/tokens/Palette';
import { CallIcon } from '../options/CallIcon';
import type { CreateCallScreenModel } from './CreateCallScreenModel';
import { createCallMessages } from './texts';

/** Calls the number that is typed, or begins a group call. */
export const NewCallRow = observer(({ screen }: { screen: CreateCallScreenModel }) => {
  const { formatMessage } = useIntl();
  const { callNumber, completeNumberToCall, newGroupCallButton } = createCallMessages;
  const image = <CallIcon color={Palette.Accent} />;
  if (!screen.isNumeric) {
    return (
      <BottomSheetOption
        text={formatMessage(newGroupCallButton)}
        image={image}
        onPress={screen.onNewGroupCallPress}
      />
    );
  }
  // An incomplete number keeps the row in place, with another text and no press handler, so a
  // press can't start a call until isCompleteNumber accepts the text.
  const isComplete = isCompleteNumber(screen.textToSearch);
  return (
    <BottomSheetOption
      text={formatMessage(isComplete ? callNumber : completeNumberToCall)}
      subText={screen.textToSearch}
      image={image}
      onPress={isComplete ? screen.onEnteredPhoneNumberPress : undefined}
    />
  );
});
