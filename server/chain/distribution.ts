import type { SaleForm } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import { Generals } from '../../src/core/rights/Generals';
import { REMOVED_GOODS, specialMoney } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, sum } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { hasWord } from '../core/records/hasWord';
import { find, type Rec, records, roundMoney } from '../core/records/record';
import { type Sku, skuKey } from '../stock/openGoods';
import { type Upstream, type UpstreamType, upstreamOf, upstreamsOf } from './upstreams';
import {
  formerSale,
  isForShop,
  isNewer,
  type SentLine,
  salesToBuyer,
  type WholesaleBill,
} from './wholesale';

/** Goods that an upstream has sent to the shop, or taken back: in his books a sale. */
export interface Distribution {
  bill: WholesaleBill;
  upstream: Upstream;
  /** How the shop took it in. */
  done?: Rec<'receiptDone'>;
  /** It says something else by now, so it waits again. */
  isChanged: boolean;
  /** The upstream has taken the bill back or given it to somebody else, and the goods are in stock all the same. */
  isWithdrawn: boolean;
}

/** What a list asks for by its `flag`. */
export const DISTRIBUTION = { waiting: 1, takenIn: 2 } as const;

interface State {
  id: number;
  flag: number;
  /** How often it was changed. */
  ver: number;
}

/** What became of bills, without a look at the rest of them. */
const statesOf = (billIds: number[]) =>
  new Map(
    rows<State>(
      `SELECT id, flag, json_extract(data, '$.ver') ver FROM rec
       WHERE id IN (SELECT value FROM json_each(?))`,
      JSON.stringify(billIds),
    ).map((state) => [state.id, state]),
  );

/** Whether it says something else than when the shop took it in, or ordered by it. */
export function hasChanged(
  bill: WholesaleBill,
  ver: number | undefined,
  done: Rec<'receiptDone'> | undefined,
) {
  // Nobody noted of earlier ones what was taken in.
  if (!done?.billVer || done.billVer === ver) return false;
  return done.goodsMoney !== bill.goodsMoney || changedLines(done.sent, bill.sent()).length > 0;
}

/** Which of these bills their senders have corrected since the goods are in stock or ordered. */
export function correctedSince(bills: WholesaleBill[], session: Session) {
  const taken = new Map(
    records('receiptDone', { flag: 1 }, session).map((done) => [done.billId as number, done]),
  );
  const states = statesOf(bills.map(({ id }) => id));
  const corrected = bills.filter((bill) =>
    hasChanged(bill, states.get(bill.id)?.ver, taken.get(bill.id)),
  );
  return new Set(corrected.map(({ id }) => id));
}

/** What the shop's upstreams of a kind have sent it, the newest first. */
export function distributionsOf(type: UpstreamType | undefined, session: Session, billId = 0) {
  const upstreams = new Map(upstreamsOf(session, type).map((one) => [one.upUnitId, one]));
  if (!upstreams.size) return [];
  const known = records('receiptDone', billId ? { billId } : {}, session);
  const taken = new Map(
    known.filter(({ flag }) => flag === 1).map((done) => [done.billId as number, done]),
  );
  const states = statesOf([...taken.keys()]);
  const inForce = salesToBuyer({ billId }, session).flatMap((bill): Distribution[] => {
    const upstream = upstreams.get(bill.seller.unitId);
    const isOurs = isForShop(bill, session);
    if (!upstream || !isOurs) return [];
    const done = taken.get(bill.id);
    // What was only ordered is counted when it comes.
    const isChanged =
      hasChanged(bill, states.get(bill.id)?.ver, done) &&
      Boolean(find('purchase', done?.purBillId, session));
    return [{ bill, upstream, done, isChanged, isWithdrawn: false }];
  });
  const withdrawn = known.flatMap((done): Distribution[] => {
    if (done.flag === 1 && states.get(done.billId)?.flag !== -1) return [];
    const purchase = find('purchase', done.purBillId, session);
    if (purchase?.flag !== 1 || purchase.shopId !== session.shopId) return [];
    const bill = formerSale(done, session);
    const upstream = bill && upstreams.get(bill.seller.unitId);
    return upstream ? [{ bill, upstream, done, isChanged: false, isWithdrawn: true }] : [];
  });
  if (!withdrawn.length) return inForce;
  return [...inForce, ...withdrawn].sort((a, b) => isNewer(a.bill, b.bill));
}

export const isWaiting = ({ done, isChanged }: Distribution) => !done || isChanged;

/** What was only marked as received doesn't wait, and its goods can still go into stock. */
export const canTakeIn = (found: Distribution) => isWaiting(found) || !found.done?.purBillId;

/** How many wait, and since when. */
export const waitingDistributions = (session: Session, type?: UpstreamType) =>
  distributionsOf(type, session).filter(isWaiting);

