/*
 * Moves goods between two shops: the sender saves a transfer, the receiver takes it in, refuses it
 * or sends it back, and both can list and open it. Saving and every later step end in a stored
 * record whose stock flows are worked out from its state, shops and lines, so state and stock
 * change together. Changes run inside stock guards, and the shop concerned is told only after the
 * change has gone through. Reading turns the same record round for the receiver, so each side
 * finds itself under `shopId`.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { checkInForce } from '../../bill/bill';
import { pieceNum } from '../../bill/billLines';
import { ANY_DAY, checkShops, ofSeenShops } from '../../bill/billList';
import { differingGoods } from '../../bill/differingGoods';
import { operatorOf } from '../../bill/operators';
import { checkDay } from '../../bill/payments';
import { guardStock } from '../../bill/postBill';
import { detailRows } from '../../bill/saleBill';
import { seenDays } from '../../bill/seenDays';
import { type Step, tellShop } from '../../bill/tellShop';
import {
  maySetTransferPrices,
  openFields,
  purchasePriceOf,
  transferPriceOf,
} from '../../bill/transferPrices';
import { withGoodsNamed, withStyle } from '../../bill/withStyle';
import { barcodeOf } from '../../chain/wholesale';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { addOrEdit, allow, maySee, need } from '../../core/people/rights';
import { type Handler, refuse, refuseEnded, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { type Flow, post, stockFlows } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import { onlyFields } from '../../core/records/onlyFields';
import {
  dateText,
  find,
  get,
  insert,
  listRecords,
  type Rec,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import { bringBack } from '../../goods/deletedGoods';
import { isOn } from '../../goods/styleFilter';
import { shareStyle } from '../../goods/styleShops';
import { checkCodes, skuTitle } from '../../goods/styles';
import { type AnsweredLine, answerAnew, wantAgain } from '../askedGoods';
import { lineKey, type Sku } from '../openGoods';
import '../openingStock';
import { hasStock, refuseOutdated } from '../outdatedSuggestions';

const { transferOut, transferIn } = Features;

/**
 * One colour and size of a style on a transfer. `commitNum` is the number of pieces, and `money`
 * is worked out from it and the price on saving.
 */
interface StockLine extends Sku {
  commitNum: number;
  price?: number;
  realPrice?: number;
  money?: number;
  rem?: string;
}

const sumOf = <Name extends string>(lines: readonly Fields<Name>[], field: Name) =>
  sum(lines.map((line) => amount(line[field])));

/**
 * The defaults stand before the spread, so an `id`, `num` or `shopId` that the line carries itself
 * wins. Otherwise lines are numbered from 1 in their order.
 */
const shownLines = (lines: StockLine[], shopId: number, session: Session) =>
  withCaptions(
    detailRows(
      lines.map((line, index) => ({ id: index + 1, num: line.commitNum, shopId, ...line })),
      session,
    ),
    session,
  );

/**
 * A sent transfer can become received or cancelled, and a received one can be rolled back. Both
 * ends are negative, and `moveOn` relies on that sign to tell an undoing step from a receipt.
 */
const TRANSFER = { sent: 1, received: 2, cancelled: -1, rolledBack: -2 } as const;

/** A transfer leaves the sender on its day and reaches the other shop on the day on which it is received. */
function transferFlows(transfer: Rec<'transfer'>): Flow[] {
  const { shopId, otherShopId, flag, billDetails, receivedDate } = transfer;
  // Five pieces sent from shop 11 to shop 12 give -5 at 11. Once received, +5 at 12 is added under
  // the day of receipt. A cancelled or rolled back transfer has no flows at all.
  const sent = stockFlows(billDetails, shopId, -1);
  if (flag === TRANSFER.sent) return sent;
  if (flag !== TRANSFER.received) return [];
  return [...sent, ...stockFlows(billDetails, otherShopId, 1, receivedDate)];
}

/**
 * Must follow each insert or update with the record as stored, because the flows are computed from
 * the whole record and not from the difference to its former state.
 */
function book(transfer: Rec<'transfer'>, session: Session) {
  post(transfer.id, transfer.bizDate, transferFlows(transfer));
  bringBack(transfer.billDetails, session);
}

/**
 * The one way to change a stored transfer. The update and its booking run innermost, inside the
 * receiver's guard, which itself runs inside the sender's, so both shops' stock is watched around
 * one change. Only the receiver's guard gets the caller's consent.
 */
