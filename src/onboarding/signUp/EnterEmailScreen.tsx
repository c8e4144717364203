/*
 * Draws the question for an e-mail address and passes typing and submitting to the model. The
 * field shows two kinds of feedback: `emailValid` marks it while the person types, and
 * `validationError` opens the popup after a submit. While the account is being created, the header
 * shows progress.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { QuestionForm } from '../QuestionForm';
import { StepHeader } from '../StepHeader';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { signupEmailMessages } from './texts';

export const EnterEmailScreen = observer(() => {
  // The model takes no navigation, since leaving this screen is up to `finishSignup`.
  const step = useScreenModel(() => new EnterEmailScreenModel());
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      header={<StepHeader inProgress={step.submitInProgress} />}
      validationLayout={
        <ValidationPopup error={step.validationError} onClose={step.onValidationErrorMessageClose} />
      }
    >
      <QuestionForm
        title={formatMessage(signupEmailMessages.title)}
        placeholder={formatMessage(signupEmailMessages.placeholder)}
        value={step.email}
        valid={step.emailValid}
        onChangeText={step.onChangeText}
        onSubmitEditing={step.onSubmit}
        keyboardType="email-address"
        autoCapitalize="none"
        autoComplete="email"
      />
    </FormScrollContainer>
  );
});
