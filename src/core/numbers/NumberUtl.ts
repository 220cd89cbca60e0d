import { divide, type Operand, plus, round, times } from './DecimalMath';

function toFixed(value: Operand, scale: number): number {
  return round(value, scale);
}

function isNumber(value: unknown): value is Operand {
  if (typeof value === 'number') return Number.isFinite(value);
  return typeof value === 'string' && /^-?(\d+\.?\d*|\.\d+)$/.test(value);
}

/** How many last characters of a scanned barcode may be left out, in the order to try. */
function trimDigit(setting?: string | null): number[] {
  return (setting?.match(/\d+/g) ?? []).map(Number).filter((count) => count > 0);
}

function prefixZero(n: number, width: number): string {
  return String(n).padStart(width, '0');
}

/** The whole price with the wanted last digit: 123.4 and 9 give 129. */
function dealCustomMantissa(mantissa: Operand, priceText: Operand): number {
  const price = Number(priceText);
  return price === 0 ? 0 : Math.floor(price / 10) * 10 + Number(mantissa);
}

export const NumberUtl = {
  toFixed,
  isNumber,
  trimDigit,
  prefixZero,
  dealCustomMantissa,
  NP: { plus, times, divide },
};