function setTransfer(
  transfer: Rec<'transfer'>,
  fields: Partial<Rec<'transfer'>>,
  session: Session,
  asked?: Fields<'consent'>,
) {
  const { shopId, otherShopId, billDetails } = transfer;
  // Former and new lines together, so that goods taken off the transfer or reduced are guarded as
  // well as those added.
  const lines = [...billDetails, ...(fields.billDetails ?? [])];
  const change = () => {
    const changed = update('transfer', transfer.id, fields, session);
    book(changed, session);
    return changed;
  };
  const guardReceiver = () => guardStock(otherShopId, lines, session, change, asked);
  return guardStock(shopId, lines, session, guardReceiver);
}

/** Prices are the shop's, or what they were; only who may set them has a say. */
function priced(
  lines: StockLine[],
  transfer: Rec<'transfer'> | undefined,
  session: Session,
): StockLine[] {
  // Keyed by goods rather than by place, so a price stays with its goods when lines are reordered
  // or removed.
  const former = new Map(
    ((transfer?.billDetails ?? []) as StockLine[]).map((line) => [lineKey(line), line.price]),
  );
  const asksForPrices = maySetTransferPrices(session);
  return lines.map((line) => {
    // A price sent by someone who may not set it is dropped here without an error. Then the former
    // price counts, and last the shop's own. Since `??` passes over only null and undefined, a
    // price of 0 is kept.
    const asked = asksForPrices ? line.price : undefined;
    const price = amount(asked ?? former.get(lineKey(line)) ?? transferPriceOf(line, session));
    if (price < 0) refuse('调拨价不能为负数');
    // Both price fields get the same value, and the money follows from it: 3 pieces at 12.50 make
    // 37.50. Any amount the form sent is not used.
    return { ...line, price, realPrice: price, money: roundMoney(price * amount(line.commitNum)) };
  });
}

/**
 * The message is addressed by a copy of the session whose shop is the receiver's, while the real
 * session still tells who acts.
 */
const tellReceiver = (
  step: Step,
  { id, totalNum: num, otherShopId }: Rec<'transfer'>,
  session: Session,
) => tellShop('transfer', step, { id, num, shop: { ...session, shopId: otherShopId } }, session);

const tellSender = (
  step: Step,
  { id, totalNum: num, shopId }: Rec<'transfer'>,
  session: Session,
  former?: Parameters<typeof tellShop>[2]['former'],
) => tellShop('transferBack', step, { id, num, former, shop: { ...session, shopId } }, session);

/** Tells the sender what came otherwise than his transfer said. */
function tellOfCount(moved: Rec<'transfer'>, sent: Rec<'transfer'>, session: Session) {
  const goodsOf = ({ billDetails }: Rec<'transfer'>) =>
    (billDetails as StockLine[]).map((line) => ({
      title: skuTitle(line, session),
      num: line.commitNum,
    }));
  // Runs after every step, but only a receipt by count replaces the lines. The former total goes
  // along, so the sender can compare what he sent with what came.
  const goods = differingGoods(goodsOf(sent), goodsOf(moved));
  if (goods) tellSender('counted', moved, session, { num: sent.totalNum, goods });
}

/**
 * What a caller may hand in. Totals, state and number are missing here because `storeTransfer`
 * sets them itself.
 */
type GivenTransfer = Fields<
  'id' | 'shopId' | 'otherShopId' | 'bizDate' | 'deliver' | 'rem' | 'srcType' | 'billDetails'
>;

