import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleForm } from '../../src/bill/saleForm';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import type { WholesaleBill } from '../chain/wholesale';
import { tellPeople } from '../core/background/tellPeople';
import { maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { get, records } from '../core/records/record';
import { quoted } from '../core/texts/say';
import { paidBefore } from './paidBefore';

/**
 * How goods are paid as they come in. Who may not see what they cost isn't asked: what their supplier has got by his own
 * books has left the account where the shop's money usually is, and nobody pays it again.
 */
export function paymentOf(
  bill: WholesaleBill,
  given: SaleForm['payways'] | undefined,
  session: Session,
): SaleForm['payways'] {
  if (maySee(Generals.purprice, session)) return given ?? [];
  const { paidMoney: money } = paidBefore(bill, session);
  const [account] = records('account', usualAccount(session), session);
  if (!money || !account) return [];
  const typeId = PayTypes[account.chanId] ?? 1;
  return [{ typeId, accountId: account.id, money, payFlag: 1, tallyType: 1 }];
}

const usualAccount = ({ shopId }: Session) => ({ shopId, flag: 1, defaultFlag: 1 });

/** Somebody who sees it may know of another account. */
export function tellOfPayment(purBillId: number, session: Session) {
  const { billNo, form } = get('purchase', purBillId, session);
  const [way] = (form as SaleForm).payways;
  if (!way || maySee(Generals.purprice, session)) return;
  const { name } = get('account', way.accountId, session);
  const message = {
    title: '供应商的单据已付款',
    content: `采购单${billNo}已记为从${quoted(name)}付款，如由其他账户付款，请修改该单据`,
    tagOne: 'supplierPaidBefore',
    body: { billId: purBillId },
  };
  tellPeople([Features.provider.payingMoney], message, session);
}
