/**
 * Props of a text field for a number. What it holds is selected when it gets the focus, so that
 * typing replaces it: 80 typed over 100 is 80, not 10080.
 */
export const numberEntry = (onFocus?: () => void): object => ({
  selectTextOnFocus: true,
  onFocus,
});

/** Whether the last key or paste is known to have replaced all that such a field held. */
export const hasReplacedAll = () => false;
