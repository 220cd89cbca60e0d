import { BillRecordType } from '../../src/bill/BillRecordType';
import { keepsDebtApart, wipedOffDebts } from '../bill/billMoney';
import { UNSOLD } from '../bill/unsold';
import type { Bill } from '../core/billKinds';
import { isChosen } from '../core/forms/isChosen';
import { shopMoney } from '../core/params';
import { ownerOfShop } from '../core/people/session';
import { spread, sum } from '../core/records/amounts';
import { onWrite, rows, value } from '../core/records/db';
import { groupedBy } from '../core/records/groupedBy';
import type { Flow } from '../core/records/ledger';
import type { Rec } from '../core/records/record';
import { ACCOUNT_FIELDS } from '../core/records/schema';
import { endsAfter, endsOf } from '../points/endedScore';
import { pricedGoods } from '../points/scoreTerms';
import { storedLimits } from '../sale/storedShares';
import type { Entry, Returned, SalePoints } from './entry';
import type { SoldLine } from './goodsKept';

type Field = (typeof ACCOUNT_FIELDS)[number];

type Head = Record<'id' | 'unitId' | 'shopId' | Exclude<Field, 'settledAs'>, number> & {
  kind: 'sale' | 'order' | 'recharge';
  settledAs: string | null;
};

const read = (field: Field) => {
  const stored = `json_extract(data, '$.${field}')`;
  return `${field === 'settledAs' ? stored : `ifnull(${stored}, 0)`} ${field}`;
};

/** The same of a record that is just being written. */
function headOf(kind: string, record: Rec) {
  const { id, unitId, shopId } = record;
  const fields = ACCOUNT_FIELDS.map((field) => [
    field,
    record[field] ?? (field === 'settledAs' ? null : 0),
  ]);
  return { id, kind, unitId, shopId, ...Object.fromEntries(fields) } as Head;
}

const HEADS = `SELECT id, kind, unitId, shopId, ${ACCOUNT_FIELDS.map(read).join()} FROM rec`;

/** The records in force of a customer. Gifts alone, such as cash back, are no matter of his account. */
const headsOf = (compId: number) =>
  rows<Head>(
    `${HEADS} INDEXED BY rec_of_account WHERE kind IN ('sale', 'order', 'recharge')
     AND json_extract(data, '$.compId') > 0 AND json_extract(data, '$.compId') = ? AND flag = 1
     AND (kind <> 'recharge' OR json_extract(data, '$.payMoney') <> 0)`,
    compId,
  );

/** Who isn't named has one sale alone, and what came back of it. */
const headsWith = (sale: number) =>
  rows<Head>(
    `${HEADS} WHERE +kind = 'sale' AND +flag = 1
     AND id IN (SELECT ?1 UNION SELECT id FROM rec WHERE json_extract(data, '$.relBillId') = ?1
       UNION SELECT bill FROM line
       WHERE relId > 0 AND relId IN (SELECT id FROM line WHERE bill = ?1))`,
    sale,
  );

const byBill = ({ bill }: { bill: number }) => bill;

interface Back extends Returned {
  bill: number;
}

interface Piece extends Back {
  backLine: number;
  worth: number;
}

/** What there is of some bills: most customers have brought nothing back. */
const rowsOf = <Row>(bills: readonly number[], sql: string) =>
  bills.length ? rows<Row>(sql, JSON.stringify(bills)) : [];

const IS_SWAPPED = `EXISTS (SELECT 1 FROM line other WHERE other.bill = back.bill
  AND other.num > 0 AND other.tenantSpuId = back.tenantSpuId) isSwapped`;

