/*
 * Draws a file as a card with its extension on a folder, its name and its size, and opens its
 * address on a tap. As long as there is no address to open, or while the message is resent,
 * `FilePlaceholder` stands in and gets all the props, since it is the one that asks for the
 * address. `ImageMessage` falls back to this card for files without picture dimensions.
 */
import type { Id } from 'core-client';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { decodeFileName } from '../../messaging/files/decodeFileName';
import type { FileReference } from '../../messaging/files/FileReference';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { openUrl } from '../../platform/links/openUrl';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_folder } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { FilePlaceholder } from './FilePlaceholder';

/**
 * Shared with `ImageMessage` and `FilePlaceholder`, which pass or take these props whole. `convId`
 * and `csgId` are read only by the placeholder, for its download of the file's data, so they must
 * be handed on.
 */
export interface FileMessageProps {
  /** The author, for screen readers. */
  author?: string;
  fileReference: FileReference;
  ack?: AckStatus;
  /** The conversation that holds the message. */
  convId?: Id | undefined;
  csgId?: Id | undefined;
}

/** A message that is a file; a tap opens it. */
export const FileMessage = observer((props: FileMessageProps) => {
  const { ack, author, fileReference } = props;
  const { url, name, size, extension } = fileReference;
  // A file whose sending timed out keeps its card even without an address, so that its name can
  // still be read.
  const isUnsent = ack === AckStatus.ACKNOWLEDGE_TIME_OUT;
  // `RESEND` leads to the placeholder even if there is an address. An empty `url` does so too,
  // except after a timeout.
  if ((!url && !isUnsent) || ack === AckStatus.RESEND) {
    return <FilePlaceholder {...props} />;
  }
  // `filter(Boolean)` drops a missing author, so that the label has no stray comma: "a, 12"
  // instead of ", a, 12". The press handler checks `url` because the card of a timed-out file may
  // have none; a tap then does nothing.
  return (
    <PlatformTouchable
      accessibilityRole="link"
      accessibilityLabel={[author, decodeFileName(name), size].filter(Boolean).join(', ')}
      onPress={() => url && openUrl(url)}
      style={styles.place}
    >
      <View style={[styles.place, styles.card]}>
        <View>
          <PictureView src={icon_folder} style={styles.badge} />
          <View style={styles.extension}>
            <Text style={styles.extensionText}>{extension.slice(0, 4).toUpperCase()}</Text>
          </View>
        </View>
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={1}>
            {decodeFileName(name)}
          </Text>
          <Text style={styles.size} numberOfLines={1}>
            {size}
          </Text>
        </View>
      </View>
    </PlatformTouchable>
  );
});

/**
 * The folder gives the badge its size, as the extension is laid over it and takes no room.
 * `flexShrink` on the texts lets a long name be cut to one line within the card.
 */
const styles = StyleSheet.create({
  place: { maxWidth: '100%' },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: 16,
    borderWidth: 1,
    borderColor: Palette.MidGrey,
    borderRadius: 6,
  },
  badge: { width: 40, height: 48, tintColor: Palette.Accent },
  extension: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  // So small that four wide letters stay within the folder.
  extensionText: { ...Typography.UPPERCASE, fontSize: 9, color: Palette.Accent },
  texts: { flexShrink: 1, marginLeft: 16 },
  name: { ...Typography.Regular1, textAlign: 'left' },
  size: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'left' },
});
