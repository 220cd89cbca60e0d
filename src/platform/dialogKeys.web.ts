import type { View } from 'react-native';

const PLACES = 'button, input, textarea, a[href], [tabindex]';
let dialogs: HTMLElement[] = [];

const canTakeFocus = (place: HTMLElement) =>
  place.tabIndex >= 0 && !place.matches(':disabled') && place.getClientRects().length > 0;

/** Behind the last place in the dialog comes its first one, not the page that it covers. */
function handleKey(event: KeyboardEvent) {
  const dialog = dialogs.at(-1);
  if (event.key !== 'Tab' || !dialog) return;
  const places = [...dialog.querySelectorAll<HTMLElement>(PLACES)].filter(canTakeFocus);
  if (event.shiftKey) places.reverse();
  const { activeElement } = document;
  if (dialog.contains(activeElement) && activeElement !== places.at(-1)) return;
  event.preventDefault();
  places[0]?.focus();
}

/** The keys act in the newest dialog only. Gives the end of it. */
export function keepKeysIn(view: View | null): (() => void) | undefined {
  const dialog = view as unknown as HTMLElement | null;
  if (!dialog) return undefined;
  // Enter would press the button again that has opened it.
  const { activeElement } = document;
  if (activeElement instanceof HTMLButtonElement && !dialog.contains(activeElement)) {
    activeElement.blur();
  }
  if (!dialogs.length) window.addEventListener('keydown', handleKey, true);
  dialogs = [...dialogs, dialog];
  return () => {
    dialogs = dialogs.filter((other) => other !== dialog);
    if (!dialogs.length) window.removeEventListener('keydown', handleKey, true);
  };
}
