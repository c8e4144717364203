/*
 * Draws a picture scaled to the room beside it, and hands over to other components when it can't.
 * The order of the checks matters: without an address, or during a resend, the placeholder comes
 * first, and only then does a file without dimensions become a `FileMessage` card. So a picture
 * without an address gets the placeholder even after a timeout, unlike in `FileMessage`.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Image, StyleSheet } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { decodeFileName } from '../../messaging/files/decodeFileName';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { openUrl } from '../../platform/links/openUrl';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { FileMessage, type FileMessageProps } from './FileMessage';
import { FilePlaceholder } from './FilePlaceholder';

/** The width of the margins and the avatar beside a message. */
const ROOM_BESIDE = 104;

/** A message that is a picture; a tap opens it in its full size. */
export const ImageMessage = observer((props: FileMessageProps) => {
  const { ack, author, fileReference } = props;
  // The frame's width changes when the phone is turned, and the picture is then scaled anew.
  const { width } = useSafeAreaFrame();
  const [isLoaded, setIsLoaded] = useState(false);
  const { url, name, imageDimensions, previewData } = fileReference;
  if (!url || ack === AckStatus.RESEND) {
    return <FilePlaceholder {...props} />;
  }
  if (!imageDimensions) {
    return <FileMessage {...props} />;
  }
  // A preview brings its own address and size, so the scale must be taken from `source` and not
  // from `imageDimensions`.
  const source = previewData ?? { url, ...imageDimensions };
  // The 1 keeps small pictures from being enlarged. In a frame of 375, a width of 592 gives
  // 271/592, and a width of 200 stays at 1.
  const scale = Math.min(1, (width - ROOM_BESIDE) / source.width);
  // The tap opens `url`, the full picture, even if `source` is the preview. The size is set before
  // the picture has loaded, so the messages around it don't move when it appears.
  return (
    <PlatformTouchable
      accessibilityRole="link"
      accessibilityLabel={[author, decodeFileName(name)].filter(Boolean).join(', ')}
      onPress={() => openUrl(url)}
    >
      <Image
        source={{ uri: source.url }}
        onLoad={() => setIsLoaded(true)}
        style={[
          styles.image,
          !isLoaded && styles.loading,
          { width: source.width * scale, height: source.height * scale },
        ]}
      />
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  image: { borderRadius: 6 },
  loading: { backgroundColor: Palette.LightGrey },
});
