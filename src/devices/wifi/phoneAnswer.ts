import { timers } from '../../platform/timers';

/** Waits for one call; no further one is made once nobody waits for the whole any more. */
type Step = <Answer>(call: Promise<Answer>) => Promise<Answer>;

interface Limits {
  limitMs: number;
  signal?: AbortSignal;
  /** What a caller gets who has waited too long. */
  late?: Error;
}

export const cancellation = () => Object.assign(new Error('cancelled'), { name: 'AbortError' });

/** What the phone answers, in time: some of its calls never do. */
export function phoneAnswer<Answer>(
  ask: (step: Step) => Promise<Answer>,
  { limitMs, signal, late = new Error('wifi-read-timeout') }: Limits,
): Promise<Answer> {
  if (signal?.aborted) return Promise.reject(cancellation());
  return new Promise((resolve, reject) => {
    let isOver = false;
    const settle =
      <Value>(tell: (value: Value) => void) =>
      (value: Value) => {
        isOver = true;
        stopTimer();
        signal?.removeEventListener('abort', cancel);
        tell(value);
      };
    const fail = settle(reject);
    const cancel = () => fail(cancellation());
    const stopTimer = timers.start(limitMs, () => fail(late));
    signal?.addEventListener('abort', cancel);
    const step: Step = async (call) => {
      const answer = await call;
      return isOver ? new Promise(() => {}) : answer;
    };
    ask(step).then(settle(resolve), (error) => fail(error ?? new Error('wifi-read-failed')));
  });
}
