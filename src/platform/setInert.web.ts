/*
 * Sets or removes the element's inert attribute; a null view is skipped.
 */
import type { View } from 'react-native';

export function setInert(view: View | null, isInert: boolean) {
  (view as unknown as HTMLElement | null)?.toggleAttribute('inert', isInert);
}