/** What these bills took back, by the sales that had sold it. Dearer pieces bring more of what their line comes to. */
function returnedOn(bills: number[]): Back[] {
  const pieces = rowsOf<Piece>(
    bills,
    `SELECT used.bill, used.backLine, bought.bill sale, bought.id line, used.num,
       back.money * used.num / back.num money,
       (bought.money - ifnull(json_extract(bought.data, '$.offMoney'), 0)) * used.num / bought.num worth,
       ${IS_SWAPPED}
     FROM json_each(?1) taking CROSS JOIN returnedPiece used ON used.bill = taking.value
     JOIN line back ON back.id = used.backLine JOIN line bought ON bought.id = used.soldLine`,
  );
  const named = rowsOf<Back>(
    bills,
    `SELECT back.bill, bought.bill sale, bought.id line, -back.num num, -back.money money, ${IS_SWAPPED}
     FROM line back JOIN line bought ON bought.id = back.relId
     WHERE back.bill IN (SELECT value FROM json_each(?1)) AND back.num < 0 AND back.relId > 0`,
  );
  const lines = groupedBy(pieces, ({ backLine }) => backLine);
  return [...[...lines.values()].flatMap(shared), ...named];
}

function shared(pieces: Piece[]) {
  const by = pieces.some(({ worth }) => worth) ? 'worth' : 'num';
  const parts = spread(
    sum(pieces.map(({ money }) => money)),
    pieces.map((piece) => piece[by]),
  );
  return pieces.map((piece, place) => ({ ...piece, money: parts[place] }));
}

/** What goods that came back were worth on each of these bills, also such as nobody had sold. */
const worthOf = (bills: number[]) =>
  new Map(
    rowsOf<{ bill: number; money: number }>(
      bills,
      `SELECT bill, -sum(money) money FROM line
       WHERE bill IN (SELECT value FROM json_each(?)) AND num < 0 GROUP BY bill`,
    ).map(({ bill, money }) => [bill, money]),
  );

interface Sold extends SoldLine {
  bill: number;
  shopId: number;
  unitId: number;
  tenantSpuId: number;
  price: number;
  realPrice: number;
  scoreless: string | null;
}

/** Some goods earn no cash by the rule of their day. */
const EARNING = "json_extract(rec.data, '$.terms.cash.rule.styles')";

const soldOn = (bills: number[]) =>
  rowsOf<Sold>(
    bills,
    `SELECT line.bill, line.id, line.num, line.money, line.shopId, line.unitId,
       line.tenantSpuId, line.price, line.realPrice, json_extract(rec.data, '$.scoreless') scoreless,
       json_extract(line.data, '$.offMoney') offMoney,
       iif(${EARNING} IS NULL, NULL, line.tenantSpuId IN (SELECT value FROM json_each(${EARNING}))) earns
     FROM line JOIN rec ON rec.id = line.bill
     WHERE line.bill IN (SELECT value FROM json_each(?)) AND line.num > 0
     ORDER BY json_extract(line.data, '$.place'), line.id`,
  ).map((line) => ({ ...line, scores: !line.scoreless?.includes(`"${pricedGoods(line)}"`) }));

/** What some sales of a customer say of their points, whose goods came back, or that took others back. */
function pointsOf(compId: number, sales: number[]) {
  const ends = sales.length ? endsOf(compId) : [];
  const bills = known.get(compId)?.bills ?? new Map<number, Bill>();
  const unread = rows<{ data: string }>(
    'SELECT data FROM rec WHERE id IN (SELECT value FROM json_each(?))',
    JSON.stringify(sales.filter((id) => !bills.has(id))),
  );
  for (const { data } of unread) {
    const bill: Bill = JSON.parse(data);
    bills.set(bill.id, bill);
  }
  const found = sales.flatMap((sale): [number, SalePoints][] => {
    const bill = bills.get(sale);
    if (!bill) return [];
    const { id, score, usedScore, scoreTerms, form } = bill;
    const terms = bill.backNum < 0 ? scoreTerms : undefined;
    const [endedBy] = endsAfter(bill, ends).map((end) => end.id);
    const isRefund = bill.srcType === BillRecordType.SaleReturnBill;
    const takes = { score: isChosen(form.deductScore), usedScore: isChosen(form.returnUsedScore) };
    return [[id, { score, usedScore, terms, endedBy, ...(isRefund && { takes }) }]];
  });
  return new Map(found);
}

/** What a shop says of purses by now. */
type Shop = { isApart: boolean; isLimited: boolean };

