import { useEffect, useState, useSyncExternalStore } from 'react';
import { Animated, PanResponder, Pressable, StatusBar, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { animatesNatively } from '../../platform/animatesNatively';
import { caught } from '../../platform/caught';
import { stillness } from '../../platform/stillness';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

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

interface ShownNotice extends FlashNoticeOptions {
  id: number;
}

const defaults = { duration: 5000, floating: true, hideStatusBar: false, autoHide: true };

const KINDS = {
  success: { icon: 'ic_success', color: '#178a55' },
  danger: { icon: 'ic_warning', color: '#d3232f' },
  warning: { icon: 'ic_warning', color: '#b86800' },
  info: { icon: 'notice', color: '#2470d8' },
} as const;

/** The heads of pages have the way back and the search, a bill begins with its customer, and below one saves. */
const ABOVE_BUTTONS = 112;
const SLIDE_MS = 200;
/** So far a finger moves that pushes a banner off the screen. */
const SWIPE = 10;

/** There is one banner at a time: a new one takes the place of the last. */
let current: ShownNotice | undefined;
let lastId = 0;
const listeners = new Set<() => void>();

function change(next?: ShownNotice) {
  current = next;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

function show(options: FlashNoticeOptions) {
  lastId += 1;
  change({ ...defaults, ...options, id: lastId });
}

/** Banners that the user may tap. */
export const FlashNotice = {
  show,
  success: (options: FlashNoticeOptions) => show({ ...options, type: 'success' }),
  warning: (options: FlashNoticeOptions) => show({ ...options, type: 'warning' }),
  info: (options: FlashNoticeOptions) => show({ ...options, type: 'info' }),
  /** Stays until the user taps it away. */
  fail: (options: FlashNoticeOptions) => show({ ...options, type: 'danger', autoHide: false }),
  hide: () => change(),
};

function Banner({ notice }: { notice: ShownNotice }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { top, bottom } = useSafeAreaInsets();
  const [shift] = useState(() => new Animated.Value(-1));
  const { message, description, type, duration, floating, hideStatusBar, autoHide, onPress } =
    notice;
  const kind = type && KINDS[type];

  useEffect(() => {
    Animated.timing(shift, {
      toValue: 0,
      duration: stillness.isWanted ? 0 : SLIDE_MS,
      useNativeDriver: animatesNatively,
    }).start();
  }, [shift]);
  useEffect(() => {
    if (!autoHide) return;
    const timer = setTimeout(() => current === notice && change(), duration);
    return () => clearTimeout(timer);
  }, [notice, autoHide, duration]);

  const [swipe] = useState(() =>
    PanResponder.create({
      onMoveShouldSetPanResponderCapture: (_event, { dx, dy }) =>
        Math.max(Math.abs(dx), Math.abs(dy)) > SWIPE,
      onPanResponderGrant: () => current === notice && change(),
    }),
  );

  const translateY = shift.interpolate({
    inputRange: [-1, 0],
    outputRange: [floating ? 260 : -160, 0],
  });
  return (
    <View style={[styles.place, floating ? { bottom: bottom + ABOVE_BUTTONS } : styles.strip]}>
      {hideStatusBar && <StatusBar hidden />}
      <Animated.View style={[caught, { transform: [{ translateY }] }]} {...swipe.panHandlers}>
        <Pressable
          role="alert"
          style={[
            styles.banner,
            floating ? styles.card : { paddingTop: top + 12 },
            kind && { backgroundColor: kind.color },
          ]}
          onPress={() => {
            change();
            onPress?.();
          }}
        >
          {kind && <IconFont name={kind.icon} size={20} color="#ffffff" />}
          <View style={styles.texts}>
            <Text style={styles.message}>{message}</Text>
            {Boolean(description) && <Text style={styles.description}>{description}</Text>}
          </View>
        </Pressable>
      </Animated.View>
    </View>
  );
}

/** Stands once in the root component, after everything else. */
export function FlashNoticeHost() {
  const notice = useSyncExternalStore(
    subscribe,
    () => current,
    () => current,
  );
  if (!notice) return null;
  return <Banner key={notice.id} notice={notice} />;
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    place: {
      position: 'absolute',
      alignSelf: 'center',
      width: '94%',
      maxWidth: 480,
      pointerEvents: 'box-none',
    },
    strip: { top: 0, width: '100%', maxWidth: undefined },
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 12,
      backgroundColor: '#3f444c',
    },
    card: { borderRadius: 12 },
    texts: { flex: 1, gap: 4 },
    message: { ...text.label, color: '#ffffff', fontWeight: '600' },
    description: { ...text.note, color: '#ffffff' },
  });
}
