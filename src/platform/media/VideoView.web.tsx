/*
 * Shows a camera's stream in the browser's own video element, which is handed the stream through a
 * ref.
 */
import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import type { VideoViewProps } from './VideoView';

export function VideoView({ stream, fit, mirrored = false, style }: VideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  // The element exists by the time an effect runs. Null detaches the former stream, so that its
  // last picture doesn't stay.
  useEffect(() => {
    video.current!.srcObject = stream ?? null;
  }, [stream]);
  return (
    <View style={style}>
      {/* The sound is played whether or not the picture is seen. */}
      <video
        ref={video}
        autoPlay
        playsInline
        muted
        style={{
          width: '100%',
          height: '100%',
          objectFit: fit,
          transform: mirrored ? 'scaleX(-1)' : undefined,
        }}
      />
    </View>
  );
}
