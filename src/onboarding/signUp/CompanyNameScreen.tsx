import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ValidationPopup } from '../../ui/inputs/ValidationPopup';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Typography } from '../../ui/tokens/Typography';
import { CompanyNameScreenModel } from './CompanyNameScreenModel';
import { signupCompanyMessages } from './texts';

export const CompanyNameScreen = observer(({ navigation }: ScreenProps) => {
  const step = useScreenModel(() => new CompanyNameScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer
      validationLayout={<ValidationPopup error={step.error} onClose={step.onErrorMessageClose} />}
    >
      <View style={styles.form}>
        <ScreenTitle title={formatMessage(signupCompanyMessages.title)} />
        <ValidatedTextInput
          placeholder={formatMessage(signupCompanyMessages.placeholder)}
          value={step.companyName}
          valid
          onChangeText={step.onChangeText}
          onSubmitEditing={step.onSubmit}
          submitBehavior="submit"
          returnKeyType="done"
          autoCapitalize="words"
          autoComplete="organization"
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
