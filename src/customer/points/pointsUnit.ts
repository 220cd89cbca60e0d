import { t } from '../../core/texts/i18n';

/** The word behind a number of points. */
export const pointsUnit = (num: number | string = 0) => t('unit_score', { num });
