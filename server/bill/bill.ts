import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { decimalsThen } from '../../src/bill/editor/decimalsThen';
import { isOnline } from '../../src/bill/payment/onlineWays';
import type { MoneyDay, SaleForm } from '../../src/bill/saleForm';
import { type Bill, type BillKind, KINDS, steps } from '../core/billKinds';
import { priceScale, toPrice } from '../core/params';
import { joinShop } from '../core/people/knownTo';
import { mayDate } from '../core/people/limits';
import { type Handler, refuse, refuseEnded, type Session, writing } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { askFirst } from '../core/records/consent';
import { row, rows, run } from '../core/records/db';
import { addFlows, type Flow, post, total } from '../core/records/ledger';
import { nextBillNo } from '../core/records/nextBillNo';
import { isOwnSave, once, wasSent } from '../core/records/once';
import { dateText, find, get, insert, type Rec, roundMoney, update } from '../core/records/record';
import { resumeBuyer } from '../customer/stoppedBuyer';
import { bringBack } from '../goods/deletedGoods';
import { shareGoodsOf } from '../goods/styleShops';
import { openDeposits } from '../orders/orderDeliveries';
import { returnEnded } from '../points/endedScore';
import { earnedScore } from '../points/points';
import { settleLevel } from '../points/vipLevels';
import { returnsOf } from '../sale/goodsLeft';
import { originsOf } from '../sale/lastBought';
import { storedLimits } from '../sale/storedShares';
import { NEXT } from '../standing/entry';
import { accountBefore } from '../standing/standingOf';
import { askMoneyDay, isCounted, laterMoneyOf, todaysMoneyOf } from './accountMoney';
import { noteCancellation, noteEdit } from './billChanges';
import { headOf, keptParts } from './billForm';
import { checkOrigins, linesOf, piecesOf, saveLines } from './billLines';
import {
  accountMoney,
  balancesOf,
  billBalance,
  isPrincipal,
  isStored,
  keepsDebtApart,
  mayOwe,
  plainDue,
  principalOf,
  seenMoney,
  splitStored,
} from './billMoney';
import { checkMoneyStays } from './moneyStays';
import {
  checkGivingBack,
  checkOnlineAccounts,
  goesBackByItself,
  withoutClaims,
} from './onlineMoney';
import { checkBillOperator } from './operators';
import { checkDay, checkDirection, checkPayments } from './payments';
import { flowsOf, guardStock, postBill } from './postBill';
import { soldMoney } from './sold';
import { pendedBill, suspend } from './suspendedBill';
import { dayOfSale, isUnsold, markLines } from './unsold';

export function checkInForce(bill: Rec) {
  if (bill.flag !== 1) refuseEnded('单据已作废，不能修改');
}

/** The bill on which goods came back without a word of where they had been sold. */
const returnedOn = (bill: number) =>
  row<{ billNo: string }>(
    `SELECT json_extract(rec.data, '$.billNo') billNo FROM flow JOIN rec ON rec.id = flow.bill
     WHERE flow.what = 'returned' AND flow.a IN (SELECT id FROM line WHERE bill = ?) LIMIT 1`,
    bill,
  )?.billNo;

const takenBackOn = (bill: number) =>
  rows<Flow>("SELECT what, a, b, c, d, num FROM flow WHERE bill = ? AND what = 'returned'", bill);

/**
 * Where credit and recharged money are one purse, this of it pays nothing beside the bill: what earlier
 * bills that it settles had left, the deposits of other orders, and what its own deposit pays.
 */
function boundMoney(
  { main }: SaleForm,
  { verified = 0, prepaid = 0 }: Partial<Bill>,
  editedBill: number,
  session: Session,
) {
  if (keepsDebtApart(session)) return 0;
  const isDelivery = Number(main.srcType) === BillRecordType.OrderBill;
  const ownOrder = isDelivery ? Number(main.relBillId) || 0 : 0;
  const others = openDeposits(Number(main.compId) || 0, editedBill, ownOrder);
  return sum([Math.max(0, verified), prepaid, others]);
}

/** The day of a bill; a sale that nobody had paid yet is of the day on which it is paid. */
function dayOf(kind: BillKind, form: SaleForm, saved: Bill | undefined, session: Session) {
  const { main } = form;
  const proDate = String(main.proDate || dateText()).slice(0, 10);
  if (proDate === saved?.proDate) return isUnsold(saved) ? dayOfSale(saved) : proDate;
  checkDay(proDate);
  if (!mayDate(kind, { ...form, main: { ...main, proDate } }, session))
    refuse('您的岗位不能修改业务日期');
  return proDate;
}

