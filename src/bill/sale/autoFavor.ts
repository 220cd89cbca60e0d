import { minus } from '../../core/numbers/DecimalMath';

const UNITS_TOO = 1;

/** The shop's rule for change that is wiped off by itself. */
export function parseFavorConfig(config?: string): { enable: boolean; rule: number } {
  const { enable = false, rule = 0 } = config ? JSON.parse(config) : {};
  return { enable: enable === true || Number(enable) === 1, rule: Number(rule) };
}

/** Rule 1 wipes off the units and decimals of an amount, any other rule the decimals. */
export const stepOf = (rule: number) => (rule === UNITS_TOO ? 10 : 1);

export function autoFavorMoney(amount: number, rule: number) {
  const step = stepOf(rule);
  return minus(amount, Math.floor(amount / step) * step);
}

export const favorKind = (rule: number) => (rule === UNITS_TOO ? 'unit' : 'decimal');
