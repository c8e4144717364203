import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { StepHeader } from '../StepHeader';
import { MethodSelectionScreenModel } from './MethodSelectionScreenModel';
import { ResetMethodRow } from './ResetMethodRow';
import { passwordRecoveryMessages } from './texts';

export const MethodSelectionScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new MethodSelectionScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer header={<StepHeader onBack={step.goBack} inProgress={step.submitInProgress} />}>
      <ScreenTitle
        title={formatMessage(passwordRecoveryMessages.methodTitle)}
        subtitle={formatMessage(passwordRecoveryMessages.methodSubtitle)}
      />
      <View>
        {step.options.map(({ method, key, shown }) => (
          <ResetMethodRow
            key={key}
            type={method}
            value={shown}
            onMethodSelected={() => step.methodSelected(method, key)}
          />
        ))}
      </View>
    </FormScrollContainer>
  );
});
