import { BillRecordType } from '../../src/bill/BillRecordType';
import { REFUNDED } from '../../src/bill/payment/onlineWays';
import { Features } from '../../src/core/rights/Features';
import { Generals } from '../../src/core/rights/Generals';
import { readingRights } from '../../src/core/rights/readingRights';
import { withoutFigures } from '../../src/core/rights/withoutFigures';
import { type Bill, type BillKind, KINDS } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { isOthersSale, notBeforeAllowed, seesOwnSalesOnly } from '../core/people/limits';
import { may, maySee, needAny } from '../core/people/rights';
import { type Handler, refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { hasWord } from '../core/records/hasWord';
import {
  type Asked,
  type Condition,
  get,
  idsOf,
  type ListOptions,
  listRecords,
  records,
  roundMoney,
} from '../core/records/record';
import { RECEIVED } from '../core/records/schema';
import { stylesNamed } from '../goods/namedStyles';
import { LISTED_AS_REFUNDED } from './onlineMoney';
import { owedSales } from './owedSales';
import { billRow } from './saleBill';
import { canWait, seenDays } from './seenDays';
import { soldMoney } from './sold';
import { UNSOLD_IDS, unsoldSales } from './unsold';

const ids = (given: unknown) => JSON.stringify(String(given).split(',').map(Number));

export const isGiven = (value: unknown) =>
  value !== undefined && value !== null && value !== '' && Number(value) !== -1;

const PAYWAY = `EXISTS (SELECT 1 FROM json_each(data, '$.form.payways') way
  WHERE json_extract(way.value, ?) IN (SELECT value FROM json_each(?))
  AND CAST(json_extract(way.value, '$.tallyType') AS INTEGER) = 2)`;

const IS_SETTLED = "ifnull(json_extract(data, '$.verifiedBy'), 0) > 0";
const WAS_LEFT_OPEN = `NOT ${IS_SETTLED} AND json_extract(data, '$.due') - (${RECEIVED}) > 0.005
  AND json_extract(data, '$.compId') > 0 AND id NOT IN (${UNSOLD_IDS})`;

/** Whether the debt of a sale is paid by now, on whichever way. */
function settled(isWanted: unknown, session: Session): Condition {
  const isOwed = 'id IN (SELECT value FROM json_each(?))';
  const wasOwed = `(${IS_SETTLED} OR ${WAS_LEFT_OPEN})`;
  return [
    Number(isWanted) === 1 ? `${wasOwed} AND NOT ${isOwed}` : isOwed,
    JSON.stringify(owedSales(session)),
  ];
}

/** The bills in a state of which there are few, each read from an index of its own. */
const FEW: Record<string, string> = {
  '-1': `SELECT id FROM rec INDEXED BY rec_unpaid WHERE instr(data, '"payFlag":-1') > 0`,
  '0': `SELECT id FROM rec INDEXED BY rec_awaited WHERE instr(data, '"payFlag":0') > 0`,
};

const paidOnline = (isWanted: unknown, field: string, value: number): Condition =>
  Number(isWanted) === 1 ? [PAYWAY, field, ids(value)] : ['1 = 1'];

/** What people made alone or with others, as it counts for them. */
export const madeBy = (given: unknown, data = 'data'): Condition => {
  const people = String(given).split(',').map(Number);
  const own = `(json_extract(${data}, '$.ownerId') = ?
    OR instr(',' || ifnull(json_extract(${data}, '$.ownerIds'), '') || ',', ?) > 0)`;
  const isTheirs = people.map(() => own).join(' OR ');
  return [`(${isTheirs})`, ...people.flatMap((id) => [id, `,${id},`])];
};

/** What somebody took back counts for who had sold it, but he finds it among his own. */
export const orTookBack = (
  [isHis, ...values]: Condition,
  userId: number,
  data = 'data',
): Condition => [
  `(${isHis} OR json_extract(${data}, '$.createdBy') = ? AND json_extract(${data}, '$.backNum') < 0)`,
  ...values,
  userId,
];

/** Pieces leave and come back with their bill: none waits for its goods. */
const goodsMoved = (states: unknown): Condition => [
  String(states).split(',').includes('1') ? '1 = 1' : '0',
];

/** What went through an account, or through another shop's of that name: people are offered only their own shop's. */
function paidThrough(id: unknown, session: Session): Condition {
  const { name } = get('account', id, session);
  const alike = records('account', {}, session).filter((account) => account.name === name);
  return [
    `id IN (SELECT bill FROM accountMove WHERE accountId IN (SELECT value FROM json_each(?)))`,
    JSON.stringify(alike.map((account) => account.id)),
  ];
}

/** Conditions that the head of a bill can't answer by one of its fields. */
const BY_CONTENT: Record<string, (given: unknown, session: Session) => Condition> = {
  ownerId: (people) => madeBy(people),
  // By it a till finds what became of a save whose answer got lost.
  hashKey: (key) => ["json_extract(data, '$.hashKey') = ?", String(key)],
  tenantSpuId: (id) => ['id IN (SELECT bill FROM line WHERE tenantSpuId = ?)', Number(id)],
  accountId: paidThrough,
  onlinePay: (typeIds) => [PAYWAY, '$.typeId', ids(typeIds)],
  hasOnlinePay: (isWanted) => paidOnline(isWanted, '$.tallyType', 2),
  hasAliOnlinePay: (isWanted) => paidOnline(isWanted, '$.typeId', 16386),
  hasWxOnlinePay: (isWanted) => paidOnline(isWanted, '$.typeId', 16640),
  verifyFlag: settled,
  deliverFlags: goodsMoved,
  deliverFlagIn: goodsMoved,
  numNotNull: (isWanted) =>
    Number(isWanted) === 1 ? ["ifnull(json_extract(data, '$.totalNum'), 0) <> 0"] : ['1 = 1'],
  printFlag: (isPrinted) => ["ifnull(json_extract(data, '$.printFlag'), 0) = ?", Number(isPrinted)],
};

const storedState = (state: string) =>
  Number(state) === LISTED_AS_REFUNDED ? REFUNDED : Number(state);

/** -1 is a state here: the payment failed. */
const onlineState = (given: unknown): Condition => {
  const states = String(given).split(',');
  // Asked each time somebody comes home.
  const few = states.every((state) => FEW[state]) && states.map((state) => FEW[state]);
  return [
    few ? `id IN (${few.join(' UNION ALL ')}) AND ${PAYWAY}` : PAYWAY,
    '$.payFlag',
    ids(states.map(storedState)),
  ];
};

const CONTENT_FIELDS = [...Object.keys(BY_CONTENT), 'onlinePayFlagIn'];

const contentConditions = (kind: BillKind) => (form: Asked, session: Session) => {
  const found = Object.entries(BY_CONTENT)
    .filter(([name]) => isGiven(form[name]))
    .map(([name, condition]) => condition(form[name], session));
  if (form.onlinePayFlagIn || form.onlinePayFlagIn === 0) {
    found.push(onlineState(form.onlinePayFlagIn));
  }
  if (canWait(kind)) found.push(...seenDays(kind, 'proDate', session));
  if (kind === 'sale' && seesOwnSalesOnly(session)) {
    found.push(orTookBack(madeBy(session.userId), session.userId));
  }
  return found;
};

type OfShop = Fields<'shopId' | 'proDateGte'>;

/** Whoever may not look at other shops gets his own, whatever he asks for. */
export const ofSeenShops = <Sent extends object>(form: Sent, session: Session): Sent & OfShop =>
  may(Features.other.checkMultiShopBill, session) ? form : { ...form, shopId: session.shopId };

/** The same for bills, of which some positions get only the last days. */
export function ownShopIfNeeded<Sent extends object>(form: Sent, session: Session): Sent & OfShop {
  const { proDateGte: asked }: OfShop = form;
  const proDateGte = notBeforeAllowed(asked, session);
  return ofSeenShops(proDateGte ? { ...form, proDateGte } : form, session);
}

/** The same for a kind of bills, of which none is too old as long as it waits for its goods. */
const ofSeenDays = (kind: BillKind, form: Asked, session: Session) =>
  (canWait(kind) ? ofSeenShops : ownShopIfNeeded)(form, session);

/** The day of what may be seen however old it is: it has none, or still waits for somebody. */
export const ANY_DAY = '9999-12-31';

/** Whether bills of these shops may be seen, of which one is enough. */
export const seesShops = (shops: unknown[], session: Session) =>
  shops.some((id) => Number(id) === session.shopId) ||
  may(Features.other.checkMultiShopBill, session);

/**
 * Refuses a record that concerns only other shops to whoever may not look at them, and one of an earlier day to
 * whoever sees only the last ones.
 */
export function checkShops(shops: unknown[], day: string, session: Session) {
  if (!seesShops(shops, session)) refuse('您不能查看其他门店的单据，请找老板');
  if (day < notBeforeAllowed('', session)) refuse('您没有查看该单据的权限');
}

const readersOf = (kind: string) =>
  kind in readingRights ? readingRights[kind as keyof typeof readingRights] : undefined;

/** Refuses bills of a kind to whoever has none of the rights whose pages show them. */
export function checkReading(kind: string, session: Session) {
  const rights = readersOf(kind);
  if (rights) needAny(rights, session);
}

export const mayRead = (kind: BillKind, session: Session) =>
  readersOf(kind)?.some((right) => may(right, session)) ?? true;

/** Whether a bill is of the days and sellers that the person may see. */
function isOfHisTime(bill: Bill, session: Session) {
  // Whoever takes goods back opens the sale that they come from, however old it is and whose.
  if (bill.kind === 'sale' && may(Features.sale.refund, session)) return true;
  // Somebody waits for the goods of an order, whatever its day.
  if (bill.flag === 1 && Number(bill.diffNum) > 0) return true;
  return bill.proDate >= notBeforeAllowed('', session) && !isOthersSale(bill, session);
}

export const isInSight = (bill: Bill, session: Session) =>
  seesShops([bill.shopId], session) && isOfHisTime(bill, session);

/** A bill that the person may look at: of his kinds, shops, days and sellers. */
export function seenBill(kind: BillKind, id: unknown, session: Session) {
  checkReading(kind, session);
  const bill = get(kind, id, session) as Bill;
  checkShops([bill.shopId], ANY_DAY, session);
  if (!isOfHisTime(bill, session)) refuse('您没有查看该单据的权限');
  return bill;
}

/** What the shop pays is told only to those who may see what its goods cost. */
export const hidesMoney = (kind: BillKind, session: Session) =>
  KINDS[kind].party === 'sc_org_supp' && !maySee(Generals.purprice, session);

/** Single bills are seen by whoever works with them; what all of them come to is a right of its own. */
export function hidesSums(kind: BillKind, session: Session) {
  const { saleSum, purchaseSum } = Features.homePage;
  return !may(KINDS[kind].party === 'sc_org_supp' ? purchaseSum : saleSum, session);
}

/** Sums by account or state, whose money only some are told. */
const openSums = <Sum extends { money: number }>(sums: Sum[], kind: BillKind, session: Session) =>
  hidesSums(kind, session) ? sums.map((one) => ({ ...one, money: 0 })) : sums;

export const without = <Row extends object>(row: Row, fields: string[]) =>
  Object.fromEntries(
    Object.entries(row).filter(([name]) => !fields.includes(name)),
  ) as Partial<Row>;

/** Bills with goods whose code or name has the word in it. */
function withGoods(kind: BillKind, word: string, session: Session): Condition[] {
  const styles = stylesNamed(word, session);
  const lines = `SELECT bill FROM line WHERE kind = ?
    AND tenantSpuId IN (SELECT value FROM json_each(?))`;
  return styles.length ? [[`id IN (${lines})`, kind, JSON.stringify(styles)]] : [];
}

const LINE_REMARK = "json_extract(data, '$.rem')";

/** Bills with a line that somebody has written the word to. */
const withRemark = (kind: BillKind, word: string): Condition => [
  `id IN (SELECT bill FROM line INDEXED BY line_by_remark
    WHERE kind = ? AND ${LINE_REMARK} <> '' AND ${hasWord(LINE_REMARK)})`,
  kind,
  word,
];

/** "1250.00", "1,250.00", "1.250,00": two digits behind the last mark are cents. */
const AMOUNT = /^\d+([.,]\d{3})*[.,]\d\d$/;

/** Who looks at the slip of a card payment knows only what was paid, to the cent. */
const ofAmount = (kind: BillKind, word: string, session: Session): Condition[] =>
  AMOUNT.test(word) && !hidesMoney(kind, session)
    ? [["json_extract(data, '$.totalMoney') = ?", Number(word.replace(/\D/g, '')) / 100]]
    : [];

const optionsOf = (kind: BillKind): ListOptions => ({
  orderBy: 'proDate desc,billNo desc',
  // Lists show what came in on whichever way, and are ordered by what they show.
  orders: () => ({ payMoney: RECEIVED }),
  search: ['billNo', 'compId', 'rem'],
  searchAlso: (word, session) => [
    ...withGoods(kind, word, session),
    withRemark(kind, word),
    ...ofAmount(kind, word, session),
  ],
  // The index of bills holds these: another one costs the speed of the whole list.
  sum: ['totalMoney', 'totalNum', 'payMoney', 'salesNum', 'backNum', 'score', 'verified'],
  ignore: [...CONTENT_FIELDS, 'billSubType', 'accountSummary'],
  conditions: contentConditions(kind),
  each: (bill, session) => billRow(bill as Bill, session),
});

/**
 * What these sales didn't bring after all: vouchers that came back with their goods, and debts that were
 * let off. Where the bills that did so are listed too, they have said it already.
 */
function unsoldIn(form: Asked, session: Session) {
  const found = rows<{ id: number; money: number }>(
    `SELECT id, json_extract(data, '$.vouchersBack') money FROM rec INDEXED BY rec_of_vouchers
     WHERE unitId = ? AND json_extract(data, '$.vouchersBack') > 0
     UNION ALL SELECT sale, num FROM debtMark WHERE what = 'letOff'
     UNION ALL SELECT bill, -num FROM debtMark WHERE what = 'letOff'`,
    session.unitId,
  );
  if (!found.length) return 0;
  const idIn = [...new Set(found.map(({ id }) => id))].join();
  const listed = new Set(billIds('sale', { idIn, ...form }, session));
  return sum(found.filter(({ id }) => listed.has(id)).map(({ money }) => money));
}

/**
 * The sums of a list and the number of its sales, without those of which nothing was paid: they stand there, and
 * don't count.
 */
function soldSums(
  { sum: sums, total }: ReturnType<typeof listRecords>,
  form: Asked,
  session: Session,
): Record<string, number> {
  const isOfGoods = sums.totalMoney !== undefined;
  const found: Record<string, number> = { ...sums, ...(isOfGoods && { billNum: total }) };
  // Who looks for unpaid ones wants to know what they come to.
  const sales = form.onlinePayFlagIn ? [] : unsoldSales(session);
  if (!sales.length) return found;
  const idIn = sales.map(({ id }) => id).join();
  const listed = new Set(billIds('sale', { idIn, ...form }, session));
  const unsold = sales.filter(({ id }) => listed.has(id));
  const numberOf = (sale: Bill, name: string) =>
    name === 'billNum' ? 1 : Number(sale[name as keyof Bill]) || 0;
  const soldOf = (name: string) =>
    sum([found[name], ...unsold.map((sale) => -numberOf(sale, name))]);
  return Object.fromEntries(Object.keys(found).map((name) => [name, soldOf(name)]));
}

/** What the bills of a list sold: earlier debts are in it already, with their own bills. */
const soldIn = (found: Record<string, number>, form: Asked, session: Session) =>
  roundMoney(soldMoney(found) - unsoldIn(form, session));

/** Other servers list all bills where no state is asked for; here these are the ones in force. */
const everyState = ({ withInvalid, ...form }: Asked): Asked =>
  withInvalid ? { ...form, flag: '1,-1' } : form;

/** Cancelled bills that stand among others don't count. */
export const inForce = (form: Asked): Asked =>
  form.withInvalid || String(form.flag ?? '').includes(',')
    ? { ...everyState(form), flag: 1 }
    : form;

/** What somebody took back for colleagues stands among his own sales, and counts for them. */
const counting = (kind: BillKind, options: ListOptions, session: Session): ListOptions =>
  kind === 'sale' && seesOwnSalesOnly(session)
    ? {
        ...options,
        conditions: (...asked) => [
          ...(options.conditions?.(...asked) ?? []),
          madeBy(session.userId),
        ],
      }
    : options;

/** A receipt isn't false because somebody else has sold what it names. */
function tellWhoseSale({ searchToken }: Asked, session: Session) {
  if (!searchToken) return;
  const billNo = String(searchToken).trim();
  const named = records('sale', { billNo, shopId: session.shopId }, session);
  if (named.some((sale) => isOthersSale(sale, session))) refuse('同事的单据，请找店长');
}

/** How lists of bills of any kind are answered. */
export const billList =
  (kind: BillKind, options: ListOptions = {}): Handler =>
  (form, session) => {
    checkReading(kind, session);
    const usual = optionsOf(kind);
    const conditions: ListOptions['conditions'] = (...asked) =>
      [usual, options].flatMap((own) => own.conditions?.(...asked) ?? []);
    const all = { ...usual, ...options, conditions };
    const found = listRecords(kind, ofSeenDays(kind, everyState(form), session), session, all);
    if (kind === 'sale' && !found.total) tellWhoseSale(form, session);
    const valid = inForce(form);
    const sums = counting(kind, all, session);
    const counted =
      valid === form && sums === all
        ? found
        : listRecords(kind, ofSeenDays(kind, { ...valid, pageSize: 1 }, session), session, sums);
    const sold = kind === 'sale' ? soldSums(counted, valid, session) : counted.sum;
    const isOfGoods = kind === 'sale' && sold.totalMoney !== undefined;
    const told = isOfGoods ? { ...sold, totalMoney: soldIn(sold, valid, session) } : sold;
    const isVeiled = hidesMoney(kind, session);
    return {
      ...found,
      rows: isVeiled ? found.rows.map(withoutFigures) : found.rows,
      sum: isVeiled || hidesSums(kind, session) ? withoutFigures(told) : told,
    };
  };

/** Sales, or what customers paid back of their debts, which has a sum of what they were let off. */
export const listSales: Handler = (form, session) => {
  const isCollection = Number(form.srcType) === BillRecordType.CollectionBill;
  return billList('sale', isCollection ? { sum: ['payMoney', 'favorMoney'] } : {})(form, session);
};

/** All bills of a list, however many pages it has. */
export function billIds(
  kind: BillKind,
  form: Asked,
  session: Session,
  options: ListOptions = optionsOf(kind),
) {
  checkReading(kind, session);
  return idsOf(kind, ofSeenDays(kind, form, session), session, options);
}

const countedIds = (kind: BillKind, form: Asked, session: Session) =>
  billIds(kind, inForce(form), session, counting(kind, optionsOf(kind), session));

/** The money of all bills of a list by account. */
export function accountSums(kind: BillKind, form: Asked, session: Session) {
  const bills = countedIds(kind, form, session);
  const found = rows<AccountSum>(
    `SELECT accountId acctId, json_extract(rec.data, '$.name') acctName,
     json_extract(rec.data, '$.chanId') chanId, rec.shopId,
     (SELECT json_extract(data, '$.name') FROM rec shop WHERE shop.id = rec.shopId) shopName,
     round(sum(num), 6) money
     FROM accountMove JOIN rec ON rec.id = accountId
     WHERE bill IN (SELECT value FROM json_each(?)) GROUP BY accountId ORDER BY accountId`,
    JSON.stringify(bills),
  );
  return openSums(found, kind, session);
}

interface AccountSum {
  acctId: number;
  acctName: string;
  chanId: number;
  shopName: string;
  money: number;
}

/** What was paid by scan for all bills of a list, by the state of the payment. */
export function scanPaySums(kind: BillKind, form: Asked, session: Session) {
  const bills = countedIds(kind, form, session);
  const found = rows<{ payFlag: number; money: number }>(
    `SELECT CAST(json_extract(way.value, '$.payFlag') AS INTEGER) payFlag,
     round(sum(json_extract(way.value, '$.money')), 6) money
     FROM rec, json_each(rec.data, '$.form.payways') way
     WHERE rec.id IN (SELECT value FROM json_each(?))
     AND CAST(json_extract(way.value, '$.tallyType') AS INTEGER) = 2 GROUP BY payFlag`,
    JSON.stringify(bills),
  );
  const listed = found.map((one) =>
    one.payFlag === REFUNDED ? { ...one, payFlag: LISTED_AS_REFUNDED } : one,
  );
  return openSums(listed, kind, session);
}
