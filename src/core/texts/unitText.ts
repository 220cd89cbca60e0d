import { t } from './i18n';
import { spaced } from './punctuation';

/** A unit as it stands behind its number. A name that the shop chose stays; "pc" is the language's own. */
export const unitText = (num: unknown, unit = '') =>
  unit === t('numUnit', { num: 1 }).trim() ? t('numUnit', { num }).trim() : unit;

/** So many of a unit: "1 pc", "24 pcs", "24件". */
export const inUnits = (num: unknown, unit?: string) => spaced(num, unitText(num, unit));
