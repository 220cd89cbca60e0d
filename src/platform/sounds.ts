import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import { SOUND_VOLUME, soundFiles } from './soundFiles';

// A till is heard also when the phone is set to silent.
const ready = setAudioModeAsync({
  playsInSilentMode: true,
  interruptionMode: 'mixWithOthers',
}).catch(() => undefined);

/** Plays the short sounds that come with the application. */
export const sounds = {
  async play(fileName: string) {
    await ready;
    const player = createAudioPlayer(soundFiles[fileName]());
    player.volume = SOUND_VOLUME;
    player.addListener('playbackStatusUpdate', ({ didJustFinish }) => {
      if (didJustFinish) player.remove();
    });
    player.play();
  },
};
