import { BillRecordType } from '../../src/bill/BillRecordType';
import { joinedLines } from '../../src/bill/editor/joinedLines';
import type {
  SaleForm,
  SaleFormLine,
  SaleFormMain,
  SaleFormSpecial,
} from '../../src/bill/saleForm';
import { round } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { storeBill } from '../bill/bill';
import { headOf } from '../bill/billForm';
import { costOf, linesMoney, linesOf } from '../bill/billLines';
import { favorOf, type MoneyForm, otherCostOf, REMOVED_GOODS } from '../bill/billMoney';
import { suspendedFor } from '../bill/suspendedBill';
import {
  atPaidPrices,
  checkTakenBack,
  costThere,
  keepSentBack,
  sendBack,
  toHeadOffice,
} from '../chain/sentBack';
import { tellOfDifference } from '../chain/tellOfDifference';
import { asUpstream, upstreamOfSupplier } from '../chain/upstreams';
import { addSteps, type Bill, KINDS, type Line } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { priceScale } from '../core/params';
import { isEdit, may, maySee, need } from '../core/people/rights';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { annotate, find, get, type Rec, roundMoney } from '../core/records/record';
import { listed } from '../core/texts/say';
import { skuTitle, styleOf } from '../goods/styles';
import { checkAwaited, noteDelivery, ORDER, orderLines } from '../orders/deliveries';
import { depositFor, portionOf } from '../orders/orderDeliveries';
import { lineKey } from '../stock/openGoods';
import { billsBackOf, boughtLineOf, checkPiecesLeft } from './boughtLine';
import { emptyCosts, fillCosts, filledBy, noteNewGoods } from './fillCosts';
import { backPrice } from './lastBrought';
import { nameSupplier } from './nameSupplier';
import { countForOrder } from './ownOrder';
import { pricedSince } from './pricedSince';
import { reopenReceipt } from './receipts';
import { tellUnpriced } from './tellUnpriced';

const { AgentBill, OrderBill, ScanBill, WrReturn, WrStockIn } = BillRecordType;

const CENTS = 2;

const codeOf = ({ matId, matCode }: SaleFormSpecial, session: Session) =>
  matCode ?? find('specialGoods', matId, session)?.code;

function goodsOf(form: MoneyForm, session: Session) {
  const removed = (form.specials ?? []).filter(
    (special) => codeOf(special, session) === REMOVED_GOODS,
  );
  return linesMoney(form.details ?? [], session) + moneyOf(removed);
}

/** Nobody makes a return of a purchase by a discount, or by costs below 0. So much the supplier has let off himself. */
export function checkFavor(form: MoneyForm, given: unknown, session: Session) {
  const favor = favorOf(form, session);
  const otherCost = otherCostOf(form, session);
  if (favor < 0 || otherCost < 0) refuse('抹零或其他费用不正确');
  const most = Math.abs(goodsOf(form, session)) + otherCost;
  if (favor > most + CENT && favor > amount(given) + CENT) refuse('优惠金额不能大于货品金额');
}

/** Lists of lines whose money has other decimals than the shop's own. */
const scales = new WeakMap<object, number>();

/** What a purchase or its order comes to; below 0 the supplier gives money back. */
export function purchaseDue(form: MoneyForm, session: Session) {
  const goods = goodsOf(form, session);
  const size = Math.abs(goods) + otherCostOf(form, session) - favorOf(form, session);
  const scale = scales.get(form.details ?? form) ?? priceScale(session);
  return round(goods < 0 ? -size : size, scale);
}

/** The decimals of a supplier who has the same bill in his own books. */
function scaleThere({ srcType, compId }: Fields<'srcType' | 'compId'>, session: Session) {
  if ([AgentBill, WrStockIn].includes(srcType)) return CENTS;
  const isTheirs = [ScanBill, WrReturn].includes(srcType);
  const upstream = isTheirs && upstreamOfSupplier(compId, session);
  return upstream ? priceScale(asUpstream(upstream, session)) : priceScale(session);
}

