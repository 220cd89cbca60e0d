import { codeFreeFields } from './codeFreeFields';

interface FieldEvent {
  currentTarget: HTMLInputElement;
}

let pressed: HTMLInputElement | undefined;
let replacedAll = false;

function noteReplaced({ target }: Event) {
  const { value, selectionStart, selectionEnd } = target as HTMLInputElement;
  replacedAll = selectionStart === 0 && selectionEnd === value.length;
}

/**
 * Props of a text field for a number. What it holds is selected when it gets the focus, so that
 * typing replaces it. A press sets the cursor after the focus has come, hence the second selection.
 * A timer would do too, but on a slow device the first digit can be faster, and the second would
 * replace it.
 */
export const numberEntry = (onFocus?: () => void): object => ({
  onFocus({ currentTarget }: FieldEvent) {
    codeFreeFields.add(currentTarget);
    currentTarget.addEventListener('beforeinput', noteReplaced);
    currentTarget.select();
    onFocus?.();
  },
  onMouseDown({ currentTarget }: FieldEvent) {
    pressed = document.activeElement === currentTarget ? undefined : currentTarget;
  },
  onClick({ currentTarget }: FieldEvent) {
    // Beside its number a tap sets the cursor before the first digit: 517 typed there over 500 would be 517500.
    if (pressed === currentTarget || !currentTarget.selectionEnd) currentTarget.select();
    pressed = undefined;
  },
});

/** Whether the last key or paste replaced all that such a field held. */
export const hasReplacedAll = () => replacedAll;
