import { plus, times } from '../core/numbers/DecimalMath';
import { BillCustomPayModelType } from './BillCustomPayModelType';
import type { SaleFormPayWay } from './saleForm';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

/** Gift money that had paid goods becomes gift money again when they come back, without anybody choosing that way. */
export function giftsBack(
  payways: readonly Pick<SaleFormPayWay, 'typeId' | 'money'>[],
  storedPaid = 0,
  giftPaid = 0,
): SaleFormPayWay[] {
  const chosen = payways
    .filter(({ typeId }) => [balancePay, storedGiftPay].some((type) => type === Number(typeId)))
    .map(({ money }) => times(money, -1));
  const money = plus(storedPaid, giftPaid, ...chosen);
  if (giftPaid >= 0 || money >= 0) return [];
  return [{ typeId: storedGiftPay, money, payFlag: 1, tallyType: 1 }];
}
