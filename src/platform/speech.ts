import * as Speech from 'expo-speech';

/** Speaks aloud with the voices that the device has. */
export const speech = {
  engines: () => Speech.getAvailableVoicesAsync(),

  speak(text: string, language?: string) {
    Speech.speak(text, { language });
  },
};
