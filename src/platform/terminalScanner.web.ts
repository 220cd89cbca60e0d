import { numberFields } from './numberFields';

const LONGEST_GAP_MS = 100;
/** In a field for a number people type too, but nobody keeps up this pace for a whole code. */
const SCANNER_KEY_MS = 40;
const SHORTEST_CODE = 4;

const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** React knows a field's text by its events, and overlooks one that is merely assigned. */
function setText(field: HTMLInputElement, text: string) {
  const value = Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value');
  value?.set?.call(field, text);
  field.dispatchEvent(new Event('input', { bubbles: true }));
  field.select();
}

/**
 * A scanner at a computer types its code like a keyboard, only faster, and ends it with Enter. A
 * field for a number gets back what it held before; other fields keep the code as their text.
 */
export const terminalScanner = {
  /** `isFromField`: the code was on its way into a field for a number. */
  subscribe(listener: (code: string, isFromField?: boolean) => void) {
    let typed = '';
    let firstTime = 0;
    let lastTime = 0;
    let former = '';
    let lastTarget: EventTarget | null = null;

    function handleKey(event: KeyboardEvent) {
      const { target, timeStamp, key } = event;
      const field = target && numberFields.has(target) ? (target as HTMLInputElement) : undefined;
      if ((isTextField(target) && !field) || event.ctrlKey || event.metaKey || event.altKey) return;
      if (timeStamp - lastTime > LONGEST_GAP_MS || target !== lastTarget) typed = '';
      lastTime = timeStamp;
      lastTarget = target;
      if (!typed) {
        firstTime = timeStamp;
        former = field?.value ?? '';
      }
      if (key.length === 1) typed += key;
      if (key !== 'Enter' || typed.length < SHORTEST_CODE) return;
      const code = typed;
      typed = '';
      if (field && timeStamp - firstTime > code.length * SCANNER_KEY_MS) return;
      // The button that was pressed last still has the focus: Enter would press it again.
      event.preventDefault();
      event.stopPropagation();
      if (field) setText(field, former);
      listener(code, Boolean(field));
    }

    window.addEventListener('keydown', handleKey, true);
    return () => window.removeEventListener('keydown', handleKey, true);
  },
};
