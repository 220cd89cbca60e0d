import { Linking, Platform } from 'react-native';

/** Opens the application's page in the system's store; false where it has none. */
export function openStorePage(url: string) {
  if (Platform.OS !== 'ios' || !url) return false;
  Linking.openURL(url).catch(() => undefined);
  return true;
}
