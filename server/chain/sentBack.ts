import { randomUUID } from 'node:crypto';
import { BillRecordType } from '../../src/bill/BillRecordType';
import type { SaleForm, SaleFormLine, SaleFormSpecial } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import { Generals } from '../../src/core/rights/Generals';
import { cancelBill, saveBill } from '../bill/bill';
import { linesOf } from '../bill/billLines';
import { favorOf, otherCostOf, plainDue } from '../bill/billMoney';
import type { Bill } from '../core/billKinds';
import type { Fields, NamedSku } from '../core/forms/form';
import { toPrice } from '../core/params';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import { row, value } from '../core/records/db';
import { find, get, records } from '../core/records/record';
import { originsOf } from '../goods/originsOf';
import { styleOf } from '../goods/styles';
import { backPrice } from '../purchase/lastBrought';
import { bookReceipt, reopenReceipt } from '../purchase/receipts';
import { stillHeld, worthsOf } from '../sale/lastBought';
import { refuseBoughtSince } from '../sale/looseReturns';
import { lineKey, skuKey } from '../stock/openGoods';
import { skuCalledSame } from './chainPartners';
import { distributionsOf, hasChanged } from './distribution';
import { asUpstream, buyerAt, type Upstream, upstreamOfSupplier } from './upstreams';
import { salesToBuyer } from './wholesale';

const { NormalBill, WrReturn } = BillRecordType;

const MIXED = -4000;
const OWN_GOODS = -4001;
const OWN_SKUS = -4002;

/** The style of the upstream that the shop's goods came of. */
function originOf(tenantSpuId: unknown, there: Session, session: Session) {
  return originsOf(styleOf(tenantSpuId, session) ?? {}).find((id) => styleOf(id, there));
}

/** The colour and size that the upstream calls the same. */
function skuThere(line: NamedSku, there: Session, session: Session) {
  const tenantSpuId = originOf(line.tenantSpuId, there, session);
  if (!tenantSpuId) return;
  return skuCalledSame(line, tenantSpuId, there, session);
}

/**
 * What his own books say that the business has of a colour and size, and what it paid for pieces of it. Its own could
 * say anything.
 */
function boughtThere(line: NamedSku, editedReturn: number, there: Session, session: Session) {
  const { tenantSpuId, colorId, sizeId } = skuThere(line, there, session) ?? {};
  const { num, paid } = row<{ num: number; paid: string }>(
    `SELECT total(num) num, json_group_array(iif(num > 0, realPrice, 0)) paid FROM line
     WHERE unitId = ? AND kind = 'sale' AND flag = 1 AND bill <> ?
     AND tenantSpuId = ? AND colorId = ? AND sizeId = ? AND compId IN (
       SELECT id FROM rec WHERE kind = 'sc_user_cust' AND unitId = ?
       AND json_extract(data, '$.buyerUnitId') = ?)`,
    there.unitId,
    editedReturn,
    tenantSpuId ?? 0,
    colorId ?? 0,
    sizeId ?? 0,
    there.unitId,
    session.unitId,
  ) as { num: number; paid: string };
  const prices: number[] = JSON.parse(paid);
  return { num, prices, price: Math.max(0, ...prices) };
}

/**
 * What the business has really paid him for so many pieces that it still has, the dearest first: what was let off a
 * bill as a whole made each of its pieces cheaper.
 */
function paidThere(
  line: NamedSku,
  count: number,
  editedReturn: number,
  there: Session,
  session: Session,
) {
  const sku = skuThere(line, there, session);
  const buyers = sku ? records('sc_user_cust', { buyerUnitId: session.unitId }, there) : [];
  const held = buyers.flatMap(({ id: compId }) =>
    stillHeld(sku as NamedSku, { compId, id: editedReturn }, there),
  );
  const prices = worthsOf(held, editedReturn).map((worth, index) => {
    const { num } = held[index];
    return { num, price: Math.max(worth / num, toPrice(worth / num, session)) };
  });
  let open = count;
  return sum(
    prices
      .sort((one, other) => other.price - one.price)
      .map(({ num, price }) => {
        const part = Math.min(open, num);
        open = sum([open, -part]);
        return part * price;
      }),
  );
}

