/** Takes away what browsers and Android draw around a text field. */
export const plainField = { padding: 0, outlineStyle: 'solid', outlineWidth: 0 } as const;
