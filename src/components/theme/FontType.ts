/** What a text is for. `ScreenScale.font` gives the size on this device. */
export const FontType = {
  subTitle: 'subTitle',
  inputTitle: 'inputTitle',
  smallTitle: 'smallTitle',
  title: 'title',
  mediumTitle: 'mediumTitle',
  primaryTitle: 'primaryTitle',
  bigTitle: 'bigTitle',
  en_primaryTitle: 'en_primaryTitle',
  en_mediumTitle: 'en_mediumTitle',
} as const;

export type FontType = keyof typeof FontType;
