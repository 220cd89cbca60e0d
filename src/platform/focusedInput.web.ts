function focused() {
  const element = document.activeElement;
  const isField = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;
  return isField ? element : undefined;
}

export const focusedInput = {
  /** Whether a text field has the focus. */
  exists: () => Boolean(focused()),

  /** Takes the focus from the text field that has it; false when none had. */
  blur(): boolean {
    const field = focused();
    field?.blur();
    return Boolean(field);
  },

  /** Says which part of its text the next key replaces, once the field has that text. */
  select(start: number, end: number) {
    const field = focused();
    queueMicrotask(() => field?.setSelectionRange(start, end));
  },
};
