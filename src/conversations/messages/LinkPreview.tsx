/*
 * Draws the card of one linked page from its Open Graph data, and opens the page on a tap. A card
 * needs a title or a picture; a picture that fails to load is taken away, and the card goes with
 * it if there is no title.
 */
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { addressToOpen, type OpenGraphData } from '../../messaging/linkPreviews/openGraphStore';
import { openUrl } from '../../platform/links/openUrl';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

/** Title, description and picture of a linked page. */
export function LinkPreview({ ogData }: { ogData: OpenGraphData }) {
  const { 'og:title': title, 'og:description': description, 'og:image': image } = ogData;
  // Set from the first data and afterwards only turned off, so a component must keep to one page.
  // `TextMessage` does so, as its list of previews doesn't change once it is there.
  const [displayImage, setDisplayImage] = useState(!!image);
  // A description alone is not enough. This is checked again after a failed picture, so a card may
  // vanish after it was shown.
  if (!title && !displayImage) {
    return null;
  }
  // There may be no address to open, and a tap then does nothing.
  const address = addressToOpen(ogData);
  // The `!!` keeps an empty description from becoming bare text in a `View`, which React Native
  // doesn't allow.
  return (
    <PlatformTouchable
      accessibilityRole="link"
      onPress={() => address && openUrl(address)}
      style={styles.place}
    >
      <View style={styles.card}>
        {displayImage && (
          <Image
            source={{ uri: image }}
            resizeMode="contain"
            // Pages offer pictures of any size, which Android would otherwise keep in memory at full size.
            resizeMethod="resize"
            onError={() => setDisplayImage(false)}
            style={styles.image}
          />
        )}
        <View style={styles.texts}>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          {!!description && <Text style={styles.description}>{description}</Text>}
        </View>
      </View>
    </PlatformTouchable>
  );
}

/**
 * The picture has a fixed size, and `flex: 1` gives the texts the rest of the row, in which the
 * description wraps.
 */
const styles = StyleSheet.create({
  place: { alignSelf: 'stretch' },
  card: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    marginTop: 2,
    padding: 16,
    borderWidth: 1,
    borderColor: Palette.MidGrey,
    borderRadius: 6,
  },
  image: { width: 56, height: 56, marginRight: 16 },
  texts: { flex: 1 },
  title: { ...Typography.Regular1, textAlign: 'left' },
  description: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'left' },
});
