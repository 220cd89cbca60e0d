import type { ReactNode } from 'react';

/**
 * In place of the library of that name, which moves fields above a phone's keyboard: a browser does
 * so itself, and the library with what it needs is as large as the rest of the start together.
 */
export { ScrollView as KeyboardAwareScrollView } from 'react-native';
/** Holds what repeats a field that the keyboard covers; here it would cover the button that saves. */
export const KeyboardStickyView = () => null;
export const KeyboardProvider = ({ children }: { children: ReactNode }) => children;
