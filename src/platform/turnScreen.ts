import { lockAsync, OrientationLock, unlockAsync } from 'expo-screen-orientation';

/** Shows the application across the screen; gives the function that lets it turn freely again. */
export function turnScreen() {
  // Most browsers refuse: then the page lies as its window is.
  lockAsync(OrientationLock.LANDSCAPE).catch(() => undefined);
  return () => {
    unlockAsync().catch(() => undefined);
  };
}
