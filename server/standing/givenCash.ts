import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import type { SaleForm } from '../../src/bill/saleForm';
import { cancelBill, storeBill } from '../bill/bill';
import { cashBackBill } from '../bill/cashBackBill';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { annotate, get } from '../core/records/record';

/**
 * The cash of a sale comes to so much, as gift money on a recharge of its customer's own. What he has spent of it already
 * counts against what he gets next.
 */
export function bookCash(sale: Bill, giftsMoney: number, session: Session) {
  const { id: relBillId, compId, ownerId, proDate, shopId } = sale;
  const known = cashBackBill(relBillId);
  const own = { ...session, shopId };
  const isHis = known?.compId === compId;
  if (known && isHis && known.giftsMoney === giftsMoney) return;
  if (known && !(isHis && giftsMoney)) cancelBill('recharge', known.id, own);
  if (!giftsMoney) return;
  const main = { compId, shopId, ownerId, proDate, giftsMoney, relBillId };
  const source = { srcType: RechargeBillSrcType.billedCash, rechargeMoney: 0, totalMoney: 0 };
  const recharge = {
    main: { ...main, ...source, id: isHis ? known?.id : undefined },
    details: [],
    payways: [],
    fin: { balance: 0 },
  };
  // Its day is the sale's, also for who may choose none.
  storeBill('recharge', recharge as unknown as SaleForm, { ...own, isBoss: true });
}

/** Says what somebody has then, if he had spent some of the cash that is taken back from him. */
export function warnOfSpentCash({ compId }: Bill, before = 0) {
  const left = total('gift', compId);
  return left < Math.min(0, before) ? [`返现已使用，收回后客户的赠送金为${left}元。`] : [];
}

/** Whoever takes the cash of a sale back by hand goes on by hand: no later change gives it again. */
export function promiseNoCash(saleId: number, session: Session) {
  const { terms } = get('sale', saleId, session) as Bill;
  if (terms?.cash) annotate('sale', saleId, { terms: { ...terms, cash: undefined } }, session);
}
