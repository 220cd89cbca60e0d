import type { Insets } from 'react-native';

/** Phones let a touchable be pressed as far around it as its `hitSlop` says. */
export function HitArea(_props: { slop?: Insets | number | null }) {
  return null;
}
