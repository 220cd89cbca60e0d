/*
 * Shows a web page and connects it with the screen around it. Each navigation is kept in `shown`,
 * which the handle's methods read, while title, back state and errors go out through callbacks.
 * Messages pass in either direction only while the page has the origin of `url`.
 */
import { useImperativeHandle, useRef } from 'react';
import { ActivityIndicator, KeyboardAvoidingView, Platform, StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';
import { originOf } from './originOf';
import type { WebPageProps } from './WebPageProps';

const HEADER_AND_STATUS_BAR = 100;

/** A page of the web inside a screen. */
export function WebPage(props: WebPageProps) {
  const { url, script, playsInline, onMessage, onTitle, onSteps, onError } = props;
  const view = useRef<WebView<object>>(null);
  // A ref, since the handle needs the current state but nothing drawn depends on it.
  const shown = useRef({ url, canGoBack: false });
  const isTrusted = (address: string) => originOf(address) === originOf(url);

  useImperativeHandle(props.ref, () => ({
    canGoBack: () => shown.current.canGoBack,
    goBack: () => view.current?.goBack(),
    stop: () => view.current?.stopLoading(),
    post(text) {
      // After a link to another origin the text is dropped silently.
      if (isTrusted(shown.current.url)) view.current?.postMessage(text);
    },
  }));

  // Stands after the hooks, which must run in the same order on every render. Without an origin
  // there is nothing to compare messages with.
  if (!originOf(url)) return null;
  return (
    <KeyboardAvoidingView
      style={styles.fill}
      behavior={Platform.OS === 'android' ? 'padding' : undefined}
      keyboardVerticalOffset={HEADER_AND_STATUS_BAR}
    >
      <WebView<object>
        ref={view}
        source={{ uri: url }}
        injectedJavaScript={script}
        mixedContentMode="always"
        allowsInlineMediaPlayback={playsInline}
        allowsBackForwardNavigationGestures
        startInLoadingState
        renderLoading={() => <ActivityIndicator color="#7f858e" style={StyleSheet.absoluteFill} />}
        onMessage={({ nativeEvent }) => {
          if (isTrusted(nativeEvent.url)) onMessage?.(nativeEvent.data);
        }}
        onNavigationStateChange={(state) => {
          shown.current = state;
          // An empty title is not passed on, so the last one stays.
          if (state.title) onTitle?.(state.title);
          onSteps?.(state.canGoBack);
        }}
        onError={({ nativeEvent }) => onError?.(nativeEvent.description)}
      />
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
