/*
 * Shows one phone of the profile form and passes what the user does with it to the form's model.
 * The row keeps no state: it reads the label and number from the phone, and the validity from the
 * model's map.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { upperFirst } from '../../app/language/upperFirst';
import type { UserPhone } from '../../people/phones/UserPhone';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret, icon_minus } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { EditPersonDetailsScreenModel } from './EditPersonDetailsScreenModel';
import { editPersonDetailsMessages, phoneLabelMessages } from './texts';

/**
 * The phone has to be one of `profile.userPhones`, since the model removes it by identity and
 * finds its validity by id.
 */
interface PhoneFieldsProps {
  phone: UserPhone;
  profile: EditPersonDetailsScreenModel;
}

/** One of the user's phones: its label, a button that removes it, and its number. */
export const PhoneFields = observer(({ phone, profile }: PhoneFieldsProps) => {
  const { formatMessage } = useIntl();
  const label = upperFirst(phone.label);
  // The remove button is there only while there is more than one phone, so the last row can't be
  // removed from here. Validity is compared with false: a new phone has no entry yet, and
  // undefined must not mark it. A verified number can't be typed over, but its label can still be
  // changed. For screen readers, an empty label is replaced by the placeholder.
  return (
    <View>
      <View style={styles.line}>
        {profile.userPhones.length > 1 && (
          <IconButton
            src={icon_minus}
            onPress={() => profile.onPhoneRemoveClick(phone)}
            accessibilityLabel={[formatMessage(commonMessages.delete), label, phone.number].join(' ')}
            style={styles.remove}
            imageStyle={styles.minus}
          />
        )}
        <PlatformTouchable
          onPress={() => profile.onPhoneLabelClick(phone)}
          accessibilityLabel={[formatMessage(phoneLabelMessages.title), label].join(' ')}
          style={styles.labelPlace}
        >
          <View style={styles.labelButton}>
            <Text style={styles.label} numberOfLines={1}>
              {label}
            </Text>
            <PictureView src={icon_caret} style={styles.caret} />
          </View>
        </PlatformTouchable>
      </View>
      <ValidatedTextInput
        placeholder={formatMessage(editPersonDetailsMessages.placeholderPhone)}
        accessibilityLabel={label || formatMessage(editPersonDetailsMessages.placeholderPhone)}
        value={phone.number}
        valid={profile.userPhonesValid[phone.id] !== false}
        disabled={phone.isVerified}
        onChangeText={(text) => profile.onPhoneNumberChangeText(phone, text)}
        keyboardType="phone-pad"
        returnKeyType="done"
      />
    </View>
  );
});

/**
 * A long label is cut after one line. Its place, its button and its text all have `flexShrink`;
 * without that it could push the caret out of the row.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', minHeight: 32 },
  remove: { minWidth: 32, minHeight: 32, padding: 0, paddingRight: 8, marginLeft: -4 },
  minus: { width: 20, height: 20, tintColor: Palette.AlertRed },
  labelPlace: { flexShrink: 1 },
  labelButton: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 32, flexShrink: 1 },
  label: { ...Typography.Small3, color: Palette.DarkGrey, flexShrink: 1 },
  caret: { width: 14, height: 14, tintColor: Palette.DarkGrey },
});