/** Sends goods to another shop, perhaps since it asked for them, or changes what is under way. */
export function storeTransfer(
  form: GivenTransfer,
  session: Session,
  answered: AnsweredLine[] = [],
) {
  // Without a former record this is a new transfer, and `old` stays undefined through all the
  // branches below.
  const old = find('transfer', form.id, session);
  // A changed transfer comes back whole, with names and costs that are told anew each time.
  const asked = ((form.billDetails ?? []) as StockLine[]).map((line) => ({
    tenantSpuId: line.tenantSpuId,
    colorId: line.colorId,
    sizeId: line.sizeId,
    commitNum: pieceNum(line.commitNum),
    price: line.price,
    rem: line.rem,
  }));
  const lines = priced(asked, old, session);
  const target =
    find('shop', form.otherShopId, session) ?? refuse('没有选择接收门店，不允许保存！');
  const { shopId } = session;
  // A missing or zero shop id passes, but one that is given must be the session's shop, in the
  // form as well as in the stored record. So a transfer is changed only from the shop that sends
  // it.
  const isOwn = [form.shopId, old?.shopId].every((id) => !Number(id) || Number(id) === shopId);
  if (!isOwn) refuse('请切换到对应门店后再操作');
  if (target.id === shopId) refuse('接收门店不能是本店');
  if (target.flag !== 1) refuse('接收门店已停用');
  if (!lines.length || lines.some(({ commitNum }) => commitNum <= 0)) refuse('货品不能为空');
  const bizDate = String(form.bizDate || dateText()).slice(0, 10);
  // The day is checked only if it is new or changed, so a transfer can still be edited on a day
  // that could no longer be chosen.
  if (bizDate !== old?.bizDate) checkDay(bizDate);
  // Called voided, goods that were received would be sent once more.
  if (old?.flag === TRANSFER.received) refuseEnded('对方已接收，不能修改');
  if (old) checkInForce(old);
  const isElsewhere = old && old.otherShopId !== target.id;
  // Takes the former record, which still names the earlier receiver. The new receiver asked for
  // none of this, so `answered` below then comes from the caller instead of the old transfer.
  if (isElsewhere) wantAgain(old, session);
  const fields = {
    ...onlyFields(form, 'rem srcType'),
    answered: old && !isElsewhere ? answerAnew(old, lines, session) : answered,
    shopId,
    otherShopId: target.id,
    bizDate,
    deliver: operatorOf(form.deliver, old?.deliver, session),
    flag: TRANSFER.sent,
    totalNum: sumOf(lines, 'commitNum'),
    totalMoney: sumOf(lines, 'money'),
    billDetails: lines,
  };
  for (const line of lines) checkCodes(line, session);
  // A style with several colours or sizes has several lines, but the set lets it be checked and
  // shared once.
  for (const styleId of new Set(lines.map(({ tenantSpuId }) => tenantSpuId))) {
    const style = get('dres_style', styleId, session);
    if (style.servFlag === 1) refuse(`${style.name}是服务，不能调拨`);
    // Who was asked for goods that only the other shop has in its lists can find some all the same.
    shareStyle(style, [shopId, target.id], session);
  }
  // A new transfer takes goods from the sender only, so his guard is enough. The number is drawn
  // inside the guarded change, together with the insert that uses it.
  const saved = old
    ? setTransfer(old, fields, session)
    : guardStock(shopId, lines, session, () => {
        const billNo = nextBillNo('DB', bizDate, session);
        const added = insert('transfer', { ...fields, billNo }, session);
        book(added, session);
        return added;
      });
  // With another receiver, the earlier shop hears of a withdrawal and the new one of a transfer
  // just made, not of a changed one.
  if (isElsewhere) tellReceiver('withdrawn', old, session);
  tellReceiver(old && !isElsewhere ? 'changed' : 'made', saved, session);
  return saved;
}

const saveTransfer: HandlerOf<'vx-rofa-saveTransfersBill', 'fromSuggestion'> = (
  { fromSuggestion, ...form },
  session,
) => {
  // A suggestion may have grown old since it was shown, so its lines are held against the stock
  // before anything is stored. The mark itself is taken out of the form.
  if (isOn(fromSuggestion)) {
    const isThere = hasStock(session);
    const lines = form.billDetails as StockLine[];
    refuseOutdated(lines, (line) => isThere(line, line.commitNum), session);
  }
  const { id: val, billNo, ver } = storeTransfer(form, session);
  return { val, billNo, ver };
};