function shopsOf(heads: readonly Head[]) {
  const shops = new Map<number, Shop>();
  for (const { shopId, unitId } of heads) {
    if (shops.has(shopId)) continue;
    const session = ownerOfShop({ unitId, shopId });
    const isLimited = storedLimits({ due: 100 }, session).principal < 100;
    shops.set(shopId, { isApart: keepsDebtApart(session), isLimited });
  }
  return shops;
}

function rechargeEntry(head: Head, { isApart }: Shop): Entry {
  const { id, payMoney: money } = head;
  const recharge = head.rechargeMoney || !money ? 'money' : 'gift';
  return { id, money, recharge, paidDebt: head.paidDebt, ...(isApart && { stored: 0 }) };
}

/** What was paid of an order pays only its goods, until nobody waits for these any more. */
function orderEntry(head: Head, { isApart }: Shop, used: number): Entry {
  const { id, payMoney, due, storedPaid, doneFlag } = head;
  const isOpen = doneFlag < 2;
  const deposit = Math.min(payMoney, isOpen ? due : used);
  const money = sum([payMoney, -deposit, isApart ? storedPaid : 0]);
  return { id, money, deposit, stored: isApart ? storedPaid : undefined };
}

function saleEntry(
  head: Head,
  shop: Shop,
  { returned = [], worth = 0 }: { returned?: readonly Returned[]; worth?: number },
  order?: Head,
): Entry {
  const { id, payMoney, storedPaid, giftPaid: gift, grouponPaid: vouchers, due, srcType } = head;
  const isCollection = srcType === BillRecordType.CollectionBill;
  const hasGoods = !isCollection && srcType !== BillRecordType.SaleReturnBill;
  // Who isn't known has paid in advance for this sale alone.
  const prepaid = order ? 0 : head.prepaid;
  const paid = sum([payMoney, gift, vouchers, prepaid, shop.isApart ? storedPaid : 0]);
  // Debts that it settles were due on their own day.
  const ownDue = sum([due, head.verified]);
  // Vouchers are paid by their platform.
  const ownPrice = hasGoods ? sum([ownDue, -vouchers, worth]) : 0;
  const price = Math.max(0, ownPrice);
  // Nobody has paid it.
  const wipedOff = wipedOffDebts(head, ownPrice);
  return {
    id,
    price,
    fee: ownDue > 0 ? Math.min(price, head.otherCost) : 0,
    money: isCollection ? paid : sum([paid, -ownDue, price, -wipedOff]),
    paidOut: Math.max(0, -payMoney),
    gift,
    letOff: isCollection ? -due : wipedOff,
    paidDebt: head.paidDebt,
    settledBy: head.verifiedBy,
    // Vouchers come back with their goods, whatever else a sale promises.
    get settledAs() {
      return head.settledAs ?? (vouchers > 0 ? '' : undefined);
    },
    isRefund: srcType === BillRecordType.SaleReturnBill,
    returned,
    unknownGoods: worth && sum([worth, ...returned.map(({ money }) => -money)]),
    stored: shop.isApart ? storedPaid : undefined,
    mostRecharged: shop.isLimited ? storedPaid : undefined,
    orderId: order?.id,
  };
}

/** What he owed or had from before stands under his own record. */
function openingOf(id: number): Entry | undefined {
  const own = rows<Flow>('SELECT what, num FROM flow WHERE bill = ?1 AND a = ?1', id);
  if (!own.length) return undefined;
  const of = (wanted: string) => sum(own.map(({ what, num }) => (what === wanted ? num : 0)));
  const [balance, stored] = [of('balance'), of('stored')];
  if (!balance && !stored) return undefined;
  const [shop] = rows<Pick<Head, 'unitId' | 'shopId'>>(
    'SELECT unitId, shopId FROM rec WHERE id = ?',
    id,
  );
  const paid = keepsDebtApart(ownerOfShop(shop)) ? 0 : Math.min(stored, Math.max(0, -balance));
  return { id, money: sum([balance, paid]), stored: sum([paid, -stored]) };
}

