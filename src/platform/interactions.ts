let running = 0;
let waiting: (() => void)[] = [];

function runWaiting() {
  if (running) return;
  const ready = waiting;
  waiting = [];
  for (const fn of ready) fn();
}

/** Lets work wait until the screen has stopped moving. */
export const interactions = {
  /** Marks an animation as running; the returned function marks its end. */
  start(): () => void {
    running += 1;
    let hasEnded = false;
    return () => {
      if (hasEnded) return;
      hasEnded = true;
      running -= 1;
      setTimeout(runWaiting);
    };
  },
  /** Runs `fn` once no animation is running; the returned function cancels it. */
  after(fn: () => void): () => void {
    waiting.push(fn);
    setTimeout(runWaiting);
    return () => {
      waiting = waiting.filter((other) => other !== fn);
    };
  },
};
