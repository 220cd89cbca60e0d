/** Waits that belong to no screen. */
export const timers = {
  /** Gives the end of the wait. */
  start(ms: number, callback: () => void) {
    const timer = setTimeout(callback, ms);
    return () => clearTimeout(timer);
  },
  sleep: (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms)),
};
