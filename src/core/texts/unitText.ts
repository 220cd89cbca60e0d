import { t } from './i18n';
import { spaced } from './punctuation';

const pieces = (num: unknown) => t('numUnit', { num }).trim();

/** "pc" and "pcs" are the language's own; others are names that the shop chose. */
const isPiece = (unit = '') => [pieces(1), pieces(2)].includes(unit);

/** A unit as it stands behind its number. */
export const unitText = (num: unknown, unit = '') => (isPiece(unit) ? pieces(num) : unit);

/** So many of a unit: "1 pc", "24 pcs", "24件". */
export const inUnits = (num: unknown, unit?: string) => spaced(num, unitText(num, unit));
