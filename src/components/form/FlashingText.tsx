import { useEffect, useState } from 'react';
import { Text, type TextProps } from 'react-native';

interface Props extends TextProps {
  flashing?: boolean;
  flashCount?: number;
  /** Milliseconds between dim and bright. */
  duration?: number;
}

/** A text that blinks a few times to be noticed. */
export function FlashingText(props: Props) {
  const { flashing = false, flashCount = 3, duration = 200, style, ...others } = props;
  const [opacity, setOpacity] = useState(1);

  useEffect(() => {
    if (!flashing) return;
    const steps = Array.from({ length: 2 * flashCount }, (_, step) =>
      setTimeout(() => setOpacity(step % 2 ? 1 : 0.3), step * duration),
    );
    return () => {
      for (const step of steps) clearTimeout(step);
    };
  }, [flashing, flashCount, duration]);

  return <Text {...others} style={[style, { opacity }]} />;
}
