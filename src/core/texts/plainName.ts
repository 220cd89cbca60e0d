/**
 * A name as it is compared: capitals, blanks, dashes, wide letters and signs that nobody sees make no other one.
 * Between two numbers they do: 3-4 isn't 34, and 9 1/2 isn't 91/2.
 */
export const plainName = (name: unknown) =>
  String(name ?? '')
    .normalize('NFKC')
    .toLowerCase()
    .replace(/\p{Cf}/gu, '')
    .replace(/[\s\p{Pd}]+/gu, (gap, at: number, whole: string) =>
      /\d/.test(whole.charAt(at - 1)) && /\d/.test(whole.charAt(at + gap.length)) ? '-' : '',
    );
