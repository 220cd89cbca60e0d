import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { payWayName } from '../payWayName';
import type { SaleFormPayWay } from '../saleForm';
import { withoutChange } from './withoutChange';

export interface PaidBill {
  payways?: readonly (SaleFormPayWay & { vxCaption?: Record<string, string> })[];
  /** Paid less due. */
  balance?: number;
  compId?: number;
  /** The parcel that was ordered for its goods. */
  logisNo?: string;
}

/**
 * Asks before a bill is cancelled, and says which money has to change hands again, and that the carrier
 * still comes for its parcel. For a purchase the shop had paid.
 */
export function cancelQuestion(question: TextKey, bill: PaidBill, isPurchase = false): string {
  const { payways = [], balance = 0, compId, logisNo } = bill;
  // What somebody unknown paid too much he got back at once.
  const change = compId || isPurchase ? 0 : Math.max(0, balance);
  const lines = withoutChange(payways, change)
    .filter(({ payFlag, money }) => Number(payFlag) === 1 && money)
    .map((way) => {
      const isGiven = way.money > 0 !== isPurchase;
      const money = moneyText(Math.abs(way.money));
      return t(isGiven ? 'givesMoneyBack' : 'getsMoneyBack', { way: payWayName(way), money });
    });
  const parcel = logisNo ? [t('parcelStaysOrdered', { no: logisNo })] : [];
  return [t(question), ...lines, ...parcel].join('\n');
}
