const ignore = (event: Event) => event.stopPropagation();
const ends = ['pointerup', 'pointercancel', 'pointerdown'];

/** Called while something is dragged: a browser ends that with a click on whatever lies beneath. */
export function ignoreClickAfterDrag() {
  const stop = ({ type }: Event) => {
    for (const end of ends) removeEventListener(end, stop, true);
    const listen = () => removeEventListener('click', ignore, true);
    // After a short drag this call can come late: then the next press ends it, and its click counts.
    if (type === 'pointerdown') listen();
    // The click follows the end of the drag at once.
    else setTimeout(listen);
  };
  addEventListener('click', ignore, true);
  for (const end of ends) addEventListener(end, stop, true);
}
