import BackgroundTimer from 'react-native-background-timer';

/** Waits that belong to no screen: the system stops ordinary timers when another one is in front. */
export const timers = {
  start(ms: number, callback: () => void) {
    const timer = BackgroundTimer.setTimeout(callback, ms);
    return () => BackgroundTimer.clearTimeout(timer);
  },
  sleep: (ms: number) =>
    new Promise<void>((resolve) => {
      BackgroundTimer.setTimeout(resolve, ms);
    }),
};
