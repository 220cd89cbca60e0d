/**
 * Takes away what browsers and Android draw around a text field, and the line height of its text: an iPhone
 * would draw what is typed too low.
 */
export const plainField = {
  padding: 0,
  outlineStyle: 'solid',
  outlineWidth: 0,
  lineHeight: undefined,
} as const;
