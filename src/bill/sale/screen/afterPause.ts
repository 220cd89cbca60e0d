/** Runs the work once, when nobody has asked for it again for a while. */
export function afterPause(work: () => void, pauseMs = 500) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const ask = () => {
    cancel();
    timer = setTimeout(work, pauseMs);
  };
  return { ask, cancel };
}
