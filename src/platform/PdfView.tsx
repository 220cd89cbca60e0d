import { WebView } from 'react-native-webview';

/** A paper, as the system shows it. */
export function PdfView({ uri }: { uri: string }) {
  return <WebView source={{ uri }} originWhitelist={['*']} allowingReadAccessToURL={uri} />;
}
