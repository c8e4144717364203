/*
 * Renders the sheet of call options and the two questions that can take its place: one about a
 * different SIM country, one about leaving the active call. Opening it triggers the model, which
 * resets its state and loads prices; the sheet then maps the model's options to rows. A press goes
 * back into the model, which changes the observed state, starts a call or asks to close. While a
 * question is open, isSheetVisible is false, so sheet and question don't overlap.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useIntl } from 'react-intl';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { Palette } from '../../ui/tokens/Palette';
import { CALL_MODES } from '../callConstants';
import { ActiveCallDialog } from './ActiveCallDialog';
import { CallIcon } from './CallIcon';
import { type CallOption, CallOptionsModel, type CallOptionsProps } from './CallOptionsModel';
import { callOptionsMessages } from './texts';

/** The sheet from which one person or number is called. It stays mounted and is shown by `visible`. */
export const CallOptionsDialog = observer((props: CallOptionsProps) => {
  const { formatMessage } = useIntl();
  // Created once and kept across openings, so callOptionsTriggered() has to clear what the last
  // opening left.
  const [options] = useState(() => new CallOptionsModel(props));
  // The model's callbacks read props when they run, so each rendering hands over the latest ones.
  options.props = props;
  const { visible = false } = props;
  // Depends on visible rather than on the person or number: a new rendering of an open sheet
  // doesn't reset it or ask for prices again.
  useEffect(() => {
    if (visible) {
      options.callOptionsTriggered();
    }
  }, [visible, options]);

  const callType = useCallType();
  const { callName } = options;
  const mainTitle = callName
    ? formatMessage(callOptionsMessages.mainTitle, { name: callName })
    : formatMessage(callOptionsMessages.freeCallTitle);
  // The short view is titled by who is called, the longer ones by the way of calling, which
  // showDetails flips.
  const title = options.shortOptionsVisible
    ? mainTitle
    : options.currentCallMode === CALL_MODES.MOBILE
      ? formatMessage(callOptionsMessages.mobileTitle, { callType })
      : formatMessage(callOptionsMessages.internetTitle);

  return (
    <>
      <ModalDialog
        bottomSheet
        name="new-call-options"
        visible={options.isSheetVisible}
        title={title}
        progress={options.loading}
        bottomSheetOptions={options.options.map((option) => (
          <Option
            key={typeof option === 'string' ? option : option.number}
            option={option}
            options={options}
          />
        ))}
        onClose={options.closeDialog}
        onHide={options.onCallOptionsHide}
      />
      <ModalDialog
        name="call-different-sim-country"
        visible={visible && options.differentSimCountryDialogVisible}
        body={formatMessage(callOptionsMessages.differentSimCountryBody)}
        buttons={[
          { id: 1, text: formatMessage(commonMessages.cancel), callback: options.closeDialog },
          {
            id: 2,
            text: formatMessage(commonMessages.continue),
            callback: options.continueDifferentSimCountry,
          },
        ]}
        onClose={options.closeDialog}
      />
      <ActiveCallDialog guard={options.guard} onClose={options.closeDialog} />
    </>
  );
});

/** The way in which the user calls over the mobile network. */
function useCallType(): string {
  const { formatMessage } = useIntl();
  // A mode other than call-back is named as call-through.
  const isCallBack = StoreAwareModel.stores.callsStore.defaultMobileCallMode === CALL_MODES.MOBILE_CALL_BACK;
  return formatMessage(isCallBack ? commonMessages.callBackOption : commonMessages.callThruOption);
}

interface OptionProps {
  option: CallOption;
  options: CallOptionsModel;
}

const Option = observer(({ option, options }: OptionProps) => {
  const { formatMessage } = useIntl();
  const callType = useCallType();
  // The row 'call-options-details' leads to the other way of calling, so it is labelled with the
  // opposite of the current one: in internet mode it names call-back or call-through.
  const isInternet = options.currentCallMode === CALL_MODES.WEBRTC;
  switch (option) {
    case 'free-call':
      return (
        <BottomSheetOption
          text={formatMessage(callOptionsMessages.freeCallTitle)}
          subText={formatMessage(callOptionsMessages.freeCallBody)}
          image={<CallIcon color={Palette.Madang} />}
          onPress={options.onStartUserCall}
        />
      );
    case 'call-options-details':
      return (
        <BottomSheetOption
          expandable
          text={isInternet ? callType : formatMessage(callOptionsMessages.internetTitle)}
          subText={isInternet ? formatMessage(callOptionsMessages.mobileSubtitle) : undefined}
          image={<CallIcon />}
          onPress={options.showDetails}
        />
      );
    case 'call-show-more-options':
      return (
        <BottomSheetOption
          expandable
          text={formatMessage(callOptionsMessages.moreCallOptions)}
          image={<CallIcon />}
          onPress={options.showMoreOptions}
        />
      );
    case 'no-contact': {
      const { person } = options.props;
      const { noContactNumber, noContactPerson } = callOptionsMessages;
      // A PhoneNumberPerson stands for a bare number, so it gets the text for numbers, as does a
      // missing person.
      const isPerson = person && !(person instanceof PhoneNumberPerson);
      return <BottomSheetOption text={formatMessage(isPerson ? noContactPerson : noContactNumber)} />;
    }
    // The named options are handled above, which leaves the object with number and price.
    default:
      return (
        <BottomSheetOption
          text={option.number}
          subText={option.price}
          image={<CallIcon color={Palette.Pink} />}
          onPress={() => options.onStartPhoneCall(option.number)}
        />
      );
  }
});