/** The pieces that have come, as they were counted: what the sender forgot to pack is still his. */
function asCounted(transfer: Rec<'transfer'>, session: Session) {
  const { id: billId, billDetails } = transfer;
  const counts = records('verifyGoods', { billId, billType: 'transfers' }, session);
  // What has been scanned and not yet given to a line. It shrinks as the lines below take their
  // share.
  const left = new Map(counts.map(({ barcode, scanNum }) => [barcode, amount(scanNum)]));
  const lines = billDetails as StockLine[];
  // Lines that share a barcode share one count; goods without a barcode are matched by their line
  // key.
  const keys = lines.map((line) => String(barcodeOf(line) || lineKey(line)));
  const come = lines.flatMap((line, place) => {
    const key = keys[place];
    const there = left.get(key) ?? 0;
    const isLast = keys.lastIndexOf(key) === place;
    // Earlier lines of a key take at most what they were sent with, and the last takes the rest,
    // surplus included. Lines of 5 and 3 with 7 counted become 5 and 2; with 10 counted, 5 and 5.
    const commitNum = isLast ? there : Math.min(there, amount(line.commitNum));
    left.set(key, sum([there, -commitNum]));
    // A line of which nothing came drops out, so the transfer holds only what arrived.
    return commitNum
      ? { ...line, commitNum, money: roundMoney(amount(line.price) * commitNum) }
      : [];
  });
  if (!come.length) refuse('货品不能为空');
  const totalNum = sumOf(come, 'commitNum');
  // These lines replace the sent ones, and both shops' flows are built from them: of 8 sent and 7
  // counted, 7 leave the sender and 7 reach the receiver. `sentNum` keeps the 8, and is set only
  // where the totals differ.
  return {
    billDetails: come,
    totalNum,
    ...(totalNum !== transfer.totalNum && { sentNum: transfer.totalNum }),
    totalMoney: sumOf(come, 'money'),
    answered: answerAnew(transfer, come, session),
  };
}

/** One step in the life of a transfer, taken by the shop whose turn it is. */
const moveOn = (from: number, to: number, side: 'shopId' | 'otherShopId'): Handler =>
  once(({ id, receiver, byCount, consent }, session) => {
    const transfer = get('transfer', id, session);
    // Someone else may have moved the transfer since the page was loaded, so a step counts only
    // from the state it expects. A second receipt is refused here.
    if (transfer.flag !== from) refuse('单据状态已改变，请刷新后再试');
    if (transfer[side] !== session.shopId) refuse('请切换到对应门店后再操作');
    // The day of receipt and the count belong to a receipt alone; `byCount` has no effect on other
    // steps. The count is spread last and brings its own lines and totals.
    const fields = {
      flag: to,
      ...(to === TRANSFER.received && { receivedDate: dateText() }),
      ...(receiver && { receiver }),
      ...(to === TRANSFER.received && isOn(byCount) && asCounted(transfer, session)),
    };
    // A part of what came may have been sold before the rest goes back.
    const moved = setTransfer(transfer, fields, session, { consent });
    tellOfCount(moved, transfer, session);
    if (to < 0) wantAgain(moved, session);
    // The shop that did not act is told. If the sender cancels, the receiver hears of it; if the
    // receiver does, the sender learns whether the goods were refused on the way or sent back
    // after receipt.
    if (to < 0 && side === 'shopId') tellReceiver('withdrawn', moved, session);
    else if (to < 0) tellSender(from === TRANSFER.sent ? 'refused' : 'sentBack', moved, session);
    return { val: moved.id };
  });

/**
 * The `inOutType` that asks for the receiver's side; in the list, any other value means the
 * sender's.
 */
const INCOMING = 2;

/** Either side sees the record as its own: `shopId` is the shop that asks about it. */
const seenBy = (isIncoming: boolean) => (transfer: Rec<'transfer'>) => {
  // Seen from the receiving side, a transfer from shop 11 to shop 12 shows 12 as `shopId` and 11
  // as `otherShopId`. The lines are left out of the head on both sides.
  const { billDetails: _lines, ...head } = transfer;
  if (!isIncoming) return head;
  return {
    ...head,
    shopId: transfer.otherShopId,
    otherShopId: transfer.shopId,
    outBillNo: transfer.billNo,
  };
};

/**
 * Comes to `1,2,-1,-2`, the form in which the list's `flag` filter takes several states.
 */
const EVERY_STATE = Object.values(TRANSFER).join();

