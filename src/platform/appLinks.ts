import { Linking } from 'react-native';

/** Links of the application's own scheme, such as "quillo://open/action/sale_bill". */
export const appLinks = {
  /** The one that has started the application. */
  initial: (): Promise<string | null> => Linking.getInitialURL(),

  subscribe(listener: (url: string) => void): () => void {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