/** What a piece cost that goes back to a linked wholesaler, for who may not see it. */
export function costThere(line: SaleFormLine, main: Fields<'id' | 'compId'>, session: Session) {
  const cost = backPrice(line, session, main.compId);
  const upstream = upstreamOfSupplier(main.compId, session);
  if (!upstream) return cost;
  const there = asUpstream(upstream, session);
  const editedReturn = passedOn(Number(main.id) || 0, session)?.billId ?? 0;
  const count = Math.abs(amount(line.num)) || 1;
  const paid = paidThere(line, count, editedReturn, there, session) / count;
  return Math.min(cost, boughtThere(line, 0, there, session).price, toPrice(paid, session));
}

/** What the checks read of a purchase by which goods go back. */
interface Returned {
  main: Fields<'id' | 'srcType' | 'compId' | 'favorMoney' | 'otherCost'>;
  details: SaleFormLine[];
  specials?: SaleFormSpecial[];
}

/** No more goes back than was bought, and for no more money. */
function checkBought(form: Returned, there: Session, session: Session) {
  const { main, details } = form;
  const isSeen = maySee(Generals.purprice, session);
  const former = passedOn(Number(main.id) || 0, session);
  const sale = find('sale', former?.billId, there);
  if (sale) {
    const sent = details.map((line) => ({ ...skuThere(line, there, session), num: line.num }));
    refuseBoughtSince(sale, sent, there);
  }
  const returned = new Map<string, number>();
  let paid = 0;
  for (const line of details) {
    const { tenantSpuId, num, realPrice } = line;
    const sku = skuKey(line);
    returned.set(sku, sum([returned.get(sku) ?? 0, -amount(num)]));
    const bought = boughtThere(line, former?.billId ?? 0, there, session);
    const price = Math.max(bought.price, toPrice(bought.price, session));
    const code = styleOf(tenantSpuId, session)?.code;
    if ((returned.get(sku) ?? 0) > bought.num) {
      refuse(`货品${code}最多可退${Math.max(0, bought.num)}件`);
    }
    if (isSeen && amount(realPrice) > price + CENT) {
      refuse(`货品${code}的退货价不能高于进货价`);
    }
    paid = sum([paid, -times(amount(num), price)]);
  }
  const credit = sum([
    ...details.map(({ num, realPrice }) => -times(amount(num), amount(realPrice))),
    otherCostOf(form, session),
    -favorOf(form, session),
  ]);
  if (!isSeen) return;
  if (credit > paid + CENT) refuse('加上其他费用后，退货金额高于进货金额');
  const spent = sum(
    [...returned].map(([sku, num]) => {
      const line = details.find((one) => skuKey(one) === sku) as SaleFormLine;
      return paidThere(line, num, former?.billId ?? 0, there, session);
    }),
  );
  // Bills are rounded to whole money.
  if (credit >= spent + 1) refuse(`这些货品实付${toPrice(spent, session)}，退货金额不能更高`);
}

/** A shop that counts in whole yuan gives goods back for the cents that they cost. */
export function atPaidPrices({ main, details }: SaleForm, session: Session) {
  const upstream = main.srcType === WrReturn && upstreamOfSupplier(main.compId, session);
  if (!upstream) return details;
  const there = asUpstream(upstream, session);
  return details.map((line) => {
    const { prices } = boughtThere(line, 0, there, session);
    const realPrice = prices.find((price) => toPrice(price, session) === line.realPrice);
    return realPrice ? { ...line, realPrice, money: times(line.num, realPrice) } : line;
  });
}

/** Goods go back to a linked wholesaler on a purchase like any other: his books don't know of it. */
export const isUntold = ({ main = {} }: Partial<Returned>, session: Session) =>
  Number(main.srcType) !== WrReturn && upstreamOfSupplier(main.compId, session)?.type === 'link';

