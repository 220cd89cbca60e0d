export const focusedInput = {
  /** Takes the focus from the text field that has it; false when none had. */
  blur(): boolean {
    const element = document.activeElement;
    const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
    if (isField) element.blur();
    return isField;
  },
};
