/**
 * A name as it is compared: capitals, blanks, dashes, wide letters and signs that nobody sees make no other one.
 * Between two numbers a dash tells how far they reach.
 */
export const plainName = (name: unknown) =>
  String(name ?? '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/[\s\p{Cf}]/gu, '')
    .replace(/\p{Pd}+/gu, (dash, at: number, whole: string) =>
      /\d/.test(whole.charAt(at - 1)) && /\d/.test(whole.charAt(at + dash.length)) ? '-' : '',
    );