/** A shop that counts in whole yuan owes what the other one's books say, unless it has paid the rounded sum. */
function inTheirMoney(form: SaleForm, session: Session): SaleForm {
  const { main, details, payways = [] } = form;
  const rounded = purchaseDue(form, session);
  const paid = Math.abs(moneyOf(payways));
  const isOwn = Math.abs(amount(main.totalMoney) - rounded) > CENT;
  if (isOwn || (rounded && paid >= Math.abs(rounded) - CENT)) return form;
  const theirs = { ...form, details: agreed.has(details) ? details : atPaidPrices(form, session) };
  scales.set(theirs.details, scaleThere(main, session));
  return { ...theirs, main: { ...main, totalMoney: purchaseDue(theirs, session) } };
}

/** The order that a purchase brings goods of. */
const orderOf = ({ srcType, relBillId }: Fields<'srcType' | 'relBillId'>) =>
  Number(srcType) === OrderBill ? Number(relBillId) : 0;

type Kind = 'purchase' | 'purchaseOrder';

/** Lines that got their prices earlier in the same request, when a list was cut into several bills. */
const priced = new WeakSet<object>();

/** Lists of lines whose prices, with all other money of their bill, are the supplier's own. */
const agreed = new WeakSet<object>();

export const areAgreed = (lines: object[]) => agreed.add(lines);

/**
 * Who may not see what goods cost sends no prices. The bill gets those that it had, or its order has,
 * or else those of the goods; and nobody changes unseen what was agreed or paid.
 */
export function withPrices(kind: Kind, form: SaleForm, session: Session): SaleForm {
  if (maySee(Generals.purprice, session) || agreed.has(form.details)) return form;
  const { main } = form;
  const saved = find(kind, main.id, session) as Bill | undefined;
  const pended = suspendedFor(kind, form, session);
  const ordered = orderOf(main) ? linesOf(orderOf(main)) : [];
  const lines: SaleFormLine[] = saved ? linesOf(saved.id) : (pended?.details ?? []);
  const ids = new Set(form.details?.map(({ id }) => Number(id)));
  // Some editors have one line for what stands there at two prices.
  const former = lines.every(({ id }) => ids.has(Number(id))) ? lines : joinedLines(lines);
  const usualCost = (line: SaleFormLine) => {
    if (Number(main.srcType) === WrReturn) return costThere(line, main, session);
    return amount(line.num) < 0 ? backPrice(line, session, main.compId) : costOf(line, session);
  };
  const isReturn = ({ num }: Fields<'num'>) => amount(num) < 0;
  const kept = new Set((form.details ?? []).map(lineKey));
  /** The line on which the size, or the colour, is put right. */
  const correctedBy = (line: SaleFormLine) =>
    former.find(
      (one) =>
        !kept.has(lineKey(one)) &&
        one.tenantSpuId === line.tenantSpuId &&
        isReturn(one) === isReturn(line) &&
        usualCost(one) === usualCost(line),
    );
  const details = (form.details ?? []).map((line) => {
    if (priced.has(line)) return line;
    const { price, realPrice } = ordered.find(({ id }) => id === Number(line.relBillDetId)) ??
      former.find(({ id }) => id && id === Number(line.id)) ??
      former.find((one) => lineKey(one) === lineKey(line) && isReturn(one) === isReturn(line)) ??
      correctedBy(line) ?? { price: usualCost(line), realPrice: usualCost(line) };
    const money = roundMoney(amount(line.num) * amount(realPrice));
    const own = { ...line, price, realPrice, money };
    priced.add(own);
    return own;
  });
  const order = find('purchaseOrder', orderOf(main), session) as Bill | undefined;
  const { favorMoney = 0, otherCost = 0 } = order
    ? portionOf(order, { ...form, details }, session)
    : (saved ?? pended ?? {});
  const { specials = [], payways = [] }: Partial<SaleForm> = saved?.form ?? {};
  const whole = {
    ...form,
    details,
    specials,
    payways,
    main: { ...main, favorMoney, otherCost },
  };
  return { ...whole, main: { ...whole.main, totalMoney: purchaseDue(whole, session) } };
}

