import * as Speech from 'expo-speech';
import { device } from './device';

/** Not every browser speaks. */
const isMute = () => device.os === 'web' && !('speechSynthesis' in globalThis);

/** Speaks aloud with the voices that the device has. */
export const speech = {
  engines: () => Speech.getAvailableVoicesAsync(),

  speak(text: string, language?: string) {
    if (!isMute()) Speech.speak(text, { language });
  },
};