export const listTransfers: HandlerOf<'vx-inv-move-bill-list'> = (given, session) => {
  const form = ofSeenShops(given, session);
  const isIncoming = Number(form.inOutType) === INCOMING;
  need(isIncoming ? transferIn.query : transferOut.query, session);
  const { shopId, otherShopId, bizDateS, bizDateE, flagIn, ...asked } = form;
  // The form speaks from the asking shop's side but records are stored from the sender's, so the
  // two shop filters are swapped for incoming ones. Without a wanted state, ended transfers stay
  // hidden, unless one is looked up by its id.
  const filters = {
    ...asked,
    flag: flagIn || (form.id ? EVERY_STATE : `${TRANSFER.sent},${TRANSFER.received}`),
    shopId: isIncoming ? otherShopId : shopId,
    otherShopId: isIncoming ? shopId : otherShopId,
    bizDateGte: bizDateS,
    bizDateLte: bizDateE,
  };
  const found = listRecords('transfer', filters, session, {
    orderBy: 'billNo desc',
    sum: ['totalNum', 'totalMoney'],
    ofShop: true,
    search: ['billNo', 'shopId', 'otherShopId', 'deliver', 'receiver', 'rem'],
    searchAlso: withGoodsNamed('billDetails'),
    ignore: ['inOutType', 'status', 'tenantSpuId'],
    optional: ['otherShopId', 'deliver', 'receiver'],
    conditions: (searched) => [
      ...withStyle('billDetails')(searched),
      ...seenDays('transfer', 'bizDate', session),
    ],
    // The record is turned round first, so that its fields are opened in the shape in which the
    // viewer gets them.
    each: (transfer) => openFields(seenBy(isIncoming)(transfer), session),
  });
  return { ...found, sum: openFields(found.sum, session) };
};

/** Who works in both shops says from which side he looks at it. */
const loadTransfer: HandlerOf<'vx-inv-move-out-bill-getBeanById', 'inOutType'> = (
  { id, inOutType },
  session,
) => {
  const transfer = get('transfer', id, session);
  const { shopId, otherShopId, createdBy, bizDate, flag } = transfer;
  // While the goods are under way the transfer can be opened whatever its day; after that its day
  // counts too.
  checkShops([shopId, otherShopId], flag === TRANSFER.sent ? ANY_DAY : bizDate, session);
  // Without a stated side, the session's shop decides: the receiver's view if it is the receiving
  // shop, otherwise the sender's.
  const isIncoming = inOutType ? Number(inOutType) === INCOMING : otherShopId === session.shopId;
  // Who made it prints it, though the list may be closed to him.
  if (isIncoming || createdBy !== session.userId) {
    need(isIncoming ? transferIn.query : transferOut.query, session);
  }
  const [head] = withCaptions([seenBy(isIncoming)(transfer) as Rec<'transfer'>], session);
  const viewer = isIncoming ? otherShopId : shopId;
  const seesCosts = maySee(Generals.purprice, session);
  const lines = shownLines(transfer.billDetails, viewer, session).map((line) => {
    const { tenantSpuId, colorId, sizeId } = line;
    const barcode = barcodeOf({ tenantSpuId, colorId, sizeId });
    const purPrice = purchasePriceOf(line, session);
    // Costs are added after `openFields` and hang on the purchase price right alone. Three pieces
    // bought at 8 give 24.
    const costs = { purPrice, purMoney: roundMoney(purPrice * amount(line.commitNum)) };
    return { ...openFields(line, session), barcode, ...(seesCosts && costs) };
  });
  // The cost total is added up from the lines, which carry `purMoney` only under the same
  // condition.
  return {
    ...openFields(head, session),
    ...(seesCosts && { purMoney: sumOf(lines, 'purMoney') }),
    billDetails: lines,
  };
};

/**
 * Each step pairs its own right with the states it joins and the side that may take it. The two
 * cancellations lead to the same state and differ in the shop that acts.
 */
export default {
  'vx-rofa-saveTransfersBill': allow(
    addOrEdit(transferOut.add, transferOut.edit),
    once(saveTransfer),
  ),
  'vx-inv-move-bill-list': listTransfers,
  'vx-inv-move-out-bill-getBeanById': loadTransfer,
  'vx-inv-move-out-bill-cancel': allow(
    transferOut.cancel,
    moveOn(TRANSFER.sent, TRANSFER.cancelled, 'shopId'),
  ),
  'vx-inv-move-prein-bill-cancel': allow(
    transferIn.cancel,
    moveOn(TRANSFER.sent, TRANSFER.cancelled, 'otherShopId'),
  ),
  'vx-inv-move-in-bill-receive': allow(
    transferIn.in,
    moveOn(TRANSFER.sent, TRANSFER.received, 'otherShopId'),
  ),
  'vx-inv-move-in-bill-cancel': allow(
    transferIn.rollback,
    moveOn(TRANSFER.received, TRANSFER.rolledBack, 'otherShopId'),
  ),
} satisfies Handlers;