/** Whether any of these goods came from his books, so that he can have them back there. */
export function canTell({ main = {}, details = [] }: Partial<Returned>, session: Session) {
  const upstream = isUntold({ main }, session) && upstreamOfSupplier(main.compId, session);
  if (!upstream) return false;
  const there = asUpstream(upstream, session);
  return details.some(({ tenantSpuId }) => originOf(tenantSpuId, there, session));
}

/** What he has corrected or withdrawn may be the very pieces that go back: nothing comes off twice. */
function checkCorrected(
  { main, details }: Returned,
  upstream: Upstream,
  there: Session,
  session: Session,
) {
  const skus = new Set(details.map((line) => lineKey(skuThere(line, there, session) as NamedSku)));
  const corrected = distributionsOf(upstream.type, session).find(
    ({ bill, done, isChanged, isWithdrawn, upstream: { id } }) =>
      (isChanged || isWithdrawn) &&
      id === upstream.id &&
      done?.purBillId !== Number(main.id) &&
      [...bill.sent(), ...(done?.sent ?? [])].some((line) => skus.has(lineKey(line))),
  );
  if (!corrected) return;
  const { billNo } = corrected.bill;
  if (corrected.isChanged) refuse(`对方已修改配货单${billNo}，请先重新入库，再退货`);
  const purchase = get('purchase', corrected.done?.purBillId, session);
  refuse(`对方已撤回配货单${billNo}，货品不用再退，请作废采购单${purchase.billNo}`);
}

/**
 * The head office hears of what goes back to it, on whichever page that was entered. What it has never sent stays the
 * shop's own affair.
 */
export function toHeadOffice<Form extends Partial<Returned>>(form: Form, session: Session): Form {
  const { main, details = [] } = form;
  const upstream = upstreamOfSupplier(main?.compId, session);
  const former = find('purchase', main?.id, session);
  const isOrdinary = Number(main?.srcType || NormalBill) === NormalBill;
  const wasUntold = former && former.srcType !== WrReturn;
  if (!main || upstream?.type !== 'chain' || !isOrdinary || wasUntold) return form;
  const there = asUpstream(upstream, session);
  const known = details.filter(
    (line) => amount(line.num) < 0 && skuThere(line, there, session) !== undefined,
  );
  if (!known.length) return form;
  checkCorrected({ main, details: known }, upstream, there, session);
  const billId = former ? passedOn(former.id, session)?.billId : 0;
  const wasSent = (line: SaleFormLine) =>
    -amount(line.num) <= boughtThere(line, billId ?? 0, there, session).num;
  const isTheirs = known.length === details.length && known.every(wasSent);
  return isTheirs ? { ...form, main: { ...main, srcType: WrReturn } } : form;
}

/** A linked wholesaler takes back only what came from him; `data` says what has to leave the bill. */
export function checkTakenBack(form: Partial<Returned>, session: Session) {
  const { main = {}, details = [], specials } = form;
  if (Number(main.srcType) !== WrReturn) return;
  const former = find('purchase', main.id, session) as Bill | undefined;
  const upstream = upstreamOfSupplier(main.compId, session) ?? (former && takerOf(former, session));
  if (!upstream) return;
  const there = asUpstream(upstream, session);
  const returned = details.filter(({ num }) => amount(num));
  const foreign = returned.filter(({ tenantSpuId }) => !originOf(tenantSpuId, there, session));
  const named = (lines: SaleFormLine[]) =>
    [...new Set(lines.map(({ tenantSpuId }) => styleOf(tenantSpuId, session)?.code ?? ''))].join(
      '、',
    );
  if (foreign.length) {
    const tenantSpuIds = [...new Set(foreign.map(({ tenantSpuId }) => tenantSpuId))].join();
    const data = { tenantSpuIds };
    refuse(`以下货品不是该供应商的货品，不能退货：${named(foreign)}`, -1, {
      subCode: OWN_GOODS,
      data,
    });
  }
  if (returned.some(({ num }) => amount(num) > 0)) {
    refuse('退货单上不能有采购的货品', -1, { subCode: MIXED });
  }
  const unknown = returned.filter((line) => !skuThere(line, there, session));
  if (!unknown.length) {
    const back = { main, details: returned, specials };
    checkCorrected(back, upstream, there, session);
    return checkBought(back, there, session);
  }
  const skuInfos = unknown.map(({ tenantSpuId: spuId, colorId, sizeId }) => ({
    spuId,
    colorId,
    sizeId,
  }));
  refuse(`以下货品的颜色尺码不是该供应商的，不能退货：${named(unknown)}`, -1, {
    subCode: OWN_SKUS,
    data: { skuInfos: JSON.stringify(skuInfos) },
  });
}

