/*
 * Draws the password fields and rates the new password at each change of its text. The parent owns
 * the texts: they come in as props and go back through the callbacks. The form itself keeps just
 * the text typed last with its strength, which serves both to notice a change of validity and to
 * choose the verdict below the field. PasswordField draws each of the fields, with or without such
 * a verdict.
 */
import { useRef, useState } from 'react';
import { type MessageDescriptor, useIntl } from 'react-intl';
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

interface Verdict {
  message: MessageDescriptor;
  color: string;
}

/**
 * The Record type demands an entry for each strength, so a new one cannot be added without a text
 * and a color. Weak is as red as invalid, yet it counts as valid in onNewPasswordChangeText.
 */
const verdicts: Record<PasswordStrength, Verdict> = {
  [PASSWORD_STRENGTH.INVALID]: { message: passwordFormMessages.invalid, color: Palette.AlertRed },
  [PASSWORD_STRENGTH.WEAK]: { message: passwordFormMessages.weak, color: Palette.AlertRed },
  [PASSWORD_STRENGTH.GOOD]: { message: passwordFormMessages.good, color: Palette.Orange },
  [PASSWORD_STRENGTH.STRONG]: { message: passwordFormMessages.strong, color: Palette.Accent },
};

const mismatch: Verdict = { message: passwordFormMessages.mismatch, color: Palette.AlertRed };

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
  // Undefined until something is typed, so a password that the parent fills in at the start has no
  // rating.
  const [rated, setRated] = useState<{ password: string; strength: PasswordStrength }>();
  const newField = useRef<TextField>(null);
  const confirmationField = useRef<TextField>(null);

  const onNewPasswordChangeText = (password: string) => {
    const strength = scorePassword(password);
    const isValid = strength !== PASSWORD_STRENGTH.INVALID;
    // The first change is reported whatever the result, since the parent has heard nothing yet.
    // After that, going from 'abcde' to 'abcdef' reports true, and going on to 'abcdefg' reports
    // nothing. The comparison is with the text typed last, so a parent that empties the field by
    // itself gets no call.
    if (!rated || isValid !== (rated.strength !== PASSWORD_STRENGTH.INVALID)) {
      onPasswordValidChange(isValid);
    }
    setRated({ password, strength });
    onPasswordChange(password);
  };

  // While either field is empty there is nothing to compare, so no mismatch shows before the
  // confirmation is begun.
  const isMismatch = newPassword !== '' && confirmNewPassword !== '' && newPassword !== confirmNewPassword;
  return (
    <View style={styles.column}>
      {requireOldPassword && (
        <PasswordField
          placeholder={formatMessage(passwordFormMessages.oldPassword)}
          value={oldPassword}
          onChangeText={onOldPasswordChange}
          nextField={newField}
          autoComplete="current-password"
        />
      )}
      <PasswordField
        ref={newField}
        placeholder={formatMessage(passwordFormMessages.newPassword)}
        value={newPassword}
        onChangeText={onNewPasswordChangeText}
        nextField={confirmationField}
        autoComplete="new-password"
        // The field may have been emptied since.
        verdict={rated?.password === newPassword ? verdicts[rated.strength] : undefined}
      />
      <PasswordField
        ref={confirmationField}
        placeholder={formatMessage(passwordFormMessages.confirmNewPassword)}
        value={confirmNewPassword}
        onChangeText={onConfirmNewPasswordChange}
        returnKeyType="done"
        autoComplete="new-password"
        verdict={isMismatch ? mismatch : undefined}
      />
    </View>
  );
}

/**
 * Callers cannot set valid, which PasswordField fixes: what is wrong with a password is said by
 * the verdict instead.
 */
interface PasswordFieldProps extends Omit<ValidatedTextInputProps, 'valid'> {
  /** Stands below the field. */
  verdict?: Verdict;
}

/**
 * The remaining props are spread last, so a caller can replace the defaults before them, such as
 * autoCapitalize.
 */
function PasswordField({ verdict, ...field }: PasswordFieldProps) {
  const { formatMessage } = useIntl();
  return (
    <View>
      <ValidatedTextInput valid secureTextEntry autoCapitalize="none" {...field} />
      {verdict && (
        <Text style={[styles.verdict, { color: verdict.color }]}>{formatMessage(verdict.message)}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 16 },
  verdict: { ...Typography.MediumSmall1, marginTop: 6 },
});
