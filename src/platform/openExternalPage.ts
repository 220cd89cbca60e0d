import { Linking } from 'react-native';

/** Opens a web page outside of the application, where it can do nothing in the user's name. */
export const openExternalPage = (url: string): Promise<unknown> => Linking.openURL(url);
