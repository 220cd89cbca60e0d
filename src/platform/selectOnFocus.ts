/** Props of a text field whose text is selected when it gets the focus, so that typing replaces it. */
export const selectOnFocus = (onFocus: () => void): object => ({
  selectTextOnFocus: true,
  onFocus,
});
