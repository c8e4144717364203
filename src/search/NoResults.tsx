/*
 * Shows a centred text and one button in place of results. Whether `retry` is given decides the
 * text, the button's title and its action together; when it is given, `onPress` isn't used.
 */
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../app/language/commonMessages';
import { Button } from '../ui/buttons/Button';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { globalSearchMessages } from './texts';

/**
 * `retry` is also the only sign of failure, so a caller has to leave it undefined after a search
 * that succeeded. Otherwise an empty result would read as an error, and its button would repeat
 * the search instead of leading to another text.
 */
interface NoResultsProps {
  /** Lets the user try another text. */
  onPress: () => void;
  /** Repeats a search that has failed. */
  retry: (() => void) | undefined;
}

/** Shown when nothing was found, or the search has failed. */
export function NoResults({ onPress, retry }: NoResultsProps) {
  const { formatMessage } = useIntl();
  const { noResultsFound, tryAgain, tryDifferentSearch } = globalSearchMessages;
  return (
    <View style={styles.box}>
      <Text style={styles.text}>
        {formatMessage(retry ? commonMessages.errorMessageApi : noResultsFound)}
      </Text>
      <Button
        title={formatMessage(retry ? tryAgain : tryDifferentSearch)}
        onPress={retry ?? onPress}
        textStyle={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', marginTop: 50, paddingHorizontal: 24 },
  text: { ...Typography.Regular1, color: Palette.DarkGrey, textAlign: 'center' },
  button: { ...Typography.Regular1, color: Palette.Accent },
});
