import type { View } from 'react-native';

/** Readers of phones read a dialog from its top, and need no name for it. */
export function nameDialog(_dialog: View | null) {}
