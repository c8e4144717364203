import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { StepHeader } from '../StepHeader';
import { PinCodeInput } from './PinCodeInput';
import { PinVerificationScreenModel } from './PinVerificationScreenModel';
import { pinMessages } from './texts';

const withoutTexts = {};

export const PinVerificationScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new PinVerificationScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      header={<StepHeader onBack={step.onBackClick} inProgress={step.submitInProgress} />}
      validationLayout={
        <ValidationPopup
          error={step.error ? withoutTexts : undefined}
          body={
            <View style={styles.invalid}>
              <Text style={styles.invalidText}>{formatMessage(pinMessages.pinInvalidTitle)}</Text>
              <Button
                title={formatMessage(pinMessages.pinInvalidButton)}
                onPress={step.onSubmit}
                style={styles.link}
                textStyle={styles.linkText}
              />
            </View>
          }
        />
      }
    >
      <View style={styles.form}>
        <ScreenTitle
          title={formatMessage(step.purpose.title)}
          subtitle={formatMessage(step.purpose.subtitle)}
        />
        <PinCodeInput
          pin={step.pin}
          error={step.error}
          success={step.success}
          onChangePIN={step.onChangePIN}
          onSubmit={step.onSubmit}
        />
        <View style={styles.again}>
          <Text style={styles.notReceived}>{formatMessage(pinMessages.notReceivedTitle)}</Text>
          <Button
            title={formatMessage(pinMessages.notReceivedButton)}
            loading={step.sendAgainInProgress}
            loadingInColor
            onPress={step.onSendAgainButtonClick}
            style={styles.link}
            textStyle={styles.linkText}
          />
        </View>
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  form: { paddingHorizontal: 24, paddingTop: 16, paddingBottom: 24, gap: 32 },
  again: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  notReceived: { ...Typography.MediumSmall2, color: Palette.DarkGrey },
  link: { height: TOUCH_SIZE, minWidth: 90 },
  linkText: { ...Typography.MediumSmall1, color: Palette.Accent },
  // The button is as high as the strip itself.
  invalid: { flexDirection: 'row', alignItems: 'center', marginVertical: -12 },
  invalidText: { ...Typography.Small1, fontSize: 14, color: Palette.AlertRed },
});
