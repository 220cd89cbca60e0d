import { WebView } from 'react-native-webview';

/** A page of the web inside a screen. */
export function WebPage({ url }: { url: string }) {
  return <WebView source={{ uri: url }} />;
}
