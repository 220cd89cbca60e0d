import { countText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import type { Transfer } from './ShopBill';

/** How many pieces had gone, and how many came; nothing where nobody has counted another number. */
export const countedText = ({ sentNum, totalNum = 0 }: Pick<Transfer, 'sentNum' | 'totalNum'>) =>
  sentNum
    ? t('transferCounted', { sent: countText(sentNum), come: countText(totalNum) })
    : undefined;