/** Whether an order still takes these goods, as the person who counted them saw it. */
function checkDelivery({ main, details = [] }: SaleForm, session: Session) {
  const order = get('purchaseOrder', main.relBillId, session) as Bill;
  checkAwaited('purchaseOrder', order);
  if (order.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (order.compId && order.compId !== Number(main.compId)) refuse('供应商与订单不符');
  // The bill itself, when the answer to its first save got lost.
  const own = new Map<number, number>();
  for (const { relId, num } of linesOf(Number(main.id) || 0)) {
    own.set(relId, (own.get(relId) ?? 0) + num);
  }
  const lines = new Map(orderLines(order.id).map((line) => [line.id, line]));
  for (const { relBillDetId, num, ...sku } of details) {
    const line = lines.get(Number(relBillDetId));
    if (!line || lineKey(line) !== lineKey(sku) || amount(num) <= 0) refuse('入库货品与订单不符');
    const left = sum([line.num, -line.deliverNum, own.get(line.id) ?? 0]);
    if (amount(num) <= left) continue;
    refuse(
      `货品${skuTitle(line, session)}只剩${left}件未入库，可能已由其他设备入库，请重新打开订单`,
    );
  }
}

/** The lines of a saved bill, if a form says the same of its goods: an editor has joined some of them. */
function keptLines(bill: Bill, details: SaleFormLine[]): SaleFormLine[] | undefined {
  const said = (lines: SaleFormLine[]) =>
    joinedLines(lines)
      .map((line) => [lineKey(line), amount(line.num), amount(line.realPrice), line.rem].join())
      .sort()
      .join(';');
  const saved = linesOf(bill.id);
  return said(saved) === said(details) ? saved : undefined;
}

/** Who may correct a saved bill doesn't decide by it that somebody else gets the money. */
function checkSupplier(old: Rec | undefined, form: SaleForm, session: Session) {
  const isMoved = old?.compId && old.compId !== Number(form.main.compId);
  if (isMoved && isEdit(form, old.id, session)) need(Features.provider.update, session);
}

/** What a bill pays a supplier beyond what he brings with it; of an order that is all. */
function paidAhead(bill: Bill) {
  const { kind, due, payMoney, salesNum, prepaid = 0 } = bill;
  const isBrought = KINDS[kind].due === 'goods' && salesNum > 0;
  const owed = isBrought ? Math.max(0, due) : 0;
  return sum([payMoney, prepaid, -owed]);
}

/**
 * Who buys goods pays for them, and gives suppliers money for nothing only where he may pay them. What was bought before
 * is a debt by now, and what is paid for goods that didn't come is credit, as if they had gone back.
 */
function checkPaid(bill: Bill, session: Session, old?: Bill) {
  const before = old ? Math.max(0, paidAhead(old)) : 0;
  // What isn't used up in the end would be nobody's.
  const nobodyHad = old?.compId ? 0 : before;
  if (!bill.compId && paidAhead(bill) > nobodyHad + CENT) refuse('请先选择供应商，再预付货款');
  if (may(Features.provider.payingMoney, session)) return;
  const moved = sum([bill.payMoney, -(old?.payMoney ?? 0)]);
  if (moved <= CENT) return;
  const isLater = old && isEdit({ main: bill }, old.id, session);
  const isDebt = isLater && moved > Math.max(0, sum([bill.due, -old.due])) + CENT;
  if (isDebt || paidAhead(bill) > before + CENT) {
    refuse('您没有给供应商付款的权限，不能预付或多付');
  }
}

/** A service that was bought is in no stock: whether it was ever done, only who may pay suppliers says. */
function checkServices(form: SaleForm, old: Rec | undefined, session: Session) {
  const { details = [], payways = [] } = form;
  const services = details.filter(
    ({ tenantSpuId, num }) => num > 0 && styleOf(tenantSpuId, session)?.servFlag === 1,
  );
  if (!services.length || may(Features.provider.payingMoney, session)) return;
  const forGoods = sum([purchaseDue(form, session), -linesMoney(services, session)]);
  const most = Math.max(0, forGoods, amount(old?.payMoney));
  const paid = moneyOf(payways);
  if (paid > most + CENT) refuse('您没有给供应商付款的权限，不能支付服务');
}

/** Only goods that an order brings point to a line of it. */
function withoutOrigins(form: SaleForm, session: Session) {
  const details = (form.details ?? []).map(({ relBillDetId: _origin, ...line }) => ({
    ...line,
    boughtLineId: boughtLineOf(line, session)?.id,
  }));
  if (agreed.has(form.details)) areAgreed(details);
  return { ...form, details };
}

/** What went back of a purchase is worth its prices, also once they are said or corrected. */
function priceSentBack(old: Bill, formerLines: Line[], session: Session) {
  for (const [back, details] of pricedSince(old, formerLines, session)) {
    storeBack(back, details, back.compId, session);
  }
}

function storeBack(back: Bill, details: Line[], compId: number, session: Session) {
  areAgreed(details);
  const main = { ...headOf('purchase', back as unknown as SaleFormMain), compId };
  const form = { ...back.form, main, details };
  const totalMoney = purchaseDue(form, session);
  const own = { ...session, shopId: back.shopId };
  storeBill('purchase', { ...form, main: { ...main, totalMoney } } as SaleForm, own);
}

/** What went back of a purchase to the supplier that it had by mistake: whole bills, and those with other goods, too. */
function sentToFormer(purchase: Bill, old: Bill | undefined, session: Session) {
  if (!old || old.compId === purchase.compId) return { whole: [], mixed: [] };
  const bills = billsBackOf(purchase.id, session).filter(({ compId }) => compId === old.compId);
  const isOfIt = (line: Line) => boughtLineOf(line, session)?.bill === purchase.id;
  const whole = bills.filter(({ id }) => linesOf(id).every(isOfIt));
  return { whole, mixed: bills.filter((back) => !whole.includes(back)) };
}

addSteps('purchase', {
  prepare(asked, session) {
    const given = agreed.has(asked.details) ? asked : toHeadOffice(asked, session);
    const { main } = given;
    const old = find('purchase', main.id, session);
    checkSupplier(old, given, session);
    // What came for an order changes by another delivery, unless nobody heard of this one yet.
    if (Number(main.srcType) === OrderBill && !orderOf(main)) refuse('采购订单不存在');
    if (old && orderOf(old) && old.hashKey !== main.hashKey) refuse('订单入库的单据不能修改');
    if (!agreed.has(given.details)) {
      checkTakenBack(given, session);
      checkPiecesLeft(given.details ?? [], Number(main.id) || 0, session);
    }
    const whole = withPrices('purchase', given, session);
    const edited = agreed.has(whole.details) ? undefined : (old as Bill | undefined);
    const kept = edited && keptLines(edited, whole.details);
    // What the head office has sent stays as it was sent, whatever else is changed of its bill.
    if (edited?.srcType === AgentBill && !kept) refuse('总部配货的货品不能修改');
    const form = kept && kept.length > whole.details.length ? { ...whole, details: kept } : whole;
    if (!agreed.has(form.details)) checkFavor(form, old?.favorMoney, session);
    checkServices(form, old, session);
    if (!orderOf(main)) return inTheirMoney(withoutOrigins(form, session), session);
    checkDelivery(form, session);
    return form;
  },
  due(form, editedBill, session) {
    const due = purchaseDue(form, session);
    // What was paid with the order isn't owed for its goods again.
    const others = sum((form.payways ?? []).map(({ money }) => amount(money)));
    return { due, ...depositFor(form, { due, others, principal: 0 }, editedBill, session) };
  },
  accept: checkPaid,
  mayEnd({ id }, session) {
    const [back] = billsBackOf(id, session);
    if (back) refuse(`货品已在单据${back.billNo}退回，不能作废`);
  },
  warnings(purchase, session, old) {
    const { whole, mixed } = sentToFormer(purchase, old, session);
    const numbersOf = (bills: Bill[]) => listed(bills.map(({ billNo }) => billNo));
    return [
      ...(whole.length ? [`退货单${numbersOf(whole)}也将改为新的供应商`] : []),
      ...(mixed.length ? [`退货单${numbersOf(mixed)}还有其他货品，供应商不变，请核对`] : []),
    ];
  },
  confirm(purchase, _form, session, old) {
    for (const back of sentToFormer(purchase, old, session).whole) {
      storeBack(back, linesOf(back.id), purchase.compId, session);
    }
  },
  follow(purchase, lines, _givesAnew, session, old, formerLines = []) {
    // What goes back tells no cost.
    const boughtNow = lines.filter(({ num }) => amount(num) > 0);
    if (purchase.partnerBillId) noteNewGoods(purchase, boughtNow, session);
    nameSupplier([...boughtNow, ...formerLines], session);
    tellOfDifference(purchase, session, old);
    const ordered = find('purchaseOrder', purchase.relBillId, session) as Bill | undefined;
    if (ordered) emptyCosts(ordered, session, boughtNow);
    fillCosts(purchase, [...boughtNow, ...filledBy(old), ...filledBy(ordered)], session);
    tellUnpriced(purchase, boughtNow, session);
    if (old) priceSentBack(old, formerLines, session);
    // What follows his own correction stands in his books already.
    if (!agreed.has(lines)) sendBack(purchase, session);
    const order = orderOf(purchase);
    if (order) noteDelivery('purchaseOrder', order, session);
    else countForOrder(purchase, session);
  },
  undo(purchase, { isCancelled }, session) {
    const filled = filledBy(purchase);
    emptyCosts(purchase, session);
    if (!isCancelled) {
      if (filled.length) annotate('purchase', purchase.id, { costsFilled: [] }, session);
      return;
    }
    fillCosts(purchase, filled, session);
    nameSupplier(linesOf(purchase.id), session);
    const order = orderOf(purchase);
    if (order) noteDelivery('purchaseOrder', order, session);
    else countForOrder(purchase, session);
    keepSentBack(purchase, session);
    reopenReceipt(purchase.id, session);
  },
});

addSteps('purchaseOrder', {
  prepare(given, session) {
    const old = find('purchaseOrder', given.main.id, session);
    if (old?.doneFlag) refuseEnded('订单已入库或已完成，不能修改');
    checkSupplier(old, given, session);
    if ((given.details ?? []).some(({ num }) => amount(num) < 0)) refuse('订单不能有退货');
    const whole = withPrices('purchaseOrder', given, session);
    if (!agreed.has(whole.details)) checkFavor(whole, old?.favorMoney, session);
    const { main, ...form } = withoutOrigins(whole, session);
    const diffNum = sum(form.details.map(({ num }) => amount(num)));
    const state = { doneFlag: ORDER.open, deliverNum: 0, diffNum };
    return { ...form, main: { ...main, ...state } };
  },
  due: (form, _editedBill, session) => ({ due: purchaseDue(form, session) }),
  accept: checkPaid,
  follow(order, lines, _givesAnew, session) {
    if (order.partnerBillId) noteNewGoods(order, lines, session);
  },
  undo(order, { isCancelled }, session) {
    if (!isCancelled) return;
    noteDelivery('purchaseOrder', order.id, session);
    reopenReceipt(order.id, session);
  },
});
