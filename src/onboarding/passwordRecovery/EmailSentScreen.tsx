import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { TextWithLink } from '../TextWithLink';
import { EmailSentScreenModel } from './EmailSentScreenModel';
import { passwordRecoveryMessages } from './texts';

export const EmailSentScreen = observer(() => {
  const step = useScreenModel(() => new EmailSentScreenModel());
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer>
      <ScreenContainer style={styles.column}>
        <ScreenTitle
          title={formatMessage(passwordRecoveryMessages.emailSentTitle)}
          subtitle={formatMessage(passwordRecoveryMessages.emailSentSubtitle)}
        />
        <View style={styles.controls}>
          <Button
            title={formatMessage(passwordRecoveryMessages.goToLogin)}
            componentStyle="success"
            onPress={step.onGoToLoginButtonClick}
          />
          <TextWithLink
            text={formatMessage(passwordRecoveryMessages.notReceived)}
            link={formatMessage(passwordRecoveryMessages.sendAgain)}
            inProgress={step.sendAgainInProgress}
            onPress={step.onSendAgainButtonClick}
          />
        </View>
      </ScreenContainer>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  column: {
    flex: 1,
    justifyContent: 'space-between',
    paddingHorizontal: 24,
    paddingTop: 16,
    paddingBottom: 8,
    gap: 24,
  },
  controls: { gap: 8 },
});
