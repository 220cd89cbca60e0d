import { t } from '../../core/texts/i18n';

const YEAR = 365;

/** Why a text can't be the shop's warning days; nothing for a good one. */
export function warningDaysFault(text: string): string | undefined {
  const days = Number(text);
  if (Number.isNaN(days)) return t('please_enter_number');
  if (days > YEAR) return t('salesWarningDaysCantThanYear');
  return days < 0 ? t('please_enter_positive_integer') : undefined;
}
