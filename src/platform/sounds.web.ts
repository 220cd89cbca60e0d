import { Asset } from 'expo-asset';
import { SOUND_VOLUME, soundFiles } from './soundFiles';

export const sounds = {
  async play(fileName: string) {
    const audio = new Audio(Asset.fromModule(soundFiles[fileName]()).uri);
    audio.volume = SOUND_VOLUME;
    try {
      await audio.play();
    } catch (error) {
      // Browsers are silent until the page was touched for the first time.
      if ((error as Error).name !== 'NotAllowedError') throw error;
    }
  },
};
