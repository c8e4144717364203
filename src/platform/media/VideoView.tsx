import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface VideoViewProps {
  stream: MediaStream | undefined;
  /** Whether the picture fills the view and is cropped, or is completely visible. */
  fit: 'cover' | 'contain';
  /** Mirrored, as people know themselves. */
  mirrored?: boolean;
  /** The view is above another video view. */
  onTop?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The picture of a camera, here or on the other side. Without a stream it is empty. */
export function VideoView({ stream, fit, mirrored = false, onTop = false, style }: VideoViewProps) {
  const { RTCView } = require('react-native-webrtc') as typeof import('react-native-webrtc');
  return (
    <View style={style}>
      <RTCView
        style={StyleSheet.absoluteFill}
        streamURL={(stream as { toURL?(): string } | undefined)?.toURL?.()}
        objectFit={fit}
        mirror={mirrored}
        zOrder={onTop ? 1 : 0}
      />
    </View>
  );
}