/** The one that a form names, by its own id and the upstream's. */
export function distributionNamed(
  { distBillId, chainUniCode }: Fields<'distBillId' | 'chainUniCode'>,
  session: Session,
): Distribution {
  const { upUnitId } = upstreamOf(chainUniCode, session);
  const [found] = Number(distBillId) ? distributionsOf(undefined, session, Number(distBillId)) : [];
  if (found?.upstream.upUnitId !== upUnitId) refuse('该配货单不存在或已被对方撤回');
  return found;
}

const TEXTS = ["json_extract(style.data, '$.code')", "json_extract(style.data, '$.name')"];

/** Which bills have goods whose code or name has the words. */
export function billsWithGoods(billIds: number[], words: string[]) {
  const found = rows<{ bill: number }>(
    `SELECT DISTINCT line.bill FROM json_each(?) wanted JOIN line ON line.bill = wanted.value
     JOIN rec style ON style.id = line.tenantSpuId
     WHERE ${words.map(() => hasWord(...TEXTS)).join(' AND ')}`,
    JSON.stringify(billIds),
    ...words,
  );
  return new Set(found.map(({ bill }) => bill));
}

// --- What an upstream has changed -----------------------------------------------------------------

interface Change {
  sku: Sku;
  before?: SentLine;
  after?: SentLine;
}

/** The lines that two versions of a bill don't have in common. */
function changedLines(before: SentLine[], after: SentLine[]): Change[] {
  const changes = new Map<string, Change>();
  const note = (lines: SentLine[], when: 'before' | 'after') => {
    const seen = new Map<string, number>();
    for (const line of lines) {
      const { tenantSpuId, colorId, sizeId } = line;
      const sku = skuKey(line);
      // The same colour and size can stand on a bill twice, at two prices.
      const count = (seen.get(sku) ?? 0) + 1;
      seen.set(sku, count);
      const key = `${sku} ${count}`;
      const known = changes.get(key) ?? { sku: { tenantSpuId, colorId, sizeId } };
      changes.set(key, { ...known, [when]: line });
    }
  };
  note(before, 'before');
  note(after, 'after');
  return [...changes.values()].filter(
    (change) =>
      change.before?.num !== change.after?.num ||
      change.before?.realPrice !== change.after?.realPrice,
  );
}

// --- What its money comes to ----------------------------------------------------------------------

/** What the upstream let off the goods, or put on top of them; he can let off more than an exchange costs. */
export function extrasOf({ goodsMoney }: Pick<WholesaleBill, 'goodsMoney'>, ofLines: number) {
  const off = roundMoney(ofLines < 0 ? goodsMoney - ofLines : ofLines - goodsMoney);
  return { favorMoney: Math.max(0, off), otherCost: Math.max(0, -off) };
}

const moneyOf = (sent: SentLine[]) => sum(sent.map(({ num, realPrice }) => times(num, realPrice)));

/** The same with what the shop itself has added to the purchase that a changed bill goes on with. */
export function extrasOfPurchase({ bill, done, isWithdrawn }: Distribution, session: Session) {
  const sent = done?.sent as SentLine[] | undefined;
  if (isWithdrawn && sent) return extrasOf(bill, moneyOf(sent));
  const now = extrasOf(bill, moneyOf(bill.sent()));
  const former = find('purchase', done?.purBillId, session) as Bill | undefined;
  if (!sent || !former) return now;
  const before = extrasOf(done as Rec<'receiptDone'> & WholesaleBill, moneyOf(sent));
  const withOwn = (name: keyof typeof now) =>
    Math.max(0, sum([now[name], amount(former[name]), -before[name]]));
  // Goods that were left out when their ticket was scanned are paid all the same.
  const leftOut = specialMoney(former.form as SaleForm, REMOVED_GOODS, session);
  return {
    favorMoney: withOwn('favorMoney'),
    otherCost: sum([withOwn('otherCost'), leftOut]),
  };
}

/** A distribution bill as a row of a list. */
export function summaryOf(found: Distribution, session: Session) {
  const { bill, upstream, done, isChanged, isWithdrawn } = found;
  const { id, ver, billNo, proDate, rem, updatedDate, totalNum, goodsMoney, seller } = bill;
  const { chainUniCode, upUniCode, upUnitId, suppId, type } = upstream;
  return {
    distBillId: id,
    distBillVer: ver,
    billNo,
    proDate,
    rem,
    updatedDate,
    totalNum,
    chainUniCode,
    chainOrgId: seller.shopId,
    upUniCode,
    upUnitId,
    suppId,
    // Some were only ordered.
    ...(find('purchase', done?.purBillId, session) && { purBillId: done?.purBillId }),
    isWr: type === 'link' ? 1 : 0,
    changedFlag: isChanged ? 1 : 0,
    doneFlag: canTakeIn(found) ? 0 : 1,
    withdrawnFlag: isWithdrawn ? 1 : 0,
    ...(maySee(Generals.provider, session) && { orgName: seller.shopName }),
    ...(maySee(Generals.purprice, session) && { totalMoney: goodsMoney }),
  };
}
