const ignore = (event: Event) => event.stopPropagation();

/** Called while something is dragged: a browser ends that with a click on whatever lies beneath. */
export function ignoreClickAfterDrag() {
  const stop = () => {
    removeEventListener('pointerup', stop, true);
    removeEventListener('pointercancel', stop, true);
    // The click follows the end of the drag at once.
    setTimeout(() => removeEventListener('click', ignore, true));
  };
  addEventListener('click', ignore, true);
  addEventListener('pointerup', stop, true);
  addEventListener('pointercancel', stop, true);
}
