import type { View } from 'react-native';

/** Phones have no Tab key, and no button there keeps the focus. */
export function keepKeysIn(_dialog: View | null): (() => void) | undefined {
  return undefined;
}
