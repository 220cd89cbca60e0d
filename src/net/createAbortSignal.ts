/** A signal that aborts by itself after the time; it can be given to a request as it is. */
export function createAbortSignal(ms = 0) {
  const controller = new AbortController();
  const timer = setTimeout(() => controller.abort(), ms);
  return {
    signal: controller.signal,
    cancelTimer: () => clearTimeout(timer),
    abort: () => controller.abort(),
  };
}