const purseOf = ({ money }: ReturnType<typeof accountBefore>) =>
  sum([money.credit, money.recharged]);

/**
 * How much of the stored money that pays a sale is credit, and was never recharged. It is noted once: no month that is
 * paid to its seller changes unless the sale does.
 */
function creditPaid(
  { storedPaid }: Pick<Bill, 'storedPaid'>,
  { depositUsed = 0, prepaid = 0 }: Partial<Bill>,
  { compId, saved }: { compId: number; saved?: Bill },
  session: Session,
) {
  if (saved?.compId === compId && saved.storedPaid === storedPaid) return saved.creditPaid;
  const deposit = sum([depositUsed, -prepaid]);
  if (storedPaid <= deposit || keepsDebtApart(session)) return deposit;
  const { credit } = accountBefore(compId, saved?.id ?? NEXT).money;
  return Math.min(storedPaid, sum([deposit, credit]));
}

/**
 * Where recharged money and debts are one purse, nobody owes a sale as long as he has money there: what is left open takes
 * it, like any other payment with it. A changed one takes no more than he had then: what came later has its own place. What
 * it had left open stays so.
 */
function withOwnMoney(
  form: SaleForm,
  money: { due: number } & Partial<Bill>,
  saved: Bill | undefined,
  session: Session,
): SaleForm {
  const { main, payways = [] } = form;
  const compId = Number(main.compId) || 0;
  const isSale = ![BillRecordType.CollectionBill, BillRecordType.SaleReturnBill].some(
    (type) => type === Number(main.srcType),
  );
  if (compId <= 0 || !isSale || money.due <= 0 || keepsDebtApart(session) || !mayOwe(session)) {
    return form;
  }
  const { due, grouponPaid = 0, prepaid = 0 } = money;
  const wasOpen = saved?.compId === compId ? Math.max(0, -billBalance(saved)) : 0;
  const open = sum([due, -grouponPaid, -prepaid, -moneyOf(payways), -wasOpen]);
  if (open <= CENT) return form;
  const bound = boundMoney(form, money, saved?.id ?? 0, session);
  const typed = moneyOf(payways.filter(isPrincipal));
  const then = saved ? purseOf(accountBefore(compId, saved.id)) : Number.POSITIVE_INFINITY;
  const free = Math.min(
    sum([principalOf(compId, session), -bound]),
    storedLimits(money, session).principal,
    then,
  );
  const taken = toPrice(Math.min(open, sum([free, -typed])), session);
  if (taken <= 0) return form;
  const typeId = BillCustomPayModelType.balancePay;
  const known = payways.find((way) => Number(way.typeId) === typeId);
  const own = {
    typeId,
    payFlag: 1,
    tallyType: 1,
    ...known,
    money: sum([amount(known?.money), taken]),
  };
  return { ...form, payways: [...payways.filter((way) => way !== known), own] };
}

/** What a customer pays with his own money, gift money and points, which he has to have. */
function paidFromPurse(
  kind: BillKind,
  form: SaleForm,
  money: { due: number } & Partial<Bill>,
  saved: Bill | undefined,
  session: Session,
) {
  const { main, payways = [] } = form;
  const compId = Math.max(0, Number(main.compId) || 0);
  const bound = payways.some(isStored) ? boundMoney(form, money, saved?.id ?? 0, session) : 0;
  const isKept = saved?.compId === compId;
  const hadBefore = isKept ? saved : undefined;
  const stored = KINDS[kind].party
    ? splitStored(payways, compId, session, bound, hadBefore)
    : { storedPaid: 0, giftPaid: 0 };
  // What it pays beyond the goods would lie there as credit, to be had in cash.
  const giftLimit = KINDS[kind].due === 'later' ? 0 : Math.max(0, money.due);
  if (stored.giftPaid > giftLimit + CENT) refuse('赠送金只能支付本单货款');
  const usedScore = amount(main.usedScore);
  if (usedScore < 0) refuse('积分抵扣不正确');
  const availableScore = Math.max(total('score', compId), hadBefore?.usedScore ?? 0);
  if (usedScore > 0 && usedScore > availableScore) refuse('积分不足');
  return { ...stored, usedScore };
}

