import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { HIDDEN } from '../../src/core/texts/hidden';
import { searchFor } from '../../src/core/texts/searchable';
import { CustomerBillType } from '../../src/customer/customerTypes';
import { linesOf } from '../bill/billLines';
import { mayRead } from '../bill/billList';
import { keepsDebtApart, wayOfMoney } from '../bill/billMoney';
import { onlineSummary } from '../bill/saleBill';
import { isUnsold } from '../bill/unsold';
import { type Bill, type BillKind, KINDS } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { isOthersSale } from '../core/people/limits';
import { maySee, need } from '../core/people/rights';
import type { Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { seenCaption } from '../core/records/captions';
import { rows } from '../core/records/db';
import type { Counted } from '../core/records/ledger';
import { find, type Rec, roundMoney } from '../core/records/record';

interface Moved {
  id: number;
  num: number;
  data: string;
}

/** Everything that changed what a party has, from the first to the last. */
export function movesOf(party: number, what: Counted[], { unitId }: Session) {
  return rows<Moved>(
    `SELECT rec.id, sum(flow.num) num, rec.data FROM flow JOIN rec ON rec.id = flow.bill
     WHERE flow.what IN (SELECT value FROM json_each(?)) AND flow.a = ? AND rec.unitId = ?
     GROUP BY flow.bill ORDER BY flow.proDate, flow.bill`,
    JSON.stringify(what),
    party,
    unitId,
  ).map(({ id, num, data }) => ({ id, num, record: { ...JSON.parse(data), id } as Rec }));
}

const TYPES: Partial<Record<BillKind, number>> = {
  recharge: CustomerBillType.recharge,
  purchase: CustomerBillType.purchase1,
  supplierPayment: CustomerBillType.purchasePay,
  order: CustomerBillType.saleOrder,
  purchaseOrder: CustomerBillType.purchaseOrder,
};

export function bizTypeOf({ kind, srcType, due }: Bill) {
  if (kind === 'purchase' && due < 0) return CustomerBillType.purchaseReturn;
  if (kind !== 'sale') return TYPES[kind] ?? 0;
  if (srcType === BillRecordType.CollectionBill) return CustomerBillType.collectMoney;
  return srcType === BillRecordType.SaleReturnBill || due < 0
    ? CustomerBillType.saleReturn
    : CustomerBillType.sale1;
}

const isSaleOfGoods = ({ kind, srcType }: Bill) =>
  KINDS[kind].due === 'goods' && srcType !== BillRecordType.CollectionBill;

/** Sales and purchases that were paid at once move nothing between the shop and the party. */
function paidAtOnce(party: number, moved: Set<number>, { unitId }: Session) {
  const found = rows<{ data: string }>(
    `SELECT data FROM rec WHERE flag = 1 AND unitId = ? AND id IN
     (SELECT bill FROM line WHERE compId = ? AND kind IN ('sale', 'purchase') AND flag = 1)`,
    unitId,
    party,
  );
  return found
    .map(({ data }) => JSON.parse(data) as Rec)
    .filter(({ id }) => !moved.has(id))
    .map((record) => ({ id: record.id, num: 0, record }));
}

const day = (value: unknown, standard: string) => String(value || standard).slice(0, 10);

/**
 * What pays ordered goods alone, by the bills that it changes: below 0 where an order puts it aside, above 0 where a
 * delivery takes it.
 */
function depositMoves(bills: Bill[]) {
  const moves = new Map<number, number>();
  const used = new Map<number, number>();
  for (const { id, kind, relBillId, depositUsed } of bills) {
    if (kind !== 'sale' || !depositUsed) continue;
    moves.set(id, depositUsed);
    used.set(relBillId, sum([used.get(relBillId) ?? 0, depositUsed]));
  }
  for (const { id, kind, doneFlag, payMoney, due } of bills) {
    if (kind !== 'order') continue;
    // Of an order that is done with, the rest is the customer's own again.
    const deposit = (Number(doneFlag) || 0) < 2 ? Math.min(payMoney, due) : (used.get(id) ?? 0);
    moves.set(id, -deposit || 0);
  }
  return moves;
}

/** One bill as a statement shows it. What was given or paid by voucher counts as paid. */
function statementRow(bill: Bill, num: number, prepaid: number) {
  const isRecharge = bill.kind === 'recharge';
  // Of a sale that waits for a phone only the customer's own money was put aside.
  const isSold = isSaleOfGoods(bill) && !isUnsold(bill);
  // What is let off of a debt makes the goods cheaper.
  const isLetOff = bill.srcType === BillRecordType.CollectionBill;
  const totalMoney = isSold || isLetOff ? roundMoney(bill.due + amount(bill.verified)) : 0;
  const { id, billNo, proDate, createdDate, shopId, ownerId, rem, totalNum } = bill;
  return {
    id,
    billNo,
    proDate,
    createdDate,
    shopId,
    ownerId,
    rem,
    totalNum,
    totalMoney,
    bizType: bizTypeOf(bill),
    ...onlineSummary(bill),
    rechargeMoney: isRecharge ? roundMoney(num) : 0,
    payMoney: isRecharge ? 0 : roundMoney(num + totalMoney),
    ...(prepaid && { prepaid }),
    timesCardDeductionMoney: bill.timesCardDeductionMoney ?? 0,
  };
}

/** With what stands between the shop and the party after it. */
type StatementBill = ReturnType<typeof statementRow> & {
  balance: number;
  otherShopsMoney?: undefined;
};

/** What others sold, or other shops did, is a single row between two bills, which only says how much. */
type Elsewhere = Partial<Omit<StatementBill, 'otherShopsMoney'>> & {
  id: number;
  otherShopsMoney: number;
};

function addElsewhere(
  found: (StatementBill | Elsewhere)[],
  { id, proDate }: Rec,
  num: number,
  balance: number,
) {
  const before = found.at(-1)?.otherShopsMoney;
  if (before !== undefined) found.pop();
  const otherShopsMoney = roundMoney(num + (before ?? 0));
  // A bill is never found by its negative id. What was taken back since leaves nothing to tell.
  if (otherShopsMoney) found.push({ id: -id, proDate, otherShopsMoney, balance });
}

type Figure =
  | 'totalMoney'
  | 'payMoney'
  | 'rechargeMoney'
  | 'prepaid'
  | 'timesCardDeductionMoney'
  | 'otherShopsMoney';

/** Whose statement is asked for, and of which days, shop and bills. */
export type StatementForm = Fields<
  'compId' | 'proDateGte' | 'proDateLte' | 'shopId' | 'searchToken' | 'hasOnlinePay'
>;

/**
 * What stands between the shop and a party: a row for each bill, and balances that the rows lead from and
 * to. For one shop they are the same balances, since the party owes or has money only once. Deposits of a
 * customer's orders pay for their goods alone, as in all lists.
 */
export function statementOf(form: StatementForm, session: Session) {
  const isSupplier = Boolean(find('sc_org_supp', form.compId, session));
  need(isSupplier ? Features.provider.query : Features.customer.balanceNote, session);
  return balanceStatement(form, session);
}

/** The same for a page that asks for a right of its own. */
export function balanceStatement(form: StatementForm, session: Session) {
  const party = Number(form.compId);
  const from = day(form.proDateGte, '0000-01-01');
  const to = day(form.proDateLte, '9999-12-31');
  const shop = Math.max(0, Number(form.shopId) || 0);
  const what: Counted[] = keepsDebtApart(session) ? ['balance'] : ['balance', 'stored'];
  const moves = movesOf(party, what, session);
  // What a party brought from before stands under his own record.
  const initBalance = roundMoney(moves.find(({ id }) => id === party)?.num ?? 0);
  const known = new Set(moves.map(({ id }) => id));
  const bills = [...moves, ...paidAtOnce(party, known, session)]
    .filter(({ id }) => id !== party)
    .map((move) => ({ ...move, date: day(move.record.proDate, from) }))
    .sort((a, b) => a.date.localeCompare(b.date) || a.id - b.id);
  const deposits = mayRead('order', session)
    ? depositMoves(bills.map(({ record }) => record as Bill))
    : new Map<number, number>();
  let balance = initBalance;
  let beginMoney = initBalance;
  const found: (StatementBill | Elsewhere)[] = [];
  for (const { num, record, date } of bills) {
    if (date > to) break;
    const prepaid = deposits.get(record.id) ?? 0;
    const moved = roundMoney(num + prepaid);
    balance = roundMoney(balance + moved);
    if (date < from) {
      beginMoney = balance;
      continue;
    }
    const isHere = !shop || Number(record.shopId) === shop;
    if (isHere && !isOthersSale(record, session)) {
      found.push({ ...statementRow(record as Bill, num, prepaid), balance });
    } else if (moved) addElsewhere(found, record, moved, balance);
  }
  const isFound = searchFor(form.searchToken);
  const rowsShown = found
    .reverse()
    .filter(({ billNo }) => isFound(billNo))
    .filter(({ onlinePayFlag }) => Number(form.hasOnlinePay) !== 1 || onlinePayFlag !== undefined);
  const sumOf = (field: Figure) =>
    roundMoney(rowsShown.reduce((all, row) => all + (row[field] ?? 0), 0));
  return {
    rows: rowsShown,
    sum: {
      totalMoney: sumOf('totalMoney'),
      payMoney: sumOf('payMoney'),
      ...(what.includes('stored') && { rechargeMoney: sumOf('rechargeMoney') }),
      prepaid: sumOf('prepaid'),
      timesCardDeductionMoney: sumOf('timesCardDeductionMoney'),
      otherShopsMoney: sumOf('otherShopsMoney'),
    },
    beginMoney,
    endMoney: balance,
    initBalance,
  };
}

/** What takes the goods of a sale or purchase to the sum of its row. */
export function besideGoods(id: number, totalMoney = 0, session: Session) {
  const bill = (find('sale', id, session) ?? find('purchase', id, session)) as Bill | undefined;
  const goods = linesOf(id);
  if (!bill || isUnsold(bill) || !goods.length) return [];
  const worth = sum(goods.map(({ money }) => money));
  const otherCost = amount(bill.otherCost) * wayOfMoney(bill, worth);
  const discount = sum([totalMoney, -worth, -otherCost]);
  return [
    { name: 'discount' as const, money: discount },
    { name: 'otherCost' as const, money: otherCost },
  ].filter(({ money }) => money);
}

const SALE = 1112;
const RECHARGE_GIFT = 6120;
const RECHARGE = 7100;
const PAID_RANK = 7120;
const EXCHANGE = 6100;
const RETURNED = 6110;
const OPENING = 5801;
export const ADJUSTMENT = 6200;

const SCORE_TITLES: Record<number, string> = {
  [SALE]: '消费',
  [RECHARGE_GIFT]: '充值赠送',
  [RECHARGE]: '储值充值',
  [PAID_RANK]: '付费会员',
  [EXCHANGE]: '积分抵扣',
  [RETURNED]: '退回积分',
  [OPENING]: '期初积分',
  [ADJUSTMENT]: '积分调整',
};

/** What a customer reads of why his points changed. */
export const scoreTitle = ({ bizType, score }: Pick<ScoreMove, 'bizType' | 'score'>) =>
  bizType === SALE && score < 0 ? '退货' : (SCORE_TITLES[bizType] ?? '');

/** The changes of points that one record made: what a sale brought and what paid it are two. */
function scoreParts(record: Rec, num: number, custId: number): [bizType: number, score: number][] {
  if (record.id === custId) return [[OPENING, num]];
  const bill = record as Bill;
  if (bill.kind === 'recharge') {
    const gift = Number(bill.giftsScore) || 0;
    return [
      [RECHARGE, roundMoney(num - gift)],
      [RECHARGE_GIFT, gift],
    ];
  }
  if (!bill.kind) return [[ADJUSTMENT, num]];
  if (bill.kind === 'svipBill') return [[PAID_RANK, num]];
  return [
    [bill.usedScore < 0 ? RETURNED : EXCHANGE, -bill.usedScore || 0],
    [SALE, roundMoney(num + (bill.usedScore || 0))],
  ];
}

interface ScoreMove {
  id: number;
  proDate: string;
  shopId: number;
  rem: string;
  billNo: string;
  bizType: number;
  score: number;
  /** What he had after it. */
  balScore: number;
  scoreTimesFlag?: 1;
}

/** Every change of a customer's points, the newest first, with what he had after it. */
export function scoreMoves(custId: number, session: Session) {
  let balScore = 0;
  const found: ScoreMove[] = [];
  for (const { num, record } of movesOf(custId, ['score'], session)) {
    for (const [bizType, score] of scoreParts(record, num, custId)) {
      if (!score) continue;
      balScore = roundMoney(balScore + score);
      const { proDate, createdDate, shopId, rem, billNo = '' } = record;
      const date = proDate ?? createdDate;
      const isMultiplied = record.scoreTimesFlag === 1 && [SALE, RECHARGE].includes(bizType);
      found.push({
        id: found.length + 1,
        proDate: date,
        shopId,
        rem,
        billNo: isOthersSale(record, session) ? '' : billNo,
        bizType,
        score,
        balScore,
        ...(isMultiplied && { scoreTimesFlag: 1 }),
      });
    }
  }
  return found.reverse();
}

export const nameOfParty = (id: number, session: Session) =>
  seenCaption('compId', id, session) || HIDDEN;

/** Whether somebody may see what a statement comes to: a supplier's tells what his goods cost, too. */
export const seesStatement = (isSupplier: boolean, session: Session) =>
  isSupplier
    ? maySee(Generals.providerBalance, session) && maySee(Generals.purprice, session)
    : maySee(Generals.customerBalance, session);
