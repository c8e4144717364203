/*
 * Shows the screen for entering a PIN, whatever the PIN is for. The model holds the PIN and the
 * state of its requests, and the model's purpose supplies the title and subtitle. Typing,
 * submitting and asking for another PIN all go to the model, and as an observer the screen draws
 * itself again when the observed fields change.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { StepHeader } from '../StepHeader';
import { TextWithLink } from '../TextWithLink';
import { PinCodeInput } from './PinCodeInput';
import { PinVerificationScreenModel } from './PinVerificationScreenModel';
import { pinMessages } from './texts';

/**
 * Makes the popup appear without messages for single fields; what it says comes from its body. As
 * a constant it is the same object at each drawing.
 */
const withoutTexts = {};

export const PinVerificationScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new PinVerificationScreenModel(navigation));
  const { formatMessage } = useIntl();
  const firstBox = useRef<TextField>(null);
  // The request is not awaited: the model catches its failure, and sendAgainInProgress tells the
  // link how long it takes. Moving the focus does not clear the boxes, so the old PIN stays until
  // it is overwritten.
  const sendAgain = () => {
    // The new PIN is typed over the old one.
    firstBox.current?.focus();
    step.onSendAgainButtonClick();
  };
  // The popup and the announcement depend on the same flag, which typing resets. A service that
  // does not answer leaves it unset, so neither of them then blames the PIN.
  useAnnouncement(step.error ? formatMessage(pinMessages.pinInvalidTitle) : '');

  return (
    <FormScrollContainer
      header={<StepHeader onBack={step.goBack} inProgress={step.submitInProgress} />}
      validationLayout={
        <ValidationPopup
          error={step.error ? withoutTexts : undefined}
          body={
            <TextWithLink
              text={formatMessage(pinMessages.pinInvalidTitle)}
              link={formatMessage(pinMessages.pinInvalidButton)}
              onPress={step.onSubmit}
              style={styles.invalid}
              textStyle={styles.invalidText}
            />
          }
        />
      }
    >
      <ScreenTitle
        title={formatMessage(step.purpose.title)}
        subtitle={formatMessage(step.purpose.subtitle)}
      />
      <View style={styles.form}>
        <PinCodeInput
          pin={step.pin}
          error={step.error}
          success={step.success}
          onChangePIN={step.onChangePIN}
          onSubmit={step.onSubmit}
          firstBox={firstBox}
        />
        <TextWithLink
          text={formatMessage(pinMessages.notReceivedTitle)}
          link={formatMessage(pinMessages.notReceivedButton)}
          inProgress={step.sendAgainInProgress}
          onPress={sendAgain}
        />
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 16, paddingBottom: 24, gap: 32 },
  // The link is as high as the strip itself.
  invalid: { marginVertical: -12 },
  invalidText: { ...Typography.Small1, fontSize: 14, color: Palette.AlertRed },
});