/** The head of a bill with everything that is worked out from its form. */
function workOut(kind: BillKind, given: SaleForm, editedBill: number, session: Session) {
  const { main, details = [] } = given;
  const saved = editedBill ? (get(kind, editedBill, session) as Bill) : undefined;
  const proDate = dayOf(kind, given, saved, session);
  checkPayments(kind, given.payways ?? [], saved, session);
  const { due } = KINDS[kind];
  const compId = Math.max(0, Number(main.compId) || 0);
  const money: { due: number } & Partial<Bill> =
    steps[kind]?.due?.(given, editedBill, session) ?? plainDue(kind, given, session);
  const form = kind === 'sale' ? withOwnMoney(given, money, saved, session) : given;
  const { payways = [] } = form;
  const isMoneyOnly = due === 'nothing';
  const isCollection = Number(main.srcType) === BillRecordType.CollectionBill;
  if (!isMoneyOnly && !isCollection && Math.abs(money.due - amount(main.totalMoney)) > CENT) {
    refuse(`应收金额不符：${amount(main.totalMoney)}，应为${roundMoney(money.due)}`);
  }
  if (!isMoneyOnly && !isCollection) checkDirection(payways, money.due, saved);
  const purse = paidFromPurse(kind, form, money, saved, session);

  const { id: _id, ver: _ver, ...head } = main;
  const quantities = details.map(({ num }) => amount(num));
  const bill = {
    ...head,
    id: editedBill,
    // What paid it beside its pay lines, only the steps of its kind can say.
    verified: 0,
    prepaid: 0,
    depositUsed: 0,
    grouponPaid: 0,
    ...money,
    ...purse,
    ...(kind === 'sale' && {
      creditPaid: creditPaid(purse, money, { compId, saved }, session),
      // What it lets off is known once it is saved.
      lapsed: undefined,
    }),
    kind,
    compId,
    proDate,
    srcType: Number(main.srcType) || BillRecordType.NormalBill,
    shopId: Number(main.shopId) || session.shopId,
    // Who names nobody leaves a saved bill to those whose it is.
    ownerId: Number(main.ownerId) || saved?.ownerId || session.userId,
    // Whoever shared the bill before it was edited has no part in it any more.
    ownerIds: String(main.ownerIds ?? ((!main.ownerId && saved?.ownerIds) || '')),
    totalNum: sum(quantities),
    salesNum: sum(quantities.filter((num) => num > 0)),
    backNum: sum(quantities.filter((num) => num < 0)),
    totalMoney: roundMoney(isMoneyOnly ? amount(main.totalMoney) : money.due),
    payMoney: accountMoney(payways),
    due: roundMoney(isMoneyOnly ? 0 : money.due),
    form: keptParts({ ...form, payways }),
    score: 0,
  } as unknown as Bill;
  get('shop', bill.shopId, session);
  for (const { accountId } of payways) {
    // Money on an account of nobody would be missing from every balance.
    if (accountId && find('account', accountId, session)?.shopId !== bill.shopId) {
      refuse('资金账户不存在');
    }
  }
  const bringsPoints = compId && (kind === 'sale' || kind === 'recharge');
  return bringsPoints ? { ...bill, ...earnedScore(bill, details, saved, session) } : bill;
}

/** Whether less came in online than before, or money went out that way. */
function givesOnlineMoney(bill: Bill, old?: Bill) {
  const online = (form?: Bill['form']) =>
    sum(
      (form?.payways ?? [])
        .filter((way) => isOnline(way) && Number(way.payFlag) === 1)
        .map(({ money }) => amount(money)),
    );
  return online(bill.form) < online(old?.form);
}

