import { countText } from './figureText';
import { t } from './i18n';

/** A number of pieces: "1 pc", "3 pcs", "3件". */
export const piecesText = (num: number | string = 0) =>
  `${typeof num === 'number' ? countText(num) : num}${t('numUnit', { num })}`;
