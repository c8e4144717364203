/*
 * Draws one way of getting a new password as a row that can be pressed: an icon, the name of the
 * way, and the partly hidden address or number. It keeps no state; a press goes straight to
 * onMethodSelected, which gets no arguments, so the caller has to know which row it belongs to.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_blue_mail, icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { RESET_PASSWORD_METHOD } from './resetPasswordMethod';
import { passwordRecoveryMessages } from './texts';

interface ResetMethodRowProps {
  type: string;
  /** The address or number, with parts hidden. */
  value: string;
  onMethodSelected: () => void;
}

export function ResetMethodRow({ type, value, onMethodSelected }: ResetMethodRowProps) {
  const { formatMessage } = useIntl();
  // This one comparison decides both the icon and the text, so they cannot disagree. A type other
  // than 'mobile', even an unknown one, gets the mail icon and the text for e-mail.
  const isMobile = type === RESET_PASSWORD_METHOD.MOBILE;
  return (
    <PlatformTouchable onPress={onMethodSelected}>
      <View style={styles.row}>
        <PictureView src={isMobile ? icon_phone : icon_blue_mail} style={styles.icon} />
        <View style={styles.texts}>
          <Text style={styles.method}>
            {formatMessage(isMobile ? passwordRecoveryMessages.mobile : passwordRecoveryMessages.email)}
          </Text>
          <Text style={Typography.Regular1}>{value}</Text>
        </View>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: PAGE_MARGIN,
    paddingVertical: 16,
    gap: 16,
  },
  icon: { width: 24, height: 24, tintColor: Palette.Accent },
  texts: { flex: 1, gap: 2 },
  method: { ...Typography.MediumSmall2, color: Palette.DarkGrey },
});
