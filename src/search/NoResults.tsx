import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../ui/buttons/Button';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { globalSearchMessages } from './texts';

/** Stands where nothing was found; `onPress` leads back to another try. */
export function NoResults({ onPress }: { onPress: () => void }) {
  const { formatMessage } = useIntl();
  return (
    <View style={styles.box}>
      <Text style={styles.text}>{formatMessage(globalSearchMessages.noResultsFound)}</Text>
      <Button
        title={formatMessage(globalSearchMessages.tryDifferentSearch)}
        onPress={onPress}
        textStyle={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', marginTop: 50 },
  text: { ...Typography.Regular1, color: Palette.DarkGrey },
  button: { ...Typography.Regular1, color: Palette.Accent },
});
