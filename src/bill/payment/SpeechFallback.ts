import { AppLogger } from '../../core/usage/AppLogger';
import { speech } from '../../platform/speech';

/** For a device that names no voices: any voice will do, and silence harms nobody. */
export const SpeechFallback = {
  startSpeech(text: string) {
    try {
      speech.speak(text);
    } catch (error) {
      AppLogger.logDefault(`语音播报不可用:${(error as Error).message}`);
    }
  },
};
