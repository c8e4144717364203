/*
 * Draws a row of icon buttons for signing in through a provider, and below it a divider with the
 * caller's text between two lines. Each button only calls the handler it was given, so the sign-in
 * itself and its state belong to the caller. Google and LinkedIn are always there, while Apple and
 * Facebook depend on conditions checked at each rendering.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../app/language/commonMessages';
import { isAppleOffered } from '../app/session/socialProviders';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { IconButton } from '../ui/buttons/IconButton';
import { icon_apple, icon_facebook, icon_google, icon_linkedin } from '../ui/images/providers';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';

interface ProviderChoiceProps {
  social: {
    onGoogleClick: () => void;
    onFacebookClick: () => void;
    onLinkedinClick: () => void;
    /**
     * Without this handler there is no Apple button, even where isAppleOffered() agrees.
     */
    onAppleButtonPress?: () => void;
    appleAuthInProgres?: boolean;
  };
  /** Stands in the line that sets the form off. */
  divider: string;
}

/** The accounts elsewhere with which the person can get in, above the form that does it without one. */
export const ProviderChoice = observer(({ social, divider }: ProviderChoiceProps) => {
  const { formatMessage } = useIntl();
  // Hides Facebook's button alone; the handler has to be given all the same.
  const { integrationFacebookHidden } = StoreAwareModel.stores.appViewSettingsStore;
  return (
    <>
      <View style={styles.providers}>
        {isAppleOffered() && social.onAppleButtonPress && (
          <IconButton
            src={icon_apple}
            accessibilityLabel={formatMessage(commonMessages.apple)}
            loading={social.appleAuthInProgres}
            loadingInColor
            onPress={social.onAppleButtonPress}
            style={styles.provider}
          />
        )}
        <IconButton
          src={icon_google}
          accessibilityLabel={formatMessage(commonMessages.google)}
          onPress={social.onGoogleClick}
          style={styles.provider}
        />
        {!integrationFacebookHidden && (
          <IconButton
            src={icon_facebook}
            accessibilityLabel={formatMessage(commonMessages.facebook)}
            onPress={social.onFacebookClick}
            style={styles.provider}
          />
        )}
        <IconButton
          src={icon_linkedin}
          accessibilityLabel={formatMessage(commonMessages.linkedin)}
          onPress={social.onLinkedinClick}
          style={styles.provider}
        />
      </View>
      <View style={styles.divider}>
        <View style={styles.line} />
        <Text style={styles.or}>{divider}</Text>
        <View style={styles.line} />
      </View>
    </>
  );
});

/**
 * Each provider has flex 1, so the buttons share the width equally, however many are shown. In a
 * row 348 wide, four buttons leave 348 - 3 × 12 = 312, or 78 each, and two get (348 - 12) / 2 =
 * 168 each. The two lines of the divider grow in the same way, which keeps the text in the middle.
 */
const styles = StyleSheet.create({
  providers: { flexDirection: 'row', gap: 12 },
  provider: { flex: 1, height: 48, borderWidth: 1, borderRadius: 6, borderColor: Palette.Geyser },
  divider: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  line: { flex: 1, height: 1, backgroundColor: Palette.MidGrey },
  or: { ...Typography.Small2, color: Palette.DarkGrey },
});
