import { Linking } from 'react-native';

/** Opens another application by its own kind of link. Rejects where it isn't installed. */
export const openExternalLink = (address: string): Promise<unknown> => Linking.openURL(address);
