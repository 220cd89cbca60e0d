import { divide, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import type { TextKey } from '../../core/texts/i18n';

export interface TagValueRules {
  mustPositive?: boolean;
  mustInteger?: boolean;
}

/** Dots of the printer, typed as millimetres. */
const LAYOUT = ['marginTop', 'leftSize', 'lineMarginBottom'];
const DOTS = 8;

/** A value of a label template as it is typed. */
export function tagValueText(key: string, value: unknown): string {
  if (!LAYOUT.includes(key)) return String(value ?? '');
  return Number(value) ? String(divide(Number(value), DOTS)) : '';
}

/** What was typed, or what is wrong with it. */
export function readTagValue(
  key: string,
  text: string,
  { mustPositive = false, mustInteger = false }: TagValueRules = {},
): { value: number } | { problem: TextKey } {
  const isNumber = NumberUtl.isNumber(text);
  const typed = Number(text);
  const whole = Math.trunc(typed);
  if (isNumber && (!mustPositive || typed > 0) && (!mustInteger || whole > 0)) {
    const value = LAYOUT.includes(key) ? Number(times(typed, DOTS)) : typed;
    return { value: mustInteger ? Math.trunc(value) : value };
  }
  if (mustInteger && !(whole >= 1)) return { problem: 'pleaseInputWholeNumber' };
  return { problem: typed <= 0 ? 'please_enter_positive_number' : 'please_enter_number' };
}
