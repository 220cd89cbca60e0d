const LETTERS_OF_ONE = 70;
/** Longer messages come in parts, which need some letters to find together. */
const LETTERS_OF_A_PART = 67;
const BRACKETS = 2;

/** As how many text messages a text with the shop's signature is counted. */
export function smsCount(content = '', sign = '') {
  const letters = content.length + (sign ? sign.length + BRACKETS : 0);
  if (letters <= LETTERS_OF_ONE) return 1;
  return Math.floor((letters - LETTERS_OF_ONE) / LETTERS_OF_A_PART) + 2;
}
