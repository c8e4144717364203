import { useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import type { TextField, ValidatedTextInputProps } from '../../ui/inputs/ValidatedTextInput';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { PASSWORD_STRENGTH, type PasswordStrength, scorePassword } from './passwordStrength';
import { passwordFormMessages } from './texts';

interface NewPasswordFormProps {
  oldPassword?: string;
  newPassword: string;
  confirmNewPassword: string;
  requireOldPassword?: boolean;
  onOldPasswordChange?: (password: string) => void;
  onPasswordChange: (password: string) => void;
  onConfirmNewPasswordChange: (password: string) => void;
  /** Whether the new password may be taken; told before the password itself, and only when that changes. */
  onPasswordValidChange?: (isValid: boolean) => void;
}

const doNothing = () => {};

const verdicts = {
  [PASSWORD_STRENGTH.INVALID]: { message: passwordFormMessages.invalid, color: Palette.AlertRed },
  [PASSWORD_STRENGTH.WEAK]: { message: passwordFormMessages.weak, color: Palette.AlertRed },
  [PASSWORD_STRENGTH.GOOD]: { message: passwordFormMessages.good, color: Palette.Orange },
  [PASSWORD_STRENGTH.STRONG]: { message: passwordFormMessages.strong, color: Palette.Accent },
};

/** Takes a new password twice, and rates it while it is typed. */
export function NewPasswordForm({
  oldPassword = '',
  newPassword,
  confirmNewPassword,
  requireOldPassword = false,
  onOldPasswordChange = doNothing,
  onPasswordChange,
  onConfirmNewPasswordChange,
  onPasswordValidChange = doNothing,
}: NewPasswordFormProps) {
  const { formatMessage } = useIntl();
  const [strength, setStrength] = useState<PasswordStrength>();
  const newField = useRef<TextField>(null);
  const confirmationField = useRef<TextField>(null);

  const onNewPasswordChangeText = (password: string) => {
    const next = scorePassword(password);
    const isValid = next !== PASSWORD_STRENGTH.INVALID;
    if (strength === undefined || isValid !== (strength !== PASSWORD_STRENGTH.INVALID)) {
      onPasswordValidChange(isValid);
    }
    setStrength(next);
    onPasswordChange(password);
  };

  const verdict = strength && verdicts[strength];
  const isMismatch = newPassword !== '' && confirmNewPassword !== '' && newPassword !== confirmNewPassword;
  return (
    <View style={styles.column}>
      {requireOldPassword && (
        <PasswordField
          placeholder={formatMessage(passwordFormMessages.oldPassword)}
          value={oldPassword}
          onChangeText={onOldPasswordChange}
          onSubmitEditing={() => newField.current?.focus()}
          submitBehavior="submit"
          returnKeyType="next"
          autoComplete="current-password"
        />
      )}
      <View>
        <PasswordField
          ref={newField}
          placeholder={formatMessage(passwordFormMessages.newPassword)}
          value={newPassword}
          onChangeText={onNewPasswordChangeText}
          onSubmitEditing={() => confirmationField.current?.focus()}
          submitBehavior="submit"
          returnKeyType="next"
          autoComplete="new-password"
        />
        {verdict && (
          <Text style={[styles.label, { color: verdict.color }]}>{formatMessage(verdict.message)}</Text>
        )}
      </View>
      <View>
        <PasswordField
          ref={confirmationField}
          placeholder={formatMessage(passwordFormMessages.confirmNewPassword)}
          value={confirmNewPassword}
          onChangeText={onConfirmNewPasswordChange}
          returnKeyType="done"
          autoComplete="new-password"
        />
        {isMismatch && (
          <Text style={[styles.label, styles.mismatch]}>{formatMessage(passwordFormMessages.mismatch)}</Text>
        )}
      </View>
    </View>
  );
}

function PasswordField(props: Omit<ValidatedTextInputProps, 'valid'>) {
  return <ValidatedTextInput valid secureTextEntry autoCapitalize="none" {...props} />;
}

const styles = StyleSheet.create({
  column: { gap: 16 },
  label: { ...Typography.MediumSmall1, marginTop: 6 },
  mismatch: { color: Palette.AlertRed },
});