/** The bill by which he has a return in his books; with a flag of 0 he has given it to another customer. */
const passedOn = (purBillId: number, session: Session) =>
  records('receiptDone', { purBillId }, session)[0];

/** His books, in which the shop writes itself. */
const asBuyer = (upstream: Upstream, session: Session): Session => ({
  ...asUpstream(upstream, session),
  isByBuyer: true,
});

/** In whose books the goods went back, whoever stands for him in the shop's own by now. */
function takerOf({ id, srcType }: Bill, session: Session) {
  const done = srcType === WrReturn && passedOn(id, session);
  if (!done) return;
  const upUnitId = value('SELECT unitId FROM rec WHERE id = ?', done.billId);
  // What went back before the shop left him is still in his books.
  return records('upstream', { upUnitId }, session)[0] as Upstream | undefined;
}

function asSale(purchase: Bill, upstream: Upstream, session: Session) {
  const there = asBuyer(upstream, session);
  const details = linesOf(purchase.id).map(({ num, realPrice, money, ...line }) => {
    const { tenantSpuId, colorId, sizeId } = skuThere(line, there, session) as NamedSku;
    return { tenantSpuId, colorId, sizeId, num, price: realPrice, realPrice, money };
  });
  const given = { main: purchase, ...purchase.form };
  const extras = { favorMoney: favorOf(given, session), otherCost: otherCostOf(given, session) };
  const totalMoney = plainDue('sale', { main: extras, details }, there).due;
  const done = passedOn(purchase.id, session);
  const former = find('sale', done?.billId, there);
  if (former && (former.flag === -1 || done.flag === 0)) {
    refuse('对方已作废该退货单，请作废后重新开单');
  }
  const [bill] = former ? salesToBuyer({ billId: former.id }, session) : [];
  if (bill && hasChanged(bill, bill.ver, done)) refuse('对方已修改该配货单，请核对后重新入库');
  const main = {
    ...(former && { id: former.id, ver: former.ver }),
    hashKey: randomUUID(),
    shopId: upstream.chainOrgId,
    ...extras,
    totalMoney,
    compId: buyerAt(upstream, session).id,
    srcType: WrReturn,
    proDate: purchase.proDate,
    rem: purchase.rem,
  };
  return { isPend: 0, main, details, payways: [], fin: { balance: 0 } };
}

/** Goods that go back to the linked wholesaler stand in his books too, and wait nowhere. */
export function sendBack(purchase: Bill, session: Session) {
  if (purchase.srcType !== WrReturn) return;
  const former = takerOf(purchase, session);
  const upstream = upstreamOfSupplier(purchase.compId, session) ?? former;
  if (!upstream) return;
  if (former && former.id !== upstream.id) {
    keepSentBack(purchase, session);
    reopenReceipt(purchase.id, session);
  }
  const there = asBuyer(upstream, session);
  const form = asSale(purchase, upstream, session);
  const { val: billId } = saveBill('sale')(form, there) as { val: number };
  bookReceipt(salesToBuyer({ billId }, session)[0], purchase.id, session);
}

/** The shop keeps them after all, or another wholesaler gets them. */
export function keepSentBack(purchase: Bill, session: Session) {
  const upstream = takerOf(purchase, session);
  if (!upstream) return;
  const { billId, flag } = passedOn(purchase.id, session);
  const there = asBuyer(upstream, session);
  if (flag === 1 && get('sale', billId, there).flag === 1) cancelBill('sale', billId, there);
}
