import { useEffect, useRef } from 'react';
import { backPress } from '../../platform/backPress';

/**
 * Takes the presses of the back button as long as it is drawn and nothing newer takes them. Without `onBack`
 * nothing comes of them, for what has to be answered.
 */
export function BackPress({ onBack }: { onBack?: () => void }) {
  const latest = useRef(onBack);
  latest.current = onBack;
  useEffect(
    () =>
      backPress.subscribe(() => {
        latest.current?.();
        return true;
      }),
    [],
  );
  return null;
}
