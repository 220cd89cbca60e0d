import { figureText } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ScorePayment } from '../../sale/ScorePayment';

/** Why a customer's points can't pay a part of this sale; empty where they can. */
export function lackText({ lack }: ScorePayment) {
  if (!lack) return '';
  if (lack.score) return t('fromPoints', { score: figureText(lack.score) });
  return lack.money ? t('pointsFromSale', { money: moneyText(lack.money) }) : t('pointsNeverPay');
}
