/*
 * Flattens a style, works out one sum for each chosen edge and lays the sums over the style as
 * longhand properties, which win over its shorthands.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import type { Edge, EdgeInsets } from 'react-native-safe-area-context';

export type InsetMode = 'padding' | 'margin';

const capital = { top: 'Top', right: 'Right', bottom: 'Bottom', left: 'Left' } as const;

/** The style with the chosen insets added to its own padding or margin. */
export function applySelectedInsets(
  style: StyleProp<ViewStyle>,
  insets: Partial<EdgeInsets>,
  edges: Edge[] = [],
  mode: InsetMode = 'padding',
): StyleProp<ViewStyle> {
  const own = (StyleSheet.flatten(style) ?? {}) as Record<string, unknown>;
  const added: Record<string, number> = {};
  for (const edge of edges) {
    if (!capital[edge]) continue;
    const axis = edge === 'top' || edge === 'bottom' ? 'Vertical' : 'Horizontal';
    const property = `${mode}${capital[edge]}`;
    // The most specific value wins, as in React Native: with paddingVertical 8 and padding 10, a
    // top inset of 24 gives paddingTop 32.
    const base = own[property] ?? own[`${mode}${axis}`] ?? own[mode] ?? 0;
    const inset = insets[edge];
    // A percentage such as '5%' or a missing inset can't be summed, so that edge keeps the style's
    // own value.
    if (Number.isFinite(base) && Number.isFinite(inset)) {
      added[property] = (base as number) + (inset as number);
    }
  }
  return Object.keys(added).length ? [style, added] : style;
}
