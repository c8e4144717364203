import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Typography } from '../../ui/tokens/Typography';
import { StepHeader } from '../StepHeader';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { signupEmailMessages } from './texts';

export const EnterEmailScreen = observer(() => {
  const step = useScreenModel(() => new EnterEmailScreenModel());
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      header={<StepHeader inProgress={step.submitInProgress} />}
      validationLayout={
        <ValidationPopup error={step.validationError} onClose={step.onValidationErrorMessageClose} />
      }
    >
      <View style={styles.form}>
        <ScreenTitle title={formatMessage(signupEmailMessages.title)} />
        <ValidatedTextInput
          placeholder={formatMessage(signupEmailMessages.placeholder)}
          value={step.email}
          valid={step.emailValid}
          onChangeText={step.onChangeText}
          onSubmitEditing={step.onSubmit}
          submitBehavior="submit"
          returnKeyType="done"
          keyboardType="email-address"
          autoCapitalize="none"
          autoComplete="email"
          autoFocus
          textStyle={Typography.Heading4}
        />
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  form: { paddingHorizontal: 24, paddingTop: 16, paddingBottom: 24, gap: 32 },
});
