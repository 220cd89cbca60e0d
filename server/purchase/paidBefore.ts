import { Generals } from '../../src/core/rights/Generals';
import type { WholesaleBill } from '../chain/wholesale';
import { maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { depositLeft, openDeposits } from '../orders/orderDeliveries';
import { ownOrderOf } from './ownOrder';
import { ownSuppliers } from './receipts';

/**
 * What a supplier's bill says of its payment. The deposit of the shop's own order pays it first. What he has noted beside
 * that, at most the price of the goods, somebody still has to say, unless he has got it in advance.
 */
export function paidBefore(
  bill: WholesaleBill,
  session: Session,
  seesCredit = maySee(Generals.providerBalance, session),
) {
  const { payMoney, depositMoney, totalMoney, goodsMoney, seller } = bill;
  const noted = sum([payMoney, depositMoney, goodsMoney, -totalMoney]);
  const order = ownOrderOf(bill, session);
  const prepaid = order ? Math.min(depositLeft(order), Math.max(0, goodsMoney)) : 0;
  if (noted * goodsMoney <= 0) return { prepaid, paidMoney: 0 };
  if (goodsMoney < 0) return { prepaid, paidMoney: Math.max(noted, goodsMoney) };
  const suppId = ownSuppliers(session).get(seller.uniCode)?.id ?? 0;
  const credit = seesCredit ? sum([total('balance', suppId), -openDeposits(suppId)]) : 0;
  const open = sum([Math.min(noted, goodsMoney), -prepaid, -Math.max(0, credit)]);
  return { prepaid, paidMoney: Math.max(0, open) };
}
