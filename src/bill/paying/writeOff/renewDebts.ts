import { runInAction } from 'mobx';
import { minus, plus } from '../../../core/numbers/DecimalMath';
import { findAnswer } from '../../../net/findAnswer';
import { BillApiSvc } from '../../editor/BillApiSvc';
import type { SettledBills } from '../../editor/SettledBills';
import type { SaleEditorStore } from '../../sale/SaleEditorStore';
import type { OpenBill } from './VerifyBillListStore';

const balanceOf = (bills: readonly Pick<OpenBill, 'balance'>[]) =>
  plus(0, ...bills.map(({ balance }) => balance));

/**
 * What remains of the bills that were chosen, by those that are open now. What the customer has paid since
 * lies beside his debts, and counts for them.
 */
function leftOf(
  { billIds, newestId = Number.POSITIVE_INFINITY }: SettledBills,
  open: readonly Pick<OpenBill, 'id' | 'balance'>[],
): SettledBills {
  const ids = new Set(billIds.split(','));
  const chosen = open.filter(({ id }) => ids.has(String(id)));
  const others = open.filter((bill) => !chosen.includes(bill));
  const paid = others.filter(({ id, balance }) => id > newestId && balance > 0);
  const isPaid = balanceOf(chosen) < 0 && paid.length > 0;
  const left = isPaid ? [...chosen, ...paid] : chosen;
  const balance = balanceOf(left);
  if (!left.length || (isPaid && balance >= 0)) return { billIds: '', balance: 0 };
  return { billIds: left.map(({ id }) => id).join(), balance, newestId };
}

/** Nobody heard of it, but the bill may have settled them itself. */
const mayBeSaved = ({ sent }: SaleEditorStore) =>
  sent &&
  findAnswer(sent).then(
    (answer) => answer !== undefined,
    () => true,
  );

/**
 * Looks whether the customer has paid elsewhere what he is to pay back with this sale: it isn't taken again.
 * Gives how much that is.
 */
export async function renewDebts(bill: SaleEditorStore): Promise<number> {
  const { customer, buyer, verifySaleInfo: chosen } = bill;
  const owed = () => minus(buyer.repaidMoney, bill.verifySaleInfo.balance);
  const before = owed();
  if (!customer || (!chosen.billIds && !buyer.repaidMoney)) return 0;
  if (await mayBeSaved(bill)) return 0;
  await buyer.readBalance(customer.id);
  if (chosen.billIds) {
    const verifyBillId = buyer.finIoId || undefined;
    const jsonParam = { pageSize: 0, compId: customer.id, verifyBillId };
    const { data } = await BillApiSvc.fetchOpenBills({ jsonParam });
    if (bill.verifySaleInfo !== chosen) return 0;
    runInAction(() => {
      bill.verifySaleInfo = leftOf(chosen, data?.rows ?? []);
      bill.scorePayment.fit();
    });
  }
  // The next sale may have begun meanwhile.
  return bill.customer === customer ? minus(before, owed()) : 0;
}
