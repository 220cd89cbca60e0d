/** Gestures need no common root there, and none of their code before the first screen. */
export { View as GestureRoot } from 'react-native';
