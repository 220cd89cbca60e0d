import { codeFreeFields } from './codeFreeFields';

interface FieldEvent {
  currentTarget: HTMLInputElement;
}

let pressed: HTMLInputElement | undefined;

/**
 * Props of a text field for a number. What it holds is selected when it gets the focus, so that
 * typing replaces it. A press sets the cursor after the focus has come, hence the second selection.
 * A timer would do too, but on a slow device the first digit can be faster, and the second would
 * replace it.
 */
export const numberEntry = (onFocus?: () => void): object => ({
  onFocus({ currentTarget }: FieldEvent) {
    codeFreeFields.add(currentTarget);
    currentTarget.select();
    onFocus?.();
  },
  onMouseDown({ currentTarget }: FieldEvent) {
    pressed = document.activeElement === currentTarget ? undefined : currentTarget;
  },
  onClick({ currentTarget }: FieldEvent) {
    if (pressed === currentTarget) currentTarget.select();
    pressed = undefined;
  },
});
