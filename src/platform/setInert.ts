import type { View } from 'react-native';

/** Keeps the Tab key out of a view. What is `aria-hidden` besides is closed to screen readers too. */
export function setInert(_view: View | null, _isInert: boolean) {}
