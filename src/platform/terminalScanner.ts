import { DeviceEventEmitter } from 'react-native';

/** The scanner that is built into a handheld terminal. */
export const terminalScanner = {
  subscribe(listener: (code: string, isFromField?: boolean) => void) {
    const subscription = DeviceEventEmitter.addListener('PDA_RECEIVE', (code) => listener(code));
    return () => subscription.remove();
  },
};
