import { isChineseLocale, t } from '../../core/texts/i18n';

/** The word behind a number of points. */
export const pointsUnit = () => t(isChineseLocale() ? 'score' : 'unit_score');
