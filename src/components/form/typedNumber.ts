/**
 * What a number field takes of a typed text. The number keyboards of many countries have a comma where
 * the decimal point should be. In a pasted text it may stand between thousands, so there it stays, and
 * the number is refused.
 */
export function typedNumber(text: string, before: string): string {
  const number = text.replace(/\s/g, '');
  const isTyped = number.length === before.length + 1 && !/[,，]/.test(before);
  return isTyped ? number.replace(/[,，]/, '.') : number;
}
