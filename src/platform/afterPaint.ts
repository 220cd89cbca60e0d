/** Begins what can wait until the user sees what was just found. */
export function afterPaint(work: () => void) {
  requestAnimationFrame(() => setTimeout(work));
}
