import type { TextKey } from '../../core/texts/i18n';

/** The last digit of rounded prices: the text that the field keeps, or why it can't be taken. */
export function checkMantissa(text: string): { mantissa: string; refusal?: TextKey } {
  if (text === '') return { mantissa: '' };
  if (!/^\d+$/.test(text)) return { mantissa: '', refusal: 'please_enter_positive_integer' };
  if (Number(text) > 9) return { mantissa: '', refusal: 'inputIntegerOfTenNum' };
  return { mantissa: String(Number(text)) };
}
