import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

export interface VideoViewProps {
  stream: MediaStream | undefined;
  /** Whether the picture fills the view and loses its edges, or is seen whole. */
  fit: 'cover' | 'contain';
  /** As people know themselves. */
  mirrored?: boolean;
  /** It lies over another one. */
  onTop?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** What a camera sees, here or on the other side. Without a stream it is empty. */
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
