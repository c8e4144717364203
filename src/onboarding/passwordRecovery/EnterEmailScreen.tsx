import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { QuestionForm } from '../QuestionForm';
import { StepHeader } from '../StepHeader';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { passwordRecoveryMessages } from './texts';

export const EnterEmailScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new EnterEmailScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer header={<StepHeader onBack={step.goBack} inProgress={step.submitInProgress} />}>
      <QuestionForm
        title={formatMessage(passwordRecoveryMessages.emailTitle)}
        subtitle={formatMessage(passwordRecoveryMessages.emailSubtitle)}
        placeholder={formatMessage(passwordRecoveryMessages.emailPlaceholder)}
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
