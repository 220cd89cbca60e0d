import { t } from '../../core/texts/i18n';

/** A number as it can stand on a ticket: up to six digits, and two decimals. */
export function readable(num: number) {
  if (!/^\d{1,6}(\.\d{1,2})?$/.test(String(num))) throw new Error(t('input_num_limit'));
  return num;
}
