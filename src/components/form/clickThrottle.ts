interface Throttled<Args extends unknown[]> {
  (...args: Args): void;
  /** Forgets a call that waits for the end of the interval. */
  cancel(): void;
}

/**
 * Runs `fn` at most once in `intervalMs`: the first call at once, later ones are dropped. With
 * `keepLast` the last of them runs when the interval ends, as a search field needs it.
 */
export function clickThrottle<Args extends unknown[]>(
  fn: (...args: Args) => void,
  intervalMs: number,
  keepLast = false,
): Throttled<Args> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let waiting: Args | undefined;

  function run(args: Args) {
    timer = setTimeout(() => {
      timer = undefined;
      const last = waiting;
      waiting = undefined;
      if (last) run(last);
    }, intervalMs);
    fn(...args);
  }

  const throttled = (...args: Args) => {
    if (timer === undefined) run(args);
    else if (keepLast) waiting = args;
  };
  return Object.assign(throttled, {
    cancel() {
      clearTimeout(timer);
      timer = undefined;
      waiting = undefined;
    },
  });
}
