const ROLES = ['checkbox', 'radio', 'switch', 'tab', 'menuitem'];

/** The Space key presses what has the focus. React Native knows that of buttons only. */
function handleKey(event: KeyboardEvent) {
  const { target, key, repeat } = event;
  if (key !== ' ' || !(target instanceof HTMLElement) || target instanceof HTMLInputElement) return;
  if (!ROLES.includes(target.getAttribute('role') ?? '')) return;
  // The page would scroll.
  event.preventDefault();
  if (!repeat) target.click();
}

window.addEventListener('keydown', handleKey);
