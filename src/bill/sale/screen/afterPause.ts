const PAUSE_MS = 500;

/** Runs the work once, when nobody has asked for it again for a while. */
export function afterPause(work: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const ask = () => {
    cancel();
    timer = setTimeout(work, PAUSE_MS);
  };
  return { ask, cancel };
}
