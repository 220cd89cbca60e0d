import { divide, minus, plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { BillFullRecord } from '../details/BillFullRecord';
import { splitRefund } from '../refund/splitRefund';

const OWN_MONEY: readonly number[] = Object.values(BillCustomPayModelType);

/** What goods of a sale, by line, bring back on accounts; nothing where their customer's own money has paid no part of them. */
export function backOnAccounts(
  { details = [], payways = [], waysBack }: BillFullRecord,
  nums: ReadonlyMap<number, number>,
): number | undefined {
  const worth = details.flatMap(({ id, num, returnNum = 0, moneyForReturn = 0 }) => {
    const back = nums.get(id);
    return back ? divide(times(moneyForReturn, back), minus(num, returnNum)) : [];
  });
  const ways = waysBack ?? payways.filter(({ payFlag }) => payFlag === 1);
  const back = splitRefund(plus(0, ...worth), ways, stores.commonStore.priceScale);
  const onAccounts = back.filter(({ typeId }) => !OWN_MONEY.includes(Number(typeId)));
  if (onAccounts.length === back.length) return undefined;
  return plus(0, ...onAccounts.map(({ money }) => money));
}
