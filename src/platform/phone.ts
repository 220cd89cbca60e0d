import { Linking } from 'react-native';

/** The dialler and the composer of messages, opened with a number. */
export const phone = {
  call: (number: string): unknown => Linking.openURL(`tel:${number}`),
  write: (number: string): unknown => Linking.openURL(`sms:${number}`),
};
