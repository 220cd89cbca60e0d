import type { Ref } from 'react';
import { StyleSheet, TouchableOpacity, type TouchableOpacityProps, View } from 'react-native';

type Slop = TouchableOpacityProps['hitSlop'];

/** Takes the place of `TouchableOpacity` where something small is pressed: with a `hitSlop` a finger surely hits it. */
export function Touchable({ children, ...props }: TouchableOpacityProps & { ref?: Ref<View> }) {
  return (
    <TouchableOpacity {...props}>
      <HitArea slop={props.hitSlop} />
      {children}
    </TouchableOpacity>
  );
}

/** Lies in the touchable, reaches beyond it, and hands presses up: browsers know no `hitSlop`. */
function HitArea({ slop }: { slop: Slop }) {
  if (!slop) return null;
  const sides =
    typeof slop === 'number' ? { top: slop, right: slop, bottom: slop, left: slop } : slop;
  const { top = 0, right = 0, bottom = 0, left = 0 } = sides;
  return (
    <View
      aria-hidden
      style={[styles.around, { top: -top, right: -right, bottom: -bottom, left: -left }]}
    >
      {/* A view without a look isn't there on phones, unless it is kept. */}
      <View collapsable={false} style={styles.finger} />
    </View>
  );
}

const styles = StyleSheet.create({
  around: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  finger: { width: '100%', height: '100%', minWidth: 44, minHeight: 44 },
});
