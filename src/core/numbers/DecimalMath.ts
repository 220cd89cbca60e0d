import Big from 'big.js';

/** A number, or the text of a decimal number as fields and the server give it. */
export type Operand = number | string;

const HALF_AWAY_FROM_ZERO = 1;

// Amounts have few decimals. As whole ten-thousandths they add and multiply exactly and many
// times faster than in a decimal library, which matters while long bills and lists are drawn.
const UNIT = 10_000;
const UNIT_DECIMALS = 4;

/** The operand in ten-thousandths, or NaN if that isn't exactly a whole number. */
function toUnits(x: Operand): number {
  if (typeof x !== 'number') return Number.NaN;
  const units = Math.round(x * UNIT);
  return Math.abs(units) < 1e15 && units / UNIT === x ? units : Number.NaN;
}

/** An operand that isn't a number gives NaN, as in ordinary arithmetic. */
function exactly(operands: Operand[], calculate: (first: Big, ...others: Big[]) => Big): number {
  try {
    const [first, ...others] = operands.map((operand) => new Big(operand));
    return calculate(first, ...others).toNumber() + 0;
  } catch {
    return Number.NaN;
  }
}

export function plus(...operands: Operand[]): number {
  let units = 0;
  for (const operand of operands) {
    units += toUnits(operand);
    if (!Number.isSafeInteger(units)) {
      return exactly(operands, (first, ...others) => others.reduce((a, b) => a.plus(b), first));
    }
  }
  return units / UNIT;
}

export function minus(first: Operand, ...others: Operand[]): number {
  let units = toUnits(first);
  for (const operand of others) units -= toUnits(operand);
  if (Number.isSafeInteger(units)) return units / UNIT;
  return exactly([first, ...others], (a, ...rest) => rest.reduce((x, y) => x.minus(y), a));
}

export function times(a: Operand, b: Operand): number {
  const units = toUnits(a) * toUnits(b);
  if (Number.isSafeInteger(units)) return units / (UNIT * UNIT) + 0;
  return exactly([a, b], (x, y) => x.times(y));
}

/** A share of nothing is 0, so that reports without sales show 0%. */
export function divide(dividend: Operand, divisor: Operand): number {
  if (Number(divisor) === 0) return 0;
  const share = toUnits(dividend) / toUnits(divisor);
  return Number.isNaN(share) ? exactly([dividend, divisor], (x, y) => x.div(y)) : share + 0;
}

/** So close to a half, binary numbers could fall to its wrong side. */
const NEAR_HALF = 1e-6;

/** Rounds a share such as 33.333333, or gives NaN where that takes more care. */
function roundShare(x: Operand, digits: number): number {
  if (typeof x !== 'number') return Number.NaN;
  const step = 10 ** digits;
  const steps = Math.abs(x) * step;
  const isClear = steps < 1e9 && Math.abs((steps % 1) - 0.5) > NEAR_HALF;
  return isClear ? (Math.sign(x) * Math.round(steps)) / step + 0 : Number.NaN;
}

/** Halves go away from zero: 0.125 becomes 0.13, and -0.125 becomes -0.13. */
export function round(x: Operand, digits: number): number {
  const units = toUnits(x);
  if (Number.isNaN(units)) {
    const rounded = roundShare(x, digits);
    if (!Number.isNaN(rounded)) return rounded;
    return exactly([x], (value) => value.round(digits, HALF_AWAY_FROM_ZERO));
  }
  const step = 10 ** Math.max(0, UNIT_DECIMALS - digits);
  const rounded = Math.round(Math.abs(units) / step) * step;
  return (units < 0 ? -rounded : rounded) / UNIT + 0;
}

/** Arithmetic on money and quantities without binary rounding errors. */
export const DecimalMath = { plus, minus, times, divide, round };
