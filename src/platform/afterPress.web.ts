let isPressed = false;

const listen = (type: string, listener: () => void, once = false) =>
  // Tests of stores have no window.
  globalThis.addEventListener?.(type, listener, { capture: true, once });

listen('mousedown', () => {
  isPressed = true;
});
// Whoever drags something releases nothing.
for (const type of ['mouseup', 'dragend']) {
  listen(type, () => {
    isPressed = false;
  });
}

/** A press ends the entry in a field as soon as it begins. What covered its button then would swallow it. */
export function afterPress(work: () => void) {
  if (!isPressed) return work();
  // The click comes first.
  listen('mouseup', () => setTimeout(work), true);
}
