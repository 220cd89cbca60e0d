/*
 * Turns a return sent by the page into a bill with negative amounts, once it fits what is left of
 * its sale. saveRefund rules out sales that can't be returned, compares the page's count of pieces
 * with the current one, caps each line, and lets checkPayways cap the payments. The split that
 * comes back replaces the payments sent, and saveBill gets the result. Cancelling such a return is
 * a separate matter: checkRefundStays stops it where money went back online.
 */
import { BillRecordType } from '../../src/bill/BillRecordType';
import { isOnline } from '../../src/bill/payment/onlineWays';
import type { SaleForm } from '../../src/bill/saleForm';
import { saveBill } from '../bill/bill';
import { linesOf } from '../bill/billLines';
import { isUnsold } from '../bill/unsold';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { isChosen } from '../core/forms/isChosen';
import { shopMoney, smallestMoney } from '../core/params';
import { checkSecurityCode } from '../core/people/securityCode';
import { refuse, type Session } from '../core/people/session';
import { CENT, moneyOf, sum } from '../core/records/amounts';
import { once } from '../core/records/once';
import { get } from '../core/records/record';
import { refuseOutdated } from '../core/records/seen';
import type { Standing } from '../standing/standing';
import { standingOf } from '../standing/standingOf';
import { returnedOf } from './goodsLeft';
import { checkWaysBack, moneyLeft, onlineMoneyLeft, splitPurse } from './moneyBack';

/** A return as the page sends it, with what its boxes say of points and vouchers. */
type RefundForm = SaleForm &
  Fields<
    'securityCode' | 'returnUsedScore' | 'deductScore' | 'revokeGroupon' | 'deleteBilledCash'
  > & { main: Fields<'relBillLeft'> };

function checkPayways(sale: Bill, standing: Standing, form: RefundForm, session: Session) {
  const { main, payways: ways } = form;
  // Refunds are negative here. The negated test also catches text that is no number, since NaN
  // fails every comparison.
  if (ways.some(({ money }) => !(Number(money) <= 0))) refuse('退款金额不正确');
  const paid = -moneyOf(ways);
  const worth = -Number(main.totalMoney);
  const left = moneyLeft(standing);
  // Without a customer, what was never paid is not paid out: of goods worth 100 with 30 unpaid, at
  // most 70 goes back. With a customer the whole worth is the limit.
  const most = sale.compId ? worth : Math.max(0, worth - left.unpaid);
  if (paid > most + CENT) refuse('退款金额超过可退金额');
  const split = splitPurse(ways, left, session);
  checkWaysBack(worth, split, left);
  const online = -moneyOf(ways.filter(isOnline));
  // Without online money no code is asked for, so the check below has to stay behind this return.
  if (!online) return split;
  if (online > onlineMoneyLeft(sale) + CENT) refuse('在线退款金额超过可退金额');
  checkSecurityCode(form, session);
  return split;
}

/** Takes goods of a sale back, with the money, points, coupons and cash that belong to them. */
export const saveRefund = once((given, session) => {
  const form = given as RefundForm;
  const { main, details = [] } = form;
  const sale = get('sale', main.relBillId, session) as Bill;
  if (Number(main.id)) refuse('退货单不能修改');
  if (sale.flag !== 1) refuse('单据已作废，不能退货');
  if (sale.srcType === BillRecordType.SaleReturnBill) refuse('退货单不能再退货');
  if (isUnsold(sale)) refuse('单据还未付款，货品未售出，请作废单据');
  if (sale.timesCardId) refuse('次卡消费单不能退货，请作废');
  if (sale.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (!details.length) refuse('请选择要退的货品');

  const standing = standingOf(sale) ?? refuseOutdated('单据');
  const held = standing.goods?.lines ?? refuse('原单据明细不存在');
  const { relBillLeft, ...head } = main;
  const back = returnedOf(sale.id);
  // Pieces of the sale that are still out: lines with a positive count, less what earlier returns
  // brought back. Lines that were returns themselves don't count.
  const left = sum(
    linesOf(sale.id).flatMap(({ id, num }) => (num > 0 ? [num, -(back.get(id) ?? 0)] : [])),
  );
  // If the page saw another count, somebody has returned goods since it was loaded. A page that
  // sends no count passes.
  if (Math.abs((relBillLeft ?? left) - left) >= CENT) refuseOutdated('单据');
  // Adds up the pieces per line of the sale, as one line may be named twice: with 3 left, two
  // entries of -2 make 2, then 4, and the second is refused.
  const now = new Map<number, number>();
  for (const { relBillDetId, num, money: refunded } of details) {
    const id = Number(relBillDetId);
    const line = held.get(id) ?? refuse('原单据明细不存在');
    const count = (now.get(id) ?? 0) - Number(num);
    if (!(Number(num) < 0) || count > line.num + 1e-9) refuse('退货数量超过可退数量');
    now.set(id, count);
    // The share of the line's money that these pieces carry: one of 3 pieces worth 90 brings at
    // most 30, plus the shop's smallest money for rounding.
    const most = (line.money * -Number(num)) / line.num;
    if (-Number(refunded) > most + smallestMoney(shopMoney(session)))
      refuse('退款金额超过可退金额');
  }
  if (Number(main.totalMoney) > 0) refuse('退款金额不正确');
  const payways = checkPayways(sale, standing, form, session);

  // The code has done its work in checkPayways and stays out of the bill. Fields set after the
  // spread win over what the page sent.
  const { securityCode: _code, ...own } = form;
  return saveBill('sale')(
    {
      ...own,
      // Where nobody was asked, nobody has chosen to leave it to the customer.
      deleteBilledCash: isChosen(form.deleteBilledCash),
      revokeGroupon: isChosen(form.revokeGroupon),
      deductScore: isChosen(form.deductScore),
      returnUsedScore: isChosen(form.returnUsedScore),
      main: {
        ...head,
        compId: sale.compId,
        shopId: sale.shopId,
        // Whoever takes the goods back hasn't sold them.
        ownerId: sale.ownerId,
        ownerIds: sale.ownerIds,
        usedScore: 0,
      },
      payways,
    },
    session,
  );
});

/** Money that went back online is with the customer: no cancellation brings it home. */
export function checkRefundStays({ srcType, relBillId, form }: Bill) {
  if (srcType !== BillRecordType.SaleReturnBill || !relBillId) return;
  if (form.payways.some((way) => isOnline(way) && Number(way.money) < 0)) {
    refuse('款项已在线退给客户，不能作废');
  }
}
