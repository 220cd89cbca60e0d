/*
 * Wraps a loading function and keeps its last successful answer in a closure, one for each wrapped
 * function. A failure or 'clearCache' empties it.
 */
import { compareStructural } from 'mobx';
import { captureSession } from '../core/loading/captureSession';

/** Gives the last answer again when the same is asked within the time, in the same shop. */
export function cacheLastSameRequest<Args extends unknown[], Answer>(
  fn: (...args: Args) => Promise<Answer>,
  seconds = 10,
) {
  let last: { args: Args; answer: Answer; startedAt: number; isSameSession(): boolean } | undefined;

  return async (...given: [...Args] | [...Args, 'clearCache']): Promise<Answer> => {
    const mustAsk = given.at(-1) === 'clearCache';
    if (mustAsk) last = undefined;
    const args = (mustAsk ? given.slice(0, -1) : given) as Args;
    // Taken before the request: if that lasts 4 of the 10 seconds, the answer serves for 6 more.
    const startedAt = Date.now();
    if (
      last?.answer &&
      startedAt - last.startedAt < seconds * 1000 &&
      last.isSameSession() &&
      compareStructural(args, last.args)
    ) {
      // Callers get the same object, so one who changes it changes it for the next.
      return last.answer;
    }
    // Captured before the wait, so an answer that arrives after a change of shop is not reused.
    const isSameSession = captureSession();
    try {
      const answer = await fn(...args);
      last = { args, answer, startedAt, isSameSession };
      return answer;
    } catch (error) {
      last = undefined;
      throw error;
    }
  };
}