/** Saves a new or an edited bill of a kind; every bill that moves money or goods passes here. */
export function storeBill(kind: BillKind, given: SaleForm, asked: Session): Bill {
  const own = steps[kind] ?? {};
  const { party, letters } = KINDS[kind];
  const { main } = given;
  const old = find(kind, main.id, asked) as Bill | undefined;
  const formerLines = old ? linesOf(old.id) : [];
  const amounts = [old?.due, ...formerLines.map(({ money }) => money)];
  const session = old ? { ...asked, decimals: decimalsThen(priceScale(asked), amounts) } : asked;
  const shopId = Number(main.shopId) || session.shopId;
  if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (old) {
    checkInForce(old);
    if (old.shopId !== shopId) refuse('其他门店的单据不能修改');
    const returned = returnedOn(old.id);
    if (returned) refuse(`货品已在单据${returned}退回，不能修改`);
    if (old.verifiedBy) refuse('单据已被核销，不能修改');
  }
  if (Number(main.compId) > 0 && party) {
    const trader = get(party, main.compId, session);
    // He was on the open bill by his phone alone, and has been recognised since.
    const compId = party === 'sc_user_cust' && (trader as Rec<'sc_user_cust'>).joinedTo;
    if (compId) return storeBill(kind, { ...given, main: { ...main, compId } }, asked);
    joinShop(party, trader, session);
  }
  const prepared = own.prepare?.(given, session) ?? given;
  if (old && returnsOf(old.id).length) refuse('单据已有退货或发货，不能修改');
  const { details = [], payways = [] } = prepared;
  const isFromCustomer = party === 'sc_user_cust';
  const form = isFromCustomer
    ? { ...prepared, payways: withoutClaims(payways, old, session) }
    : prepared;
  checkOrigins(details, old?.id ?? 0, session);

  const givesAnew = !old || isOwnSave(given, old.id, session);
  const had = old && balancesOf(old.compId, session);
  const leaving = details.filter(({ num }) => KINDS[kind].stock * amount(num) < 0);
  return guardStock(shopId, [...leaving, ...formerLines], session, () => {
    if (old) {
      if (old.compId !== Number(main.compId)) returnEnded(old, session);
      // The customer's money and coupons count as if the edited bill had never been, but what he owed before it
      // depends on the goods that it took back.
      post(old.id, old.proDate, takenBackOn(old.id));
      own.undo?.(old, { givesAnew }, session);
    }
    const bill = workOut(kind, form, old?.id ?? 0, session);
    own.accept?.(bill, session, old);
    if (old && had) checkMoneyStays(old, bill, had, session);
    const { id: _id, ...fields } = bill;
    const billNo = old?.billNo ?? nextBillNo(letters, bill.proDate, session);
    const isOfToday = !old || old.createdDate.slice(0, 10) === dateText();
    const laterMoney = isOfToday
      ? todaysMoneyOf(bill, old, session)
      : laterMoneyOf(old, bill, given.moneyDay);
    const isMoved = laterMoney.length > 0 || old?.laterMoney;
    const values = { ...fields, billNo, ...(isMoved && { laterMoney }) };
    const saved = (
      old ? update(kind, old.id, values, session) : insert(kind, values, session)
    ) as Bill;
    saveLines(saved, details, session);
    if (isUnsold(saved)) {
      markLines(saved);
      // Its goods stay in stock, but nobody pays for what isn't there.
      const flows = flowsOf(saved, piecesOf(saved.id), session);
      guardStock(shopId, leaving, session, () => post(saved.id, saved.proDate, flows));
    }
    if (old) {
      const now = { bill: saved, lines: linesOf(saved.id) };
      noteEdit(kind, { bill: old, lines: formerLines }, now, session);
    }
    postBill(saved, session);
    bringBack([...details, ...formerLines], session);
    shareGoodsOf(details, session);
    if (givesOnlineMoney(saved, old)) checkOnlineAccounts(kind, saved);
    own.follow?.(saved, details, givesAnew, session, old, formerLines);
    // Whoever only buys or pays in loses nothing.
    if (old || saved.backNum < 0 || saved.payMoney < 0) {
      for (const custId of new Set([old?.compId, saved.compId])) settleLevel(custId, session);
    }
    return saved;
  });
}

/** What a customer has with a bill. What a phone is to pay, the till adds to it once it has come. */
function balancesWith(bill: Bill, session: Session) {
  const now = {
    ...balancesOf(bill.compId, session),
    orderRestMoney: openDeposits(bill.compId),
  };
  if (!isUnsold(bill)) return now;
  const { storedPaid, giftPaid, grouponPaid = 0 } = bill;
  const balance = sum([now.balance, storedPaid, giftPaid, grouponPaid, -soldMoney(bill)]);
  return { ...now, balance, score: roundMoney(now.score + bill.score) };
}

/** When the bills of a demonstration were entered; those of a shop are entered now. */
let past: { createdDate: string } | undefined;

export function enteredAt<Result>(createdDate: string, enter: () => Result): Result {
  past = { createdDate };
  try {
    return enter();
  } finally {
    past = undefined;
  }
}

/**
 * Saves what a form says of a bill. `more` are fields of its head that the method sets itself, `warningsOf` what else its
 * sender may not expect.
 */
