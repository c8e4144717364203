import { type Ref, useImperativeHandle, useRef } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import NativeWebView from 'react-native-webview';

export interface WebViewHandle {
  reload(): void;
}

export interface WebViewProps {
  url: string;
  /** Called with the address of each page that is opened, also when it fails to load. */
  onLoadStart?: (url: string) => void;
  /**
   * Provides a new `url` for an address that works only once. Needed in the browser, where the view can only be
   * reloaded from its first page.
   */
  renewUrl?: (() => void) | undefined;
  ref?: Ref<WebViewHandle>;
}

/** Shows web pages inside the app, where nobody is signed in from before. A spinner stands for the first one. */
export function WebView({ url, onLoadStart, ref }: WebViewProps) {
  const view = useRef<NativeWebView<object>>(null);
  const lastReported = useRef<string>(undefined);
  useImperativeHandle(ref, () => ({ reload: () => view.current?.reload() }));

  // A redirect may only be reported at the end of its loading, so both events count. Duplicate: each page is reported
  // once.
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
      incognito
      startInLoadingState
      renderLoading={() => <ActivityIndicator style={StyleSheet.absoluteFill} />}
      onLoadStart={({ nativeEvent }) => report(nativeEvent.url)}
      onLoadEnd={({ nativeEvent }) => report(nativeEvent.url)}
    />
  );
}
