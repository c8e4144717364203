import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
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
          <View style={styles.again}>
            <Text style={styles.notReceived}>{formatMessage(passwordRecoveryMessages.notReceived)}</Text>
            <Button
              title={formatMessage(passwordRecoveryMessages.sendAgain)}
              loading={step.sendAgainInProgress}
              loadingInColor
              onPress={step.onSendAgainButtonClick}
              style={styles.sendAgain}
              textStyle={styles.sendAgainText}
            />
          </View>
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
  again: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  notReceived: { ...Typography.MediumSmall2, color: Palette.DarkGrey },
  sendAgain: { height: TOUCH_SIZE, minWidth: 90 },
  sendAgainText: { ...Typography.MediumSmall1, color: Palette.Accent },
});
