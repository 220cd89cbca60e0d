import { Linking } from 'react-native';
import { restartMark } from './restartMark';

/** Links of the application's own scheme, such as "quillo://open/action/sale_bill". */
export const appLinks = {
  /** The one that has started the application, unless a newer version of it was started since. */
  initial: async (): Promise<string | null> =>
    (await restartMark.take()) ? null : Linking.getInitialURL(),

  /** What has started the application was done. */
  forgetInitial(): void {},

  subscribe(listener: (url: string) => void): () => void {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
};
