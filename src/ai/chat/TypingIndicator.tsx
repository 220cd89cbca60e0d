/*
 * Shows dots that brighten and fade one after another until the component is unmounted. Each dot
 * runs its own loop, and the loops keep their distance because they share a cycle length and
 * differ just in how it is split into waiting and fading.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { animatesNatively } from '../../platform/animatesNatively';
import { palette } from './palette';

const DELAYS = [0, 200, 400];
/**
 * Each loop must fill this time exactly. For a delay of 400 that is 400 + 360 + 360 + 80; a delay
 * above 480 would leave a negative pause.
 */
const CYCLE_MS = 1200;
const FADE_MS = 360;

/** Three pulsing dots where the reply will stand. */
export function TypingIndicator() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bubble} aria-label={t('assistantTyping')}>
      {DELAYS.map((delay) => (
        <Dot key={delay} delay={delay} />
      ))}
    </View>
  );
}

function Dot({ delay }: { delay: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [opacity] = useState(() => new Animated.Value(0.25));
  useEffect(() => {
    const fade = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: FADE_MS, useNativeDriver: animatesNatively });
    const pulse = Animated.loop(
      Animated.sequence([
        Animated.delay(delay),
        fade(1),
        fade(0.25),
        Animated.delay(CYCLE_MS - delay - 2 * FADE_MS),
      ]),
    );
    pulse.start();
    // Without this a loop could go on after its dot is gone.
    return () => pulse.stop();
  }, [delay, opacity]);
  return <Animated.View style={[styles.dot, { opacity }]} />;
}

function getStyles(theme: Theme) {
  const colors = palette(theme);
  return StyleSheet.create({
    bubble: {
      flexDirection: 'row',
      alignSelf: 'flex-start',
      gap: 6,
      paddingHorizontal: 14,
      paddingVertical: 14,
      borderRadius: 16,
      borderBottomLeftRadius: 4,
      backgroundColor: colors.surface,
    },
    dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: colors.primary },
  });
}
