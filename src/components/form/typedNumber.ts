const POINTED_THOUSAND = /^-?[1-9]\d{0,2}\.\d{3}$/;
const LONE_POINT = /^-?\d*\.\d*$/;
const IN_PAIRS = /^-?\d{1,2}(,\d\d)+,\d{0,3}(\.\d*)?$/;
const GROUPED = /^(-?[1-9]\d{0,2})((?:,\d{3})+|(?:\.\d{3}){2,}|\.\d{3}(?=[.,]))(?!\d)([.,]\d*)?$/;

export interface NumberKind {
  isWhole?: boolean;
  canBeNegative?: boolean;
  /** Whoever types has commas before decimals, and points between thousands. */
  hasDecimalComma?: boolean;
  /** Where the shop is, 1.250 is more than a thousand, also for who reads 1,250.00 here. */
  hasPointedThousands?: boolean;
  /** A hundred thousand is 1,00,000. */
  hasPairs?: boolean;
  /** A scale shows 1.250 kg everywhere: a single point stands before parts, never behind a thousand. */
  isQuantity?: boolean;
}

/** Signs of Chinese and Japanese keyboards as all others have them, each in its place. */
export const narrow = (text: string) =>
  text.normalize('NFKC').replace('。', '.').replaceAll('、', ',');

/**
 * What a typed or pasted text says as a number, on its way there too: "-", "12.". Nothing when it can't
 * become one. The number keyboards of many countries have a comma where the decimal point should be;
 * between thousands three digits follow it, and maybe a point.
 */
export function typedNumber(text: string, kind: NumberKind = {}): string | undefined {
  const signs = narrow(text)
    .replace(/[\s\p{Sc}]/gu, '')
    .replace(/(\d)['’](?=\d{3})/g, '$1') // in Switzerland
    .replace('\u2212', '-');
  const isInPairs = kind.hasPairs && IN_PAIRS.test(signs);
  const isPointed = kind.hasPointedThousands && POINTED_THOUSAND.test(signs);
  const isWeighed = kind.isQuantity && LONE_POINT.test(signs);
  const marked = isInPairs
    ? signs.replaceAll(',', '')
    : !isWeighed && (kind.hasDecimalComma || isPointed)
      ? signs.replace(/[.,]/g, (mark) => (mark === ',' ? '.' : ','))
      : signs;
  const [, first, groups = '', rest = ''] = GROUPED.exec(marked) ?? [];
  const plain = first ? first + groups.replace(/\D/g, '') + rest : marked;
  const number = plain.replace(',', '.').replace(/^(-?)\.(?=\d)/, '$10.');
  const isNumber = /^-?\d*\.?\d*$/.test(number) && (number !== '' || text === '');
  if (!isNumber || (!kind.canBeNegative && number.startsWith('-'))) return undefined;
  return kind.isWhole ? number.replace(/(\d)\..*/, '$1') : number;
}
