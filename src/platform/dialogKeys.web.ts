import type { View } from 'react-native';

const PLACES = 'button, input, textarea, a[href], [tabindex]';
let dialogs: HTMLElement[] = [];

/** How often somebody pressed a key or a button so far, and whether a finger did last. */
let presses = 0;
let isTouched = false;
/** The text field that was left last, and by which press. */
let left: { field: HTMLElement; press: number } | undefined;

const isField = (target: unknown): target is HTMLElement =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

if (typeof window !== 'undefined') {
  const note = (event: Event) => {
    presses += 1;
    isTouched = 'pointerType' in event && event.pointerType === 'touch';
  };
  for (const name of ['keydown', 'pointerdown']) window.addEventListener(name, note, true);
  window.addEventListener(
    'focusout',
    ({ target }) => {
      if (isField(target)) left = { field: target, press: presses };
    },
    true,
  );
}

/** In which field somebody typed until the press that has opened a dialog. */
function fieldBehind(dialog: HTMLElement) {
  // A finger would get the keyboard over the page each time.
  if (isTouched) return undefined;
  const { activeElement } = document;
  if (isField(activeElement) && !dialog.contains(activeElement)) return activeElement;
  return left?.press === presses ? left.field : undefined;
}

/** Typing goes on there, unless the dialog has led elsewhere. */
function typeOnIn(field: HTMLElement) {
  const { left: x, top: y, width, height } = field.getBoundingClientRect();
  const front = document.elementFromPoint?.(x + width / 2, y + height / 2);
  if (!isField(document.activeElement) && front === field) field.focus();
}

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
  const field = fieldBehind(dialog);
  // Enter would press the button again that has opened it.
  const { activeElement } = document;
  if (activeElement instanceof HTMLButtonElement && !dialog.contains(activeElement)) {
    activeElement.blur();
  }
  if (!dialogs.length) window.addEventListener('keydown', handleKey, true);
  dialogs = [...dialogs, dialog];
  return () => {
    dialogs = dialogs.filter((other) => other !== dialog);
    // Once the dialog is off the screen.
    if (field) setTimeout(() => typeOnIn(field));
    if (!dialogs.length) window.removeEventListener('keydown', handleKey, true);
  };
}
