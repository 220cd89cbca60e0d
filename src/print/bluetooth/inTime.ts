import { timers } from '../../platform/timers';

/** Whoever is next waits for this work, too: it ends in any case. */
export function inTime<Result>(work: Promise<Result>, limitMs: number, message: string) {
  return new Promise<Result>((resolve, reject) => {
    const stop = timers.start(limitMs, () => reject(new Error(message)));
    work.then(resolve, reject).finally(stop);
  });
}
