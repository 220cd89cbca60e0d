import { Linking } from 'react-native';

/** The dialler and the composer of messages, opened with a number. Tablets often have none, and reject. */
export const phone = {
  call: (number: string): Promise<unknown> => Linking.openURL(`tel:${number}`),
  write: (number: string): Promise<unknown> => Linking.openURL(`sms:${number}`),
};
