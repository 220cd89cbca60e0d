import { Keyboard } from 'react-native';

/** The keyboard on the screen. */
export const keyboard = {
  dismiss(): void {
    Keyboard.dismiss();
  },
  /** Tells when the keyboard opens and closes, with the height that it covers. */
  subscribe(listener: (isOpen: boolean, height: number) => void): () => void {
    const subscriptions = [
      Keyboard.addListener('keyboardDidShow', (event) =>
        listener(true, event.endCoordinates.height),
      ),
      Keyboard.addListener('keyboardDidHide', () => listener(false, 0)),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  },
};
