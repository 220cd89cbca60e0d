import { codeFreeFields } from './codeFreeFields';

const LONGEST_GAP_MS = 100;
/**
 * In a field people type too, but nobody keeps up this pace for a whole code. Scanners can be set to wait 40 ms between
 * two signs, and over Bluetooth each takes longer still.
 */
const SCANNER_KEY_MS = 60;
const SHORTEST_CODE = 4;

/** What scanners type with these keys, alone and with Shift. */
const SIGNS: Record<string, string> = {
  Backslash: '\\|',
  BracketLeft: '[{',
  BracketRight: ']}',
  Comma: ',<',
  Equal: '=+',
  Minus: '-_',
  Period: '.>',
  Quote: '\'"',
  Semicolon: ';:',
  Slash: '/?',
  Space: '  ',
};
const SHIFTED_DIGITS = ')!@#$%^&*(';

/** The sign on the key itself, whichever language the keyboard is set to. */
function signOf({ code, key, shiftKey }: KeyboardEvent) {
  const [, letter, digit] = /^(?:Key([A-Z])|Digit(\d))$/.exec(code) ?? [];
  if (letter) return shiftKey ? letter : letter.toLowerCase();
  if (digit) return shiftKey ? SHIFTED_DIGITS[Number(digit)] : digit;
  return SIGNS[code]?.[Number(shiftKey)] ?? key;
}

const isAscii = (text: string) => /^[\x20-\x7e]*$/.test(text);

type Field = HTMLInputElement | HTMLTextAreaElement;

const isField = (target: EventTarget | null): target is Field =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

/** What a field holds, and which part of it typing would replace. */
function remember(field: Field): () => void {
  const { value: text, selectionStart, selectionEnd } = field;
  return () => {
    // React knows a field's text by its events, and overlooks one that is merely assigned.
    const value = Object.getOwnPropertyDescriptor(Object.getPrototypeOf(field), 'value');
    value?.set?.call(field, text);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.setSelectionRange(selectionStart, selectionEnd);
  };
}

/**
 * A scanner at a computer types its code like a keyboard, only faster, and ends it with Enter. One of
 * the `codeFreeFields` gets back what it held before; other fields keep the code as their text.
 */
export const terminalScanner = {
  /** `isFromField`: the code was on its way into one of the `codeFreeFields`. */
  subscribe(listener: (code: string, isFromField?: boolean) => void) {
    let typed = '';
    let signs = '';
    let firstTime = 0;
    let lastTime = 0;
    let restore = () => {};
    let lastTarget: EventTarget | null = null;

    function handleKey(event: KeyboardEvent) {
      const { target, timeStamp, key } = event;
      const field = isField(target) ? target : undefined;
      if (field && !codeFreeFields.has(field)) return;
      if (event.ctrlKey || event.metaKey || event.altKey) return;
      if (timeStamp - lastTime > LONGEST_GAP_MS || target !== lastTarget) typed = '';
      lastTime = timeStamp;
      lastTarget = target;
      if (!typed) {
        signs = '';
        firstTime = timeStamp;
        if (field) restore = remember(field);
      }
      if (key.length === 1) {
        typed += key;
        signs += signOf(event);
      }
      if (key !== 'Enter' || typed.length < SHORTEST_CODE) return;
      const code = isAscii(typed) ? typed : signs;
      typed = '';
      if (field && timeStamp - firstTime > code.length * SCANNER_KEY_MS) return;
      // The button that was pressed last still has the focus: Enter would press it again.
      event.preventDefault();
      event.stopPropagation();
      if (field) restore();
      listener(code, Boolean(field));
    }

    window.addEventListener('keydown', handleKey, true);
    return () => window.removeEventListener('keydown', handleKey, true);
  },
};
