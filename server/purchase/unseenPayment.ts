import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleForm } from '../../src/bill/saleForm';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import type { WholesaleBill } from '../chain/wholesale';
import { tellPeople } from '../core/background/tellPeople';
import { may, maySee } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { get, records } from '../core/records/record';
import { quoted } from '../core/texts/say';
import { paidBefore } from './paidBefore';

type Kind = 'purchase' | 'purchaseOrder';

const { payingMoney } = Features.provider;

/** Whoever takes goods in says how they are paid if he sees what they cost; a deposit is for who may pay suppliers. */
const saysPayment = (kind: Kind, session: Session) =>
  maySee(Generals.purprice, session) && (kind === 'purchase' || may(payingMoney, session));

/**
 * How a supplier's bill is paid as it is taken in. Of who isn't asked, what the supplier has got by his own books has left
 * the account where the shop's money usually is, and nobody pays it again.
 */
export function paymentOf(
  kind: Kind,
  bill: WholesaleBill,
  given: SaleForm['payways'] | undefined,
  session: Session,
): SaleForm['payways'] {
  if (saysPayment(kind, session)) return given ?? [];
  const { paidMoney: money } = paidBefore(bill, session);
  const usual = { shopId: session.shopId, flag: 1, defaultFlag: 1 };
  const [account] = records('account', usual, session);
  if (!money || !account) return [];
  const typeId = PayTypes[account.chanId] ?? 1;
  return [{ typeId, accountId: account.id, money, payFlag: 1, tallyType: 1 }];
}

const TAGS = { purchase: 'supplierPaidBefore', purchaseOrder: 'supplierPaidOrder' };

/** Somebody who may pay suppliers may know of another account. */
export function tellOfPayment(kind: Kind, billId: number, session: Session) {
  const { billNo, form } = get(kind, billId, session);
  const [way] = (form as SaleForm).payways;
  if (!way || saysPayment(kind, session)) return;
  const { name } = get('account', way.accountId, session);
  const message = {
    title: '供应商的单据已付款',
    content: `单据${billNo}已记为从${quoted(name)}付款，如由其他账户付款，请修改该单据`,
    tagOne: TAGS[kind],
    body: { billId },
  };
  tellPeople([payingMoney], message, session);
}
