/*
 * Draws the single question for the company's name and leaves its state and rules to the model.
 * Typed text goes to the model and comes back as `value`, while a rejected name shows up in the
 * popup rather than on the field, which is why `valid` is constant. Submitting from the keyboard
 * is the trigger for saving here, and `showWork` receives the promise of that save.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { showWork } from '../../ui/work/work';
import { QuestionForm } from '../QuestionForm';
import { CompanyNameScreenModel } from './CompanyNameScreenModel';
import { signupCompanyMessages } from './texts';

export const CompanyNameScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new CompanyNameScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      validationLayout={<ValidationPopup error={step.error} onClose={step.onErrorMessageClose} />}
    >
      <QuestionForm
        title={formatMessage(signupCompanyMessages.title)}
        placeholder={formatMessage(signupCompanyMessages.placeholder)}
        value={step.companyName}
        valid
        onChangeText={step.onChangeText}
        onSubmitEditing={() => showWork(step.onSubmit())}
        autoCapitalize="words"
        autoComplete="organization"
      />
    </FormScrollContainer>
  );
});
