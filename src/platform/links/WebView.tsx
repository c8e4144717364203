import { type Ref, useImperativeHandle, useRef } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import NativeWebView from 'react-native-webview';

export interface WebViewHandle {
  reload(): void;
}

export interface WebViewProps {
  url: string;
  /** Called with the address of each page that the view goes to, in the end also of one that can't be loaded. */
  onLoadStart?: (url: string) => void;
  /** Brings a new `url`, for an address that opens once. A browser's view can only be reloaded from its beginning. */
  renewUrl?: (() => void) | undefined;
  ref?: Ref<WebViewHandle>;
}

/** Shows web pages inside the app, and until the first has loaded that it is loading. */
export function WebView({ url, onLoadStart, ref }: WebViewProps) {
  const view = useRef<NativeWebView<object>>(null);
  const lastReported = useRef<string>(undefined);
  useImperativeHandle(ref, () => ({ reload: () => view.current?.reload() }));

  // A redirect may show only when its page has loaded, so both moments count, but each page once.
  const report = (address: string) => {
    if (address !== lastReported.current) {
      lastReported.current = address;
      onLoadStart?.(address);
    }
  };
  return (
    <NativeWebView<object>
      ref={view}
      source={{ uri: url }}
      startInLoadingState
      renderLoading={() => <ActivityIndicator style={StyleSheet.absoluteFill} />}
      onLoadStart={({ nativeEvent }) => report(nativeEvent.url)}
      onLoadEnd={({ nativeEvent }) => report(nativeEvent.url)}
    />
  );
}
