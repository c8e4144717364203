import { useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { WebViewProps } from './WebView';

/** A browser only reports pages of the app's own site, such as a redirect back to it. */
export function WebView({ url, onLoadStart, renewUrl, ref }: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoaded, setIsLoaded] = useState(false);
  useImperativeHandle(ref, () => ({
    reload() {
      if (renewUrl) {
        renewUrl();
      } else if (frame.current) {
        frame.current.src = url;
      }
    },
  }));

  const onLoad = () => {
    setIsLoaded(true);
    const address = frame.current?.contentDocument?.URL;
    if (address) {
      onLoadStart?.(address);
    }
  };
  return (
    <View style={styles.view}>
      {/* A frame that goes on to another address would add a step to the browser's way back. */}
      <iframe key={url} ref={frame} src={url} title={url} onLoad={onLoad} style={{ border: 0, flex: 1 }} />
      {isLoaded ? null : <ActivityIndicator style={StyleSheet.absoluteFill} />}
    </View>
  );
}

const styles = StyleSheet.create({ view: { flex: 1 } });
