/*
 * Shows a text on one line beside a button that puts it on the clipboard and then confirms this
 * with a notification.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { clipboard } from '../../platform/device/clipboard';
import { Button } from '../../ui/buttons/Button';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { inputWithActionButtonMessages as messages } from './texts';

/** A read-only text with a button that copies it. */
export function InputWithActionButton({ text = '' }: { text?: string }) {
  const { formatMessage } = useIntl();
  const copy = async () => {
    await clipboard.copy(text);
    // Reached only after copying has succeeded, as an error above would end the function. The
    // stores are taken from the class because this component has no model of its own.
    StoreAwareModel.stores.notificationsStore.addTextNotification(formatMessage(messages.copiedToClipboard));
  };
  return (
    <View style={styles.frame}>
      <Text style={styles.text} numberOfLines={1}>
        {text}
      </Text>
      <Button
        title={formatMessage(messages.copy)}
        onPress={copy}
        style={styles.button}
        textStyle={styles.copy}
      />
    </View>
  );
}

/**
 * The text takes the width that the button leaves. A long one is cut off on the screen, yet copied
 * in full.
 */
const styles = StyleSheet.create({
  frame: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 60,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: Palette.Geyser,
  },
  text: { ...Typography.Regular1, flex: 1, paddingLeft: 16 },
  button: { minWidth: 85, paddingHorizontal: 8 },
  copy: { color: Palette.Accent },
});