/** A customer's records, changed as they are written, and what follows from them as long as his mark is the same. */
interface Known {
  heads: Map<number, Head>;
  /** Those that had been read as a whole. */
  bills: Map<number, Bill>;
  mark?: number;
  entries: Map<string, Entry[]>;
}

let known = new Map<number, Known>();
const MOST_KNOWN = 9;

const isHead = (kind: string, { flag, payMoney }: Rec) =>
  flag === 1 && (['sale', 'order'].includes(kind) || (kind === 'recharge' && payMoney));

onWrite((kind, record) => {
  if (!kind || ['param', 'setting', 'scoreChange'].includes(kind)) known = new Map();
  if (!record) return;
  for (const [compId, { heads, bills }] of known) {
    bills.delete(record.id);
    const head = heads.get(record.id);
    if (record.compId !== compId || !isHead(kind, record)) heads.delete(record.id);
    else if (head) Object.assign(head, headOf(kind, record));
    else heads.set(record.id, headOf(kind, record));
  }
});

function knownOf(compId: number) {
  const found = known.get(compId);
  if (found) return found;
  if (known.size >= MOST_KNOWN) known = new Map();
  const heads = new Map(headsOf(compId).map((head) => [head.id, head]));
  const own: Known = { heads, bills: new Map(), entries: new Map() };
  known.set(compId, own);
  return own;
}

/** All that a customer's records in force did, the oldest first, with the goods of those sales that are asked for. */
export function entriesOf(compId: number, asked: readonly number[] = []): Entry[] {
  if (!(compId > 0)) return readEntries(compId, headsWith(asked[0] ?? 0), asked);
  const own = knownOf(compId);
  const mark = value('SELECT mark FROM standingMark WHERE compId = ?', compId);
  if (own.mark !== mark) own.entries = new Map();
  own.mark = mark;
  const key = asked.join();
  if (own.entries.size >= MOST_KNOWN) own.entries = new Map();
  const entries = own.entries.get(key) ?? readEntries(compId, [...own.heads.values()], asked);
  own.entries.set(key, entries);
  return entries;
}

function readEntries(compId: number, all: Head[], asked: readonly number[]): Entry[] {
  const heads = all.filter(({ settledAs }) => settledAs !== UNSOLD).sort((a, b) => a.id - b.id);
  const takingBack = heads.flatMap(({ id, kind, backNum }) =>
    kind === 'sale' && backNum < 0 ? id : [],
  );
  const returned = groupedBy(returnedOn(takingBack), byBill);
  const worth = worthOf(takingBack);
  const origins = [...returned.values()].flat().map(({ sale }) => sale);
  const sold = groupedBy(soldOn([...new Set([...origins, ...asked])]), byBill);
  const points = pointsOf(compId, origins.length ? [...origins, ...returned.keys()] : []);
  const shops = shopsOf(heads);
  const used = new Map<number, number>();
  for (const { kind, relBillId, depositUsed } of heads) {
    if (kind !== 'sale' || !relBillId || !depositUsed) continue;
    used.set(relBillId, sum([used.get(relBillId) ?? 0, depositUsed]));
  }
  const orders = new Map(heads.flatMap((head) => (head.kind === 'order' ? [[head.id, head]] : [])));
  const entries = heads.map((head): Entry => {
    const { id, kind, shopId } = head;
    const shop = shops.get(shopId) as Shop;
    if (kind === 'recharge') return rechargeEntry(head, shop);
    if (kind === 'order') return orderEntry(head, shop, used.get(id) ?? 0);
    const back = { returned: returned.get(id), worth: worth.get(id) };
    const entry = saleEntry(head, shop, back, orders.get(head.relBillId));
    entry.points = points.get(id);
    const lines = sold.get(id);
    return lines ? Object.assign(entry, { sold: lines, shop: shopMoney(lines[0]) }) : entry;
  });
  const opening = compId > 0 ? openingOf(compId) : undefined;
  return opening ? [opening, ...entries] : entries;
}

/** The same list where it hasn't got the record: then what follows from it is known. */
export const entriesWithout = (entries: Entry[], record: number) =>
  entries.some(({ id }) => id === record) ? entries.filter(({ id }) => id !== record) : entries;
