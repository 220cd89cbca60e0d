import type { SaleForm } from '../../src/bill/saleForm';
import { Features } from '../../src/core/rights/Features';
import { linesOf } from '../bill/billLines';
import { billBalance, movesSame } from '../bill/billMoney';
import { postBill } from '../bill/postBill';
import type { Bill } from '../core/billKinds';
import type { Fields, NamedSku } from '../core/forms/form';
import { shopMoney, smallestMoney } from '../core/params';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { get, update } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { isRefund } from '../points/points';
import { customerAccount } from '../standing/standingOf';
import { lineKey } from '../stock/openGoods';
import { type Bought, broughtFrom, stillHeld, takeLatest, worthsOf } from './lastBought';
import { refuseOthersMoney } from './othersMoney';

type Line = NamedSku & Fields<'num' | 'relBillDetId'>;

/** How many pieces of each colour and size come back without naming their sale. */
function looseBack(lines: Line[]) {
  const back = new Map<string, number>();
  for (const line of lines) {
    const num = amount(line.num);
    if (num >= 0 || Number(line.relBillDetId)) continue;
    back.set(lineKey(line), sum([back.get(lineKey(line)) ?? 0, -num]));
  }
  return back;
}

/**
 * Bills count in their order: what a customer has bought since stays his in the books, with its debt and all that it
 * brought him, so that an earlier bill can't take it back.
 */
export function refuseBoughtSince(
  { id, compId }: Fields<'id' | 'compId'>,
  details: Line[],
  session: Session,
) {
  if (!Number(id)) return;
  const former = looseBack(linesOf(Number(id)));
  const now = looseBack(details);
  for (const line of details) {
    const num = now.get(lineKey(line)) ?? 0;
    if (num <= (former.get(lineKey(line)) ?? 0)) continue;
    if (num <= sum(stillHeld(line, { compId, id }, session).map((bought) => bought.num))) continue;
    const since = stillHeld(line, { compId }, session).find(({ bill }) => bill > Number(id));
    if (!since) continue;
    const { billNo } = get('sale', since.bill, session);
    const code = styleOf(line.tenantSpuId, session)?.code ?? '';
    refuse(`货品${code}由后来的单据${billNo}售出，请另开新单退回`);
  }
}

/**
 * Gift money that had paid goods pays others that are taken for them. What is left of it is no money: it becomes gift money
 * again, and nobody pays it out. Gives the bill as it is then.
 */
export function returnGiftMoney(bill: Bill, session: Session, old?: Bill): Bill {
  const { id, compId, backNum } = bill;
  if (!compId || !(backNum < 0) || isRefund(bill)) return bill;
  if (old && movesSame(old, bill) && old.giftPaid >= 0) return bill;
  const gift = customerAccount(compId).bills.get(id)?.giftOut ?? 0;
  if (gift <= 0) return bill;
  const paidOut = sum([gift, -Math.max(0, billBalance(bill))]);
  if (paidOut > 0) refuse(`请少退${paidOut}元：这部分由赠送金支付，保存后会退回赠送金`);
  const giftPaid = sum([bill.giftPaid, -gift]);
  const changed = update('sale', id, { giftPaid }, session) as Bill;
  postBill(changed, session);
  return changed;
}

const isByVoucher = ({ bill }: Bought, session: Session) =>
  amount(get('sale', bill, session).grouponPaid) > 0;

/**
 * Vouchers come back by themselves with the last of their goods, which bring what was paid beside them, also in exchange.
 * Of goods that their customer didn't buy under his name nobody knows whose they are, but where only vouchers have paid
 * for such ones, they come back on their own sale's page.
 */
function refuseVoucherMoney(
  line: Line & Fields<'money'>,
  pieces: Bought[],
  { main, details = [] }: SaleForm,
  session: Session,
) {
  const paid = pieces.find((from) => isByVoucher(from, session));
  if (!paid) return;
  const isOwn = paid.compId > 0 && paid.compId === amount(main.compId);
  const ofStyle = details.filter((one) => Number(one.tenantSpuId) === Number(line.tenantSpuId));
  // Another size has the money of the voucher in it.
  if (isOwn || sum(ofStyle.map(({ num }) => amount(num))) >= 0) {
    const rounding = smallestMoney(shopMoney(session)) * sum(pieces.map(({ num }) => num));
    if (-amount(line.money) <= sum([...worthsOf(pieces, amount(main.id)), rounding])) return;
  }
  if (!isOwn) {
    const others = broughtFrom(line, main, session).filter((from) => !isByVoucher(from, session));
    if (sum(others.map(({ num }) => num)) >= (looseBack(details).get(lineKey(line)) ?? 0)) return;
  }
  const { billNo } = get('sale', paid.bill, session);
  refuse(`货品由单据${billNo}的团购券支付，请打开该单据退货`);
}

/** Goods may come back on a bill that names no sale. No stock ever tells whether a service did. */
export function checkLooseReturns(form: SaleForm, session: Session) {
  const { main, details = [] } = form;
  const { id, compId } = main;
  if (isRefund(main)) return;
  refuseOthersMoney(form, session);
  refuseBoughtSince(main, details, session);
  // What the edited bill took back before stays.
  const known = new Map(linesOf(Number(id) || 0).map((line) => [line.id, line]));
  const taken = new Map<number, number>();
  for (const line of details) {
    const num = amount(line.num);
    if (num >= 0) continue;
    const pieces = takeLatest(broughtFrom(line, { id, compId }, session), -num, taken);
    const former = known.get(Number(line.id));
    if (former && num >= former.num && amount(line.money) >= former.money) continue;
    const isService = styleOf(line.tenantSpuId, session)?.servFlag === 1;
    if (isService && !may(Features.sale.refund, session)) refuse('您没有退货的权限，不能退服务');
    refuseVoucherMoney(line, pieces, form, session);
  }
}
