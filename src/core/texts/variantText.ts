/** Which piece of a style it is, as all lists say it: "T01 · Black · 32". What it hasn't got is left out. */
export const variantText = (color?: string | null, size?: string | null, code?: string | null) =>
  [code, color, size].filter(Boolean).join(' · ');
