import { BackHandler } from 'react-native';

/** The device's back button. The newest handler is asked first; `true` says that it took the press. */
export const backPress = {
  subscribe(handler: () => boolean): () => void {
    const subscription = BackHandler.addEventListener('hardwareBackPress', handler);
    return () => subscription.remove();
  },
  /** How many presses lead back to the first page. Only a browser needs to know. */
  setDepth(_depth: number) {},
};
