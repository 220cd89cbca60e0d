import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { doubleTap } from '../../platform/doubleTap';
import { useTheme } from '../theme/ThemeKit';

const MOMENT_MS = 300;
let lastSeen = Number.NEGATIVE_INFINITY;

/**
 * Stands where something will be once it is read. A quick answer is there before it; whoever has seen
 * one a moment ago, such as of the page's own code, goes on seeing it.
 */
export function WaitingSign() {
  const { colors } = useTheme();
  const [isLate, setLate] = useState(() => performance.now() - lastSeen < MOMENT_MS);
  const isSeen = useRef(false);
  isSeen.current = isLate;

  useEffect(() => {
    const timer = setTimeout(() => setLate(true), MOMENT_MS);
    return () => {
      clearTimeout(timer);
      doubleTap.noteNews();
      if (isSeen.current) lastSeen = performance.now();
    };
  }, []);

  return (
    <View style={styles.place}>
      {isLate ? <ActivityIndicator color={colors.qk_tertiaryInfoColor} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flexGrow: 1, minHeight: 120, alignItems: 'center', justifyContent: 'center' },
});
