/*
 * Fills its place with a tinted picture, a translated message and one button. It loads nothing and
 * keeps no state: a press only calls `onButtonPress`, and the parent decides what follows and when
 * this view goes away.
 */
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Button } from '../buttons/Button';
import { image_robot } from '../images/icons';
import { PictureView } from '../images/Picture';
import { errorViewTexts } from '../texts';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** Shown when the messages of a conversation, or a whole screen, have failed to load. */
export function ConversationErrorView({ onButtonPress }: { onButtonPress: () => void }) {
  const { formatMessage } = useIntl();
  return (
    <ScrollView style={styles.view} contentContainerStyle={styles.content}>
      <PictureView src={image_robot} style={styles.picture} />
      <Text style={styles.text}>{formatMessage(errorViewTexts.text)}</Text>
      <View style={styles.buttonPlace}>
        <Button
          componentStyle="success"
          title={formatMessage(errorViewTexts.button)}
          onPress={onButtonPress}
          style={styles.button}
        />
      </View>
    </ScrollView>
  );
}

/**
 * `flexGrow` in `content` lets it fill a tall screen, so that it is centred there, and still
 * outgrow a low one and scroll. `buttonPlace` stretches against the centring, which gives the
 * button the full width less the padding of 24 at both sides.
 */
const styles = StyleSheet.create({
  view: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  picture: { width: 255, height: 214, tintColor: Palette.VeryLightGrey },
  text: {
    ...Typography.Heading2,
    fontSize: 24,
    color: Palette.VeryLightGrey,
    textAlign: 'center',
    marginTop: 32,
    marginBottom: 24,
  },
  buttonPlace: { alignSelf: 'stretch' },
  button: { height: 40 },
});
