import { useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { animatesNatively } from '../../../platform/animatesNatively';

const FADE_MS = 500;

/** Lets a caret of our own fade in and out, once a second. */
export function useFlashStyle() {
  const [opacity] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const fade = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: FADE_MS,
        useNativeDriver: animatesNatively,
        isInteraction: false,
      });
    const blinking = Animated.loop(Animated.sequence([fade(1), fade(0)]));
    blinking.start();
    return () => blinking.stop();
  }, [opacity]);
  return { opacity };
}
