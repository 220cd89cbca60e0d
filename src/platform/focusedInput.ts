import { TextInput } from 'react-native';

export const focusedInput = {
  /** Whether a text field has the focus. */
  exists: () => Boolean(TextInput.State.currentlyFocusedInput()),

  /** Takes the focus from the text field that has it; false when none had. */
  blur(): boolean {
    const input = TextInput.State.currentlyFocusedInput();
    input?.blur();
    return Boolean(input);
  },

  /** Says which part of its text the next key replaces, once the field has that text. */
  select(start: number, end: number) {
    const input = TextInput.State.currentlyFocusedInput() as TextInput | undefined;
    // Until it is drawn again, the phone takes this for an answer to an older key.
    requestAnimationFrame(() => input?.setSelection(start, end));
  },
};
