/** A page in the background isn't painted, and what follows is still wanted. */
const LONGEST_WAIT_MS = 1000;

/** Begins what can wait until the user sees what was just found. */
export function afterPaint(work: () => void) {
  let isBegun = false;
  const begin = () => {
    if (isBegun) return;
    isBegun = true;
    work();
  };
  requestAnimationFrame(() => setTimeout(begin));
  setTimeout(begin, LONGEST_WAIT_MS);
}
