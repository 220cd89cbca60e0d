import { type Insets, View } from 'react-native';

/** Browsers know no `hitSlop`: this lies in the touchable, reaches beyond it, and hands presses up. */
export function HitArea({ slop }: { slop?: Insets | number | null }) {
  if (!slop) return null;
  const {
    top = 0,
    right = 0,
    bottom = 0,
    left = 0,
  } = typeof slop === 'number' ? { top: slop, right: slop, bottom: slop, left: slop } : slop;
  return (
    <View
      aria-hidden
      style={{ position: 'absolute', top: -top, right: -right, bottom: -bottom, left: -left }}
    />
  );
}
