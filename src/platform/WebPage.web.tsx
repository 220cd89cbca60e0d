import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { mayFrameGoBack } from './backPress.web';
import { originOf } from './originOf';
import type { WebPageProps } from './WebPageProps';

/** Pages that know a dark look have no ground of their own: it comes from the frame, and must be dark then. */
const fill = { flex: 1, width: '100%', border: 0, background: 'Canvas' } as const;

// Everything that a page needs, but not to lead the whole application away.
const SANDBOX = [
  'allow-scripts',
  'allow-same-origin',
  'allow-forms',
  'allow-modals',
  'allow-popups',
  'allow-popups-to-escape-sandbox',
  'allow-downloads',
].join(' ');

/** The application is isolated for its database: foreign pages stay blank without `credentialless`. */
const foreign = { sandbox: SANDBOX, credentialless: '' };

function canShow(origin: string) {
  if (origin === location.origin || !globalThis.crossOriginIsolated) return true;
  return 'credentialless' in HTMLIFrameElement.prototype;
}

/** A page of the web inside a screen. */
export function WebPage({ url, ref, onMessage, onTitle }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [isLoading, setLoading] = useState(true);
  const origin = originOf(url);

  useImperativeHandle(ref, () => ({
    canGoBack: mayFrameGoBack,
    goBack: () => history.back(),
    stop() {
      if (frame.current) frame.current.src = 'about:blank';
    },
    post(text) {
      if (origin) frame.current?.contentWindow?.postMessage(text, origin);
    },
  }));

  useEffect(() => {
    function handleMessage(event: MessageEvent) {
      if (event.source !== frame.current?.contentWindow || event.origin !== origin) return;
      if (typeof event.data === 'string') onMessage?.(event.data);
    }
    window.addEventListener('message', handleMessage);
    return () => window.removeEventListener('message', handleMessage);
  }, [origin, onMessage]);

  if (!origin) return null;
  if (!canShow(origin)) {
    return (
      <a href={url} target="_blank" rel="noopener noreferrer" style={link}>
        {url}
      </a>
    );
  }
  return (
    <View style={styles.page}>
      <iframe
        // A new address would otherwise be one more step back.
        key={url}
        ref={frame}
        title={url}
        src={url}
        style={fill}
        {...(origin === location.origin ? undefined : foreign)}
        onLoad={() => {
          setLoading(false);
          const title = frame.current?.contentDocument?.title;
          if (title) onTitle?.(title);
        }}
      />
      {isLoading && <ActivityIndicator color="#7f858e" style={styles.loading} />}
    </View>
  );
}

const link = { margin: 'auto', padding: 24, wordBreak: 'break-all' } as const;

const styles = StyleSheet.create({
  page: { flex: 1 },
  loading: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
