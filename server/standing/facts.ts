/*
 * Reads from the database what a customer's sales did to his account and turns them into plain
 * facts that can be gone through in the order of their ids. The heads of the bills come first,
 * since they decide which returned goods, worths and sold lines have to be read next. These are
 * looked up for many bills at once, grouped by bill, and put together with their head in memory.
 * For a named customer, recharges that paid debts are merged in by id, and an opening debt goes
 * before everything else.
 */
import { BillRecordType } from '../../src/bill/BillRecordType';
import { wipedOffDebts } from '../bill/billMoney';
import { isUnsold } from '../bill/unsold';
import { shopMoney } from '../core/params';
import { spread, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { countedBy } from '../core/records/ledger';
import { PAID } from '../core/records/schema';
import type { SoldLine } from './goodsKept';
import { type BillFacts, NO_GOODS, type Returned } from './standing';

/**
 * A row of HEADS: the names must match the columns there, since types check nothing at run time. A
 * field that a record hasn't got comes as null, not 0.
 */
interface Head {
  id: number;
  paid: number;
  due: number;
  favorMoney: number | null;
  verified: number | null;
  grouponPaid: number | null;
  giftPaid: number | null;
  srcType: number;
  verifiedBy: number | null;
  backNum: number;
  settledAs: string | null;
}

const HEADS = `SELECT id, ${PAID} paid, json_extract(data, '$.due') due,
  json_extract(data, '$.favorMoney') favorMoney,
  json_extract(data, '$.verified') verified, json_extract(data, '$.grouponPaid') grouponPaid,
  json_extract(data, '$.giftPaid') giftPaid, json_extract(data, '$.srcType') srcType,
  json_extract(data, '$.verifiedBy') verifiedBy, json_extract(data, '$.backNum') backNum,
  -- Vouchers come back with their goods, whatever else a sale promises.
  ifnull(json_extract(data, '$.settledAs'), iif(json_extract(data, '$.grouponPaid') > 0, '', NULL)) settledAs
  FROM rec`;

/** The bills in force of a customer; who isn't named has one sale alone, and what came back of it. */
const headsOf = (compId: number, sale: number) =>
  compId > 0
    ? rows<Head>(
        `${HEADS} INDEXED BY rec_of_standing WHERE kind = 'sale'
         AND json_extract(data, '$.compId') > 0 AND json_extract(data, '$.compId') = ? AND flag = 1`,
        compId,
      )
    : rows<Head>(
        `${HEADS} WHERE +kind = 'sale' AND +flag = 1
         AND id IN (SELECT ?1 UNION SELECT id FROM rec WHERE json_extract(data, '$.relBillId') = ?1
           UNION SELECT bill FROM line
           WHERE relId > 0 AND relId IN (SELECT id FROM line WHERE bill = ?1))`,
        sale,
      );

/**
 * Groups and their rows keep the order in which they were found, so the sold lines of a bill stay
 * sorted. A group has at least one row.
 */
function grouped<Row>(found: readonly Row[], keyOf: (row: Row) => number) {
  const groups = new Map<number, Row[]>();
  for (const one of found) {
    const group = groups.get(keyOf(one));
    if (group) group.push(one);
    else groups.set(keyOf(one), [one]);
  }
  return groups;
}

const byBill = ({ bill }: { bill: number }) => bill;

const NOTHING: readonly Returned[] = [];

interface Back extends Returned {
  bill: number;
}

interface Piece extends Back {
  backLine: number;
  worth: number;
}

/** What these bills took back, by the sales that had sold it. Dearer pieces bring more of what their line comes to. */
function returnedOn(bills: string): Back[] {
  // One line that came back may stand for pieces of several sales. Its money is first split by
  // count, and CROSS JOIN makes SQLite start from the given bills.
  const pieces = rows<Piece>(
    `SELECT used.bill, used.backLine, bought.bill sale, bought.id line, used.num,
       back.money * used.num / back.num money,
       (bought.money - ifnull(json_extract(bought.data, '$.offMoney'), 0)) * used.num / bought.num worth
     FROM json_each(?1) taking CROSS JOIN returnedPiece used ON used.bill = taking.value
     JOIN line back ON back.id = used.backLine JOIN line bought ON bought.id = used.soldLine`,
    bills,
  );
  // These lines name the sold line themselves. What came back is stored below 0, so the signs are
  // turned.
  const named = rows<Back>(
    `SELECT back.bill, bought.bill sale, bought.id line, -back.num num, -back.money money
     FROM line back JOIN line bought ON bought.id = back.relId
     WHERE back.bill IN (SELECT value FROM json_each(?1)) AND back.num < 0 AND back.relId > 0`,
    bills,
  );
  const lines = grouped(pieces, ({ backLine }) => backLine);
  return [...[...lines.values()].flatMap(shared), ...named];
}

function shared(pieces: Piece[]) {
  // Two pieces that brought 90 together have 45 each by count; worth 80 and 40, they get 60 and
  // 30. Where no piece has a worth there is nothing to weigh by, so the count decides.
  const by = pieces.some(({ worth }) => worth) ? 'worth' : 'num';
  const parts = spread(
    sum(pieces.map(({ money }) => money)),
    pieces.map((piece) => piece[by]),
  );
  return pieces.map((piece, place) => ({ ...piece, money: parts[place] }));
}

/** What goods that came back were worth on each of these bills, also such as nobody had sold. */
const worthOf = (bills: string) =>
  new Map(
    rows<{ bill: number; money: number }>(
      `SELECT bill, -sum(money) money FROM line
       WHERE bill IN (SELECT value FROM json_each(?)) AND num < 0 GROUP BY bill`,
      bills,
    ).map(({ bill, money }) => [bill, money]),
  );

/**
 * Shop and unit are there for shopMoney, which takes the first line of a bill.
 */
interface Sold extends SoldLine {
  bill: number;
  shopId: number;
  unitId: number;
}

const soldOn = (bills: number[]) =>
  rows<Sold>(
    `SELECT bill, id, num, money, shopId, unitId, json_extract(data, '$.offMoney') offMoney FROM line
     WHERE bill IN (SELECT value FROM json_each(?)) AND num > 0
     ORDER BY json_extract(data, '$.place'), id`,
    JSON.stringify(bills),
  );

function factsOf(head: Head, returned: readonly Returned[], worth: number): BillFacts {
  const { id, paid, due, grouponPaid, giftPaid, srcType, verifiedBy } = head;
  const isCollection = srcType === BillRecordType.CollectionBill;
  const hasGoods = !isCollection && srcType !== BillRecordType.SaleReturnBill;
  // Debts that it settles were due on their own day.
  const ownDue = sum([due, head.verified ?? 0]);
  // Vouchers are paid by their platform.
  const ownPrice = hasGoods ? sum([ownDue, -(grouponPaid ?? 0), worth]) : 0;
  // A price can't be below 0: with 20 due to the customer and no goods, it is 0 and the 20 go to
  // money.
  const price = Math.max(0, ownPrice);
  // Nobody has paid it.
  const wipedOff = wipedOffDebts(head, ownPrice);
  // With 50 paid, 80 due and goods worth 30 taken back, the price is 110 and, if nothing is wiped
  // off, money is 50 - 80 + 110 = 80: the payment and the goods brought.
  return {
    id,
    price,
    money: isCollection ? paid : sum([paid, -ownDue, price, -wipedOff]),
    gift: giftPaid ?? 0,
    letOff: isCollection ? -due : wipedOff,
    settledBy: verifiedBy ?? 0,
    settledAs: head.settledAs,
    isRefund: srcType === BillRecordType.SaleReturnBill,
    returned,
    unknownGoods: worth && sum([worth, ...returned.map(({ money }) => -money)]),
  };
}

/** Recharges of somebody who owed something, with what they paid of it. */
const debtsPaidBy = (compId: number) =>
  rows<{ id: number; money: number }>(
    `SELECT id, min(json_extract(data, '$.payMoney'), json_extract(data, '$.paidDebt')) money FROM rec
     WHERE kind = 'recharge' AND json_extract(data, '$.compId') = ? AND flag = 1
     AND json_extract(data, '$.paidDebt') > 0`,
    compId,
  );

/** What a customer's bills in force did, the oldest first, with the goods of those that are asked for. */
export function factsFor(compId: number, asked: readonly number[] = []): BillFacts[] {
  // Unsold bills go before anything else is read, so what they took back doesn't count either.
  const heads = headsOf(compId, asked[0] ?? 0)
    .filter((head) => !isUnsold(head))
    .sort((a, b) => a.id - b.id);
  const takingBack = JSON.stringify(heads.flatMap(({ id, backNum }) => (backNum < 0 ? id : [])));
  const returned = grouped(returnedOn(takingBack), byBill);
  const worth = worthOf(takingBack);
  // A sale may be here several times, hence the Set below. It may also be missing from the heads;
  // then its lines stay unused.
  const origins = [...returned.values()].flat().map(({ sale }) => sale);
  const sold = grouped(soldOn([...new Set([...origins, ...asked])]), byBill);
  const facts = heads.map((head) => {
    const { id } = head;
    const bill = factsOf(head, returned.get(id) ?? NOTHING, worth.get(id) ?? 0);
    const lines = sold.get(id);
    return lines ? { ...bill, sold: lines, shop: shopMoney(lines[0]) } : bill;
  });
  if (!(compId > 0)) return facts;
  // A recharge counts with the debt it paid, at most its payment: 100 paid in against a debt of
  // 120 gives 100.
  const recharges = debtsPaidBy(compId).map((paid) => ({ ...NO_GOODS, ...paid }));
  const all = recharges.length ? [...facts, ...recharges].sort((a, b) => a.id - b.id) : facts;
  // What he owed from before stands under his own record.
  const opening = countedBy(compId, 'balance', compId);
  // The opening stands first whatever its id, and only as a debt: -200 becomes money of -200,
  // while 0 or a credit adds nothing.
  return opening < 0 ? [{ ...NO_GOODS, id: compId, money: opening }, ...all] : all;
}
