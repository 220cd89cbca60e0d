import { DeviceEventEmitter } from 'react-native';

/** The scanner that is built into a handheld terminal. */
export const terminalScanner = {
  subscribe(listener: (code: string) => void) {
    const subscription = DeviceEventEmitter.addListener('PDA_RECEIVE', listener);
    return () => subscription.remove();
  },
};
