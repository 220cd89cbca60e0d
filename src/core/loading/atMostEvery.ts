/** Does something at once; what is asked for in the time after it is done once, when that is over. */
export function atMostEvery(pauseMs: number, action: () => void) {
  let pause: ReturnType<typeof setTimeout> | undefined;
  let isAsked = false;
  let endsAt = 0;

  function run() {
    // Timers stand still while a device sleeps.
    if (Date.now() >= endsAt) stop();
    isAsked = Boolean(pause);
    if (isAsked) return;
    endsAt = Date.now() + pauseMs;
    pause = setTimeout(() => {
      pause = undefined;
      if (isAsked) run();
    }, pauseMs);
    action();
  }

  function stop() {
    clearTimeout(pause);
    pause = undefined;
    isAsked = false;
  }
  return { run, stop };
}
