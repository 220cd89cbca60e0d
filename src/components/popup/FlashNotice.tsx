import { StyleSheet } from 'react-native';
import FlashMessage, {
  hideMessage,
  type MessageOptions,
  showMessage,
} from 'react-native-flash-message';

export interface FlashNoticeOptions {
  message: string;
  description?: string;
  type?: 'success' | 'danger' | 'warning' | 'info';
  /** Milliseconds on the screen. */
  duration?: number;
  floating?: boolean;
  hideStatusBar?: boolean;
  autoHide?: boolean;
  onPress?: () => void;
}

const defaults = { duration: 5000, floating: true, hideStatusBar: false };

const backgrounds = {
  success: '#178a55',
  danger: '#d3232f',
  warning: '#b86800',
  info: '#2470d8',
};

function show(options: FlashNoticeOptions): void {
  const message: MessageOptions = { ...defaults, ...options };
  if (options.type) {
    message.icon = 'auto';
    message.backgroundColor = backgrounds[options.type];
  }
  showMessage(message);
}

/** Banners at the top of the screen that the user may tap. */
export const FlashNotice = {
  show,
  success: (options: FlashNoticeOptions) => show({ ...options, type: 'success' }),
  warning: (options: FlashNoticeOptions) => show({ ...options, type: 'warning' }),
  info: (options: FlashNoticeOptions) => show({ ...options, type: 'info' }),
  /** Stays until the user taps it away. */
  fail: (options: FlashNoticeOptions) => show({ ...options, type: 'danger', autoHide: false }),
  hide: () => hideMessage(),
};

/** Stands once in the root component, after everything else. */
export function FlashNoticeHost() {
  return <FlashMessage position="top" style={styles.banner} />;
}

const styles = StyleSheet.create({
  banner: { alignSelf: 'center', width: '94%', maxWidth: 480, borderRadius: 12 },
});
