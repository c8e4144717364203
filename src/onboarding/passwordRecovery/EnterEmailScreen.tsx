import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Typography } from '../../ui/tokens/Typography';
import { StepHeader } from '../StepHeader';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { passwordRecoveryMessages } from './texts';

export const EnterEmailScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new EnterEmailScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer header={<StepHeader onBack={step.onBackClick} inProgress={step.submitInProgress} />}>
      <View style={styles.form}>
        <ScreenTitle
          title={formatMessage(passwordRecoveryMessages.emailTitle)}
          subtitle={formatMessage(passwordRecoveryMessages.emailSubtitle)}
        />
        <ValidatedTextInput
          placeholder={formatMessage(passwordRecoveryMessages.emailPlaceholder)}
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
