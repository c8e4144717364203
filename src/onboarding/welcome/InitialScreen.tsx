/*
 * Shows somebody who is signed out the ways into the app. It formats the texts, hands taps to an
 * `InitialScreenModel` and fills the three slots of `WelcomeView`. Where Apple is offered, its
 * button comes first and sign-up is the outlined second choice; elsewhere one filled button leads
 * to sign-up. The model holds the state: the component is an observer, so a change of
 * `authorisationInProgress` renders it again and switches the Apple button's `loading`.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { isAppleOffered } from '../../app/session/socialProviders';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_apple } from '../../ui/images/providers';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { InitialScreenModel } from './InitialScreenModel';
import { welcomeMessages } from './texts';
import { WelcomeView } from './WelcomeView';

/** How many letters of the large claim a narrow phone has room for; the claim has two lines in every language. */
const LONGEST_LARGE_LINE = 18;

export const InitialScreen = observer(({ navigation }: ScreenProps) => {
  // The model's handlers are arrow functions in fields, so they keep their `this` when they are
  // passed as `onPress` below.
  const initial = useScreenModel(() => new InitialScreenModel(navigation));
  const { formatMessage } = useIntl();
  const claim = formatMessage(welcomeMessages.mainText);
  // Measures the first line only, up to the line break. "One place for your" has 18 letters, so
  // `indexOf` gives 18, which is not above the limit, and the claim stays large; a translation
  // with 19 gets the smaller size. Without a break the result is -1, and the claim stays large at
  // any length.
  const isLong = claim.indexOf('\n') > LONGEST_LARGE_LINE;

  return (
    <WelcomeView
      claim={<Text style={[styles.claim, isLong && styles.longClaim]}>{claim}</Text>}
      buttons={
        isAppleOffered() ? (
          <>
            <Button
              title={formatMessage(welcomeMessages.continueWithApple)}
              iconWithText
              iconSrc={icon_apple}
              loading={initial.authorisationInProgress}
              onPress={initial.onAppleButtonPress}
              style={[styles.button, styles.filled]}
            />
            <Button
              title={formatMessage(welcomeMessages.otherSignUpOptions)}
              onPress={initial.onSignupButtonClick}
              style={[styles.button, styles.outlined]}
              textStyle={styles.black}
            />
          </>
        ) : (
          <Button
            title={formatMessage(welcomeMessages.signupButtonText)}
            onPress={initial.onSignupButtonClick}
            style={[styles.button, styles.filled]}
            textStyle={styles.accent}
          />
        )
      }
      footer={
        <PlatformTouchable onPress={initial.onLoginButtonClick}>
          <View style={styles.signIn}>
            <Text style={styles.signInText}>
              {formatMessage(welcomeMessages.haveAnAccountText)}{' '}
              <Text style={styles.signInLink}>{formatMessage(welcomeMessages.signInText)}</Text>
            </Text>
          </View>
        </PlatformTouchable>
      }
    />
  );
});

/**
 * `longClaim` replaces nothing but the font size of `claim`, so it has to come after it in the
 * style array.
 */
const styles = StyleSheet.create({
  claim: { ...Typography.HeadingMain, color: Palette.Black, textAlign: 'center' },
  longClaim: { fontSize: Typography.Heading1.fontSize },
  button: { borderRadius: 6 },
  filled: { backgroundColor: Palette.Black },
  outlined: { borderWidth: 1, borderColor: Palette.Black },
  black: { color: Palette.Black },
  accent: { color: Palette.Accent },
  signIn: { minHeight: TOUCH_SIZE, marginTop: 4, alignItems: 'center', justifyContent: 'center' },
  signInText: { ...Typography.MediumSmall2, color: Palette.Black },
  signInLink: { ...Typography.MediumSmall3, color: Palette.Black },
});
