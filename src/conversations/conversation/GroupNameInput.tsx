import { useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_close_small } from '../../ui/images/icons';
import { browserField } from '../../ui/inputs/browserField';
import { fieldColors } from '../../ui/inputs/fieldColors';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface GroupNameInputProps extends TextInputProps {
  /** Called when the field loses the focus, also with an empty text. */
  onSubmit: (name: string) => void;
  onReject: () => void;
}

/** Asks for the name of a group that has none. */
export function GroupNameInput({ onSubmit, onReject, style, ...field }: GroupNameInputProps) {
  const { formatMessage } = useIntl();
  const [text, setText] = useState('');
  const isRejecting = useRef(false);

  return (
    <View style={styles.row}>
      <TextInput
        value={text}
        onChangeText={setText}
        onFocus={() => {
          isRejecting.current = false;
        }}
        onBlur={() => !isRejecting.current && onSubmit(text)}
        autoCorrect={false}
        autoCapitalize="sentences"
        returnKeyType="done"
        submitBehavior="blurAndSubmit"
        {...fieldColors}
        accessibilityLabel={field.placeholder}
        style={[styles.field, style]}
        {...field}
      />
      <View
        // In the browser pressing the close icon takes the focus from the field, which would submit the name before the
        // press is handled.
        onStartShouldSetResponderCapture={() => {
          isRejecting.current = true;
          return false;
        }}
      >
        <IconButton
          src={icon_close_small}
          onPress={onReject}
          accessibilityLabel={formatMessage(commonMessages.close)}
          imageStyle={styles.close}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  field: { ...Typography.Regular2, ...browserField, flex: 1, minWidth: 0, height: 44, marginHorizontal: 16 },
  close: { width: 16, height: 16, tintColor: Palette.DarkBlue },
});
