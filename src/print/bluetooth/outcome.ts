import { vi } from 'vitest';
import type { PeripheralsError } from './PeripheralsError';

/** For tests: turns the clock until the work is done; gives what it came to and the seconds that it took. */
export async function outcome<Result>(work: Promise<Result>) {
  const start = Date.now();
  let seconds: number | undefined;
  const end = () => {
    seconds = (Date.now() - start) / 1000;
  };
  work.then(end, end);
  while (seconds === undefined) await vi.advanceTimersByTimeAsync(100);
  const { result, error } = await work.then(
    (value) => ({ result: value, error: undefined }),
    (reason: PeripheralsError) => ({ result: undefined, error: reason }),
  );
  return { result, error, seconds };
}
