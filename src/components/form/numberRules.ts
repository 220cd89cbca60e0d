import { t } from '../../core/texts/i18n';
import type { InputRule } from '../popup/checkRules';

/** A typed number without zeros that say nothing: "007" is "7", ".5" is "0.5". */
export function fixNumber(text: string): string {
  if (/^0+$/.test(text)) return '0';
  return text.replace(/^0+(?=\d)/, '').replace(/^\./, '0.');
}

export const isNumberRule: InputRule = {
  pattern: /^-?(\d+\.?\d*|\.\d+)$/,
  message: () => t('inputNumberType'),
};

export const isPositiveNumberRule: InputRule = {
  pattern: /^(0|[1-9]\d*)(\.\d+)?$/,
  message: () => t('naturalNumber'),
};

export const isPositiveIntegerRule: InputRule = {
  pattern: /^[1-9]\d*$/,
  message: () => t('inputThanZero'),
};

export function createMaxDecimalPlacesRule(n: number): InputRule {
  return {
    validator: (text) => ({ valid: (text.split('.')[1] ?? '').length <= n }),
    message: () => t('inputMaxDecimalPlaces', { n }),
  };
}
