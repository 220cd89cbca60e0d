import { BackHandler } from 'react-native';

/**
 * The device's back button, or Escape on a keyboard. The newest handler is asked first; `true` says that it took
 * the press.
 */
export const backPress = {
  subscribe(handler: (isEscape: boolean) => boolean): () => void {
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => handler(false));
    return () => subscription.remove();
  },
  /** How many presses lead back to the first page. Only a browser needs to know. */
  setDepth(_depth: number) {},
};
