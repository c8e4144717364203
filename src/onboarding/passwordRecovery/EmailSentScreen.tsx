import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { TextWithLink } from '../TextWithLink';
import { EmailSentScreenModel } from './EmailSentScreenModel';
import { passwordRecoveryMessages } from './texts';

export const EmailSentScreen = observer(() => {
  const step = useScreenModel(() => new EmailSentScreenModel());
  const { formatMessage } = useIntl();

  return (
    <FormScrollContainer>
      <ScreenTitle
        title={formatMessage(passwordRecoveryMessages.emailSentTitle)}
        subtitle={formatMessage(passwordRecoveryMessages.emailSentSubtitle)}
      />
      <ScreenContainer style={styles.controls}>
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
      </ScreenContainer>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  controls: {
    flexGrow: 1,
    justifyContent: 'flex-end',
    paddingHorizontal: PAGE_MARGIN,
    paddingVertical: 8,
    gap: 8,
  },
});
