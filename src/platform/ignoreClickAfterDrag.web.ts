const ignore = (event: Event) => event.stopPropagation();

/** After a touch the click takes a moment. */
const CLICK_MS = 50;

/** For what is held or dragged: a browser ends that with a click on whatever lies beneath. */
export function ignoreClickAfterDrag() {
  const ignoring = new AbortController();
  const options = { capture: true, signal: ignoring.signal };
  const stop = () => ignoring.abort();
  addEventListener('click', ignore, options);
  // The next press counts, also where this call came late.
  addEventListener('pointerdown', stop, options);
  for (const end of ['pointerup', 'pointercancel']) {
    addEventListener(end, () => setTimeout(stop, CLICK_MS), options);
  }
}