export function saveBill(
  kind: BillKind,
  more?: string,
  warningsOf: () => string[] = () => [],
): Handler {
  const saidIn = (form: SaleForm, also = more): SaleForm => ({
    ...form,
    main: { ...headOf(kind, form.main, also), ...past },
  });
  const complete = once((given, session) => {
    const form = saidIn(given as SaleForm);
    const pended = pendedBill(kind, form, session);
    const { id: _id, ver: _ver, ...main } = form.main;
    const old = find(kind, form.main.id, session) as Bill | undefined;
    const bill = storeBill(kind, pended ? ({ ...form, main } as SaleForm) : form, session);
    if (pended) update('pend', pended.id, { flag: -1, doneBy: bill.id }, session);
    const warnings = [...warningsOf(), ...(steps[kind]?.warnings?.(bill, session, old) ?? [])];
    askFirst([...warnings, ...resumeBuyer(bill, old, session)], given);
    steps[kind]?.confirm?.(bill, form, session, old);
    return {
      val: bill.id,
      billNo: bill.billNo,
      ver: bill.ver,
      createdDate: bill.createdDate,
      // What a supplier is owed would tell what his goods cost.
      ...(bill.compId &&
        KINDS[kind].party !== 'sc_org_supp' &&
        seenMoney(balancesWith(bill, session), session)),
    };
  });
  return writing((form, session) => {
    if (!form.main) refuse('单据内容不完整');
    // An answer that got lost is given again, whatever has changed since.
    if (!wasSent(form, session)) checkBillOperator(kind, form as SaleForm, session);
    if (Number(form.isPend) !== 1) return complete(form, session);
    const { id, billNo, ver, createdDate } = suspend(
      kind,
      // An order that is put aside waits among the sales.
      saidIn(form as SaleForm, 'expectDate'),
      session,
    );
    return { val: id, billNo, ver, createdDate };
  });
}

/**
 * All that the bill did is as if it had never been. Only money of an earlier day, on which the drawers were
 * counted with it, stays there and goes back today, unless somebody says that it was noted wrongly then.
 */
function unpost(bill: Bill, asked: MoneyDay = 'today') {
  const { id, proDate, createdDate } = bill;
  const moneyDay = goesBackByItself(bill) ? 'today' : asked;
  const today = dateText();
  const isOfCountedDay = isCounted({ proDate, createdDate });
  const counted = rows<Flow & { proDate: string }>(
    "SELECT what, a, num, proDate FROM flow WHERE bill = ? AND +what = 'account' ORDER BY proDate",
    id,
    // Another day than the bill's own has only what was counted there.
  ).filter((flow) => isOfCountedDay || (flow.proDate !== proDate && flow.proDate < today));
  if (counted.length && moneyDay === 'ask') askMoneyDay(counted[0].proDate);
  if (moneyDay === 'then') return post(id, proDate, []);
  post(id, proDate, counted);
  const back = counted.map(({ what, a, num }) => ({ what, a, num: -num }));
  addFlows(id, today, back);
}

/** Takes a bill out of force. */
export function cancelBill(kind: BillKind, id: unknown, session: Session, moneyDay?: MoneyDay) {
  const bill = get(kind, id, session) as Bill;
  if (bill.flag !== 1) refuse('单据已作废');
  if (bill.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  const returned = returnedOn(bill.id);
  if (returned) refuse(`货品已在单据${returned}退回，不能作废`);
  if (returnsOf(bill.id).length) refuse('单据已有退货或发货，不能作废');
  if (bill.verifiedBy) refuse('单据已被核销，不能作废');
  steps[kind]?.mayEnd?.(bill, session);
  run('UPDATE line SET flag = -1 WHERE bill = ?', bill.id);
  const skus = linesOf(bill.id);
  const origins = originsOf(bill.id);
  returnEnded(bill, session);
  guardStock(bill.shopId, skus, session, () => unpost(bill, moneyDay));
  bringBack(skus, session);
  const cancelled = update(kind, bill.id, { flag: -1 }, session) as Bill;
  noteCancellation(kind, bill, session);
  checkOnlineAccounts(kind, bill);
  steps[kind]?.undo?.(bill, { isCancelled: true, origins }, session);
  // Gifts alone lead to no level.
  if (bill.payMoney || skus.length) settleLevel(bill.compId, session);
  return cancelled;
}

export const cancel = (
  kind: BillKind,
  warningsOf: (bill: number, session: Session) => string[] = () => [],
): Handler =>
  once((form, session) => {
    checkGivingBack(get(kind, form.id, session) as Bill, form, session);
    askFirst(warningsOf(Number(form.id), session), form);
    return { val: cancelBill(kind, form.id, session, form.moneyDay).id };
  });
