import { lazy, type ReactNode, Suspense, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Animated, StyleSheet, Text, View } from 'react-native';
import { animatesNatively } from '../../platform/animatesNatively';
import { useHasDialog } from '../../platform/overlay';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

export type ToastType = 'text' | 'loading' | 'success' | 'fail';

interface Props {
  type: ToastType;
  /** Blocks touches on what lies beneath. */
  mask?: boolean;
  /** Below the device's own bar, not in the middle of the screen. */
  isAtTop?: boolean;
  isLeaving?: boolean;
  onDestroy?: () => void;
  children?: ReactNode;
}

export const FADE_MS = 150;

/** Whoever only tells something needs no view of the device. */
const DeviceBar = lazy(async () => ({ default: (await import('./DeviceBar')).DeviceBar }));

export function ToastContainer(props: Props) {
  const { type, mask = false, isLeaving, onDestroy, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [opacity] = useState(() => new Animated.Value(0));
  const latestDestroy = useRef(onDestroy);
  latestDestroy.current = onDestroy;

  useEffect(() => {
    const toValue = isLeaving ? 0 : 1;
    Animated.timing(opacity, {
      toValue,
      duration: FADE_MS,
      useNativeDriver: animatesNatively,
    }).start();
  }, [opacity, isLeaving]);
  useEffect(() => () => latestDestroy.current?.(), []);

  // It lies above a question that opens with it, which has to be read, too.
  const hasDialog = useHasDialog();
  const isAtTop = props.isAtTop || (hasDialog && !mask);

  const hasPicture = type !== 'text';
  return (
    <View style={[styles.screen, isAtTop && styles.top, !mask && styles.passed]}>
      {isAtTop ? (
        <Suspense>
          <DeviceBar />
        </Suspense>
      ) : null}
      <Animated.View
        role="status"
        aria-live="polite"
        style={[styles.box, hasPicture && styles.pictureBox, { opacity }]}
      >
        {type === 'loading' && <ActivityIndicator color="#ffffff" size="large" />}
        {type === 'success' && <IconFont name="ic_success" size={36} color="#ffffff" />}
        {type === 'fail' && <IconFont name="ic_warning" size={36} color="#ffffff" />}
        {children !== undefined && children !== '' && <Text style={styles.text}>{children}</Text>}
      </Animated.View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { isDark } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    passed: { pointerEvents: 'none' },
    top: { justifyContent: 'flex-start', paddingTop: 4 },
    box: {
      maxWidth: 300,
      marginHorizontal: 32,
      paddingHorizontal: 20,
      paddingVertical: 12,
      borderRadius: 12,
      gap: 12,
      alignItems: 'center',
      backgroundColor: isDark ? '#3f444ceb' : '#24282eeb',
    },
    pictureBox: { minWidth: 112, minHeight: 104, paddingVertical: 20, justifyContent: 'center' },
    text: { ...text.label, color: '#ffffff', textAlign: 'center' },
  });
}
