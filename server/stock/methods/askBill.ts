/*
 * Keeps requisitions, by which one shop asks another of the same unit for goods, from asking to
 * the answer. Each line carries what was wanted, what came and its own state, and headOf derives
 * the head from the lines whenever they change. The asking shop saves and withdraws, the shop that
 * is asked sums up what is open and answers with transfers. An answer books the pieces on copies
 * of the lines, stores a transfer for each asking shop together with the lines it served, and then
 * writes the requisitions back.
 */
import { Features } from '../../../src/core/rights/Features';
import { pieceNum } from '../../bill/billLines';
import { ANY_DAY, checkShops } from '../../bill/billList';
import { operatorOf } from '../../bill/operators';
import { detailRows } from '../../bill/saleBill';
import { seenDays } from '../../bill/seenDays';
import { type Step, tellShop } from '../../bill/tellShop';
import { withGoodsNamed, withStyle } from '../../bill/withStyle';
import type { Fields, NamedSku } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { refuse, refuseEnded, type Session } from '../../core/people/session';
import { amount } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import {
  belongsToShop,
  dateText,
  find,
  get,
  insert,
  listRecords,
  roundMoney,
  update,
} from '../../core/records/record';
import { ALONE, type AnsweredLine, type AskBill, type AskLine, DONE, headOf } from '../askedGoods';
import { lineKey, type Sku } from '../openGoods';
import { storeTransfer } from './transfer';

const { apply, transferOut } = Features;

/**
 * The type of a list of requisitions that others have sent to this shop; any other type lists the
 * shop's own.
 */
const INCOMING = 2;

belongsToShop('askBill');

const load = (id: unknown, session: Session) => get('askBill', id, session) as AskBill;

const isOpen = ({ flag, doneFlag }: AskBill) => flag === 1 && doneFlag === DONE.open;

/**
 * For changes by the asking shop. The shop is checked first, so somebody who works elsewhere is
 * told to switch and not that the requisition is over.
 */
function checkOwn(bill: AskBill, session: Session) {
  if (bill.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (!isOpen(bill)) refuseEnded('要货单已处理，请刷新后再试');
}

/**
 * The message is meant for the shop that is asked, so the session is copied with that shop in
 * place of the sender's.
 */
const tellAsked = (step: Step, bill: AskBill, session: Session) => {
  const { id, totalNum: num, targetShopId: shopId } = bill;
  tellShop('askBill', step, { id, num, shop: { ...session, shopId } }, session);
};

/** Asks another shop of the unit for goods. */
const saveAsk: HandlerOf<'vx-inv-askBill-saveBill', 'bizDate'> = (form, session) => {
  const target = find('shop', form.targetShopId, session);
  // The shop must be in use and can't be the one that asks.
  if (target?.flag !== 1 || target.id === session.shopId) refuse('请选择要货门店');
  const asked = form.billDetails ?? [];
  if (!asked.length) refuse('空单不允许保存');
  const billDetails = asked.map(({ tenantSpuId, colorId, sizeId, num, rem }): AskLine => {
    const commitNum = pieceNum(num);
    // Written as a negation so that NaN is refused along with zero and negative numbers.
    if (!(commitNum > 0)) refuse('要货数量必须大于0');
    const { id } = get('dres_style', tenantSpuId, session);
    const sku = { tenantSpuId: id, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
    // Lines start afresh with each save. That loses nothing, because a requisition with deliveries
    // can't be edited.
    return { ...sku, commitNum, deliverNum: 0, doneFlag: DONE.open, rem: String(rem ?? '') };
  });
  const old = Number(form.id) > 0 ? load(form.id, session) : undefined;
  if (old) {
    checkOwn(old, session);
    if (old.deliverNum) refuseEnded('对方已经发货，不能修改');
  }
  // The day comes from the form, else from the saved requisition, else it is today. Ten characters
  // keep the day and cut off a time.
  const bizDate = String(form.bizDate || old?.bizDate || dateText()).slice(0, 10);
  const fields = {
    ...headOf(billDetails),
    shopId: session.shopId,
    targetShopId: target.id,
    bizDate,
    deliver: operatorOf(form.deliver, old?.deliver, session),
    rem: String(form.rem ?? ''),
  };
  // The number is drawn only for a new requisition; an edited one keeps its own.
  const saved = old
    ? update('askBill', old.id, fields, session)
    : insert('askBill', { ...fields, billNo: nextBillNo('YH', bizDate, session) }, session);
  // When an edit turns to another shop, the old one learns that the request is withdrawn, and for
  // the new one it counts as made, not as changed.
  const isElsewhere = old && old.targetShopId !== target.id;
  if (isElsewhere) tellAsked('withdrawn', old, session);
  tellAsked(old && !isElsewhere ? 'changed' : 'made', saved as AskBill, session);
  return { val: saved.id, billNo: saved.billNo, ver: saved.ver };
};

/**
 * Closes what is still open with the given state. Lines that were delivered keep theirs, so the
 * head can still tell the two apart.
 */
const withLines = (bill: AskBill, doneFlag: number): AskLine[] =>
  bill.billDetails.map((line) => (line.doneFlag === DONE.open ? { ...line, doneFlag } : line));

/** Nothing more is wanted of it. What came already stays. */
const endAsk: HandlerOf<'vx-inv-askBill-delete'> = ({ id }, session) => {
  const bill = load(id, session);
  checkOwn(bill, session);
  tellAsked('withdrawn', bill, session);
  // The record is kept. Its open lines are ended, and after that it can't be edited or answered.
  return { val: update('askBill', id, headOf(withLines(bill, DONE.ended)), session).id };
};

export const listAsks: HandlerOf<'vx-inv-askBill-listBill'> = (given, session) => {
  // The shop in the form is set aside: the own side is filled from the session below.
  const { type, otherShopId, proDateGte, proDateLte, doneFlags, shopId: _own, ...asked } = given;
  const isIncoming = Number(type) === INCOMING;
  // The right depends on the side that is listed, so it is checked here and not where the methods
  // are exported.
  need(isIncoming ? apply.receiveCheck : apply.check, session);
  // The two shops swap places: for incoming ones the session's shop is the target and otherShopId
  // the one that asks, for own ones the reverse.
  const form = {
    ...asked,
    flag: 1,
    doneFlag: doneFlags,
    bizDateGte: proDateGte,
    bizDateLte: proDateLte,
    shopId: isIncoming ? otherShopId : session.shopId,
    targetShopId: isIncoming ? session.shopId : otherShopId,
  };
  return listRecords('askBill', form, session, {
    orderBy: 'bizDate desc,id desc',
    sum: ['totalNum', 'deliverNum'],
    search: ['billNo', 'shopId', 'targetShopId', 'deliver', 'rem'],
    searchAlso: withGoodsNamed('billDetails'),
    ofShop: true,
    ignore: ['tenantSpuId'],
    optional: ['doneFlag', 'deliver', 'targetShopId', 'bizDate'],
    omit: ['billDetails'],
    // The style is looked for inside the lines, as the head has none, and the days are limited to
    // those the session may see.
    conditions: (searched) => [
      ...withStyle('billDetails')(searched),
      ...seenDays('askBill', 'bizDate', session),
    ],
  });
};

/** Either shop may read it, with the right to its side. */
const loadAsk: HandlerOf<'vx-inv-askBill-getBillDetail'> = ({ id }, session) => {
  const bill = load(id, session);
  const { shopId, targetShopId, bizDate } = bill;
  // An open requisition can be read whatever its day, since somebody still has to act on it. One
  // that is over falls under the usual limit of days.
  checkShops([shopId, targetShopId], isOpen(bill) ? ANY_DAY : bizDate, session);
  const isOwn = shopId === session.shopId;
  if (!isOwn && targetShopId !== session.shopId) refuse('您不能查看其他门店的单据，请找老板');
  need(isOwn ? apply.check : apply.receiveCheck, session);
  const [head] = withCaptions([bill], session);
  // The lines are filled in for the reader's shop, which is not the asking one when the other side
  // reads.
  const lines = detailRows(
    bill.billDetails.map((line) => ({ ...line, shopId: session.shopId })),
    session,
  );
  return { ...head, billDetails: withCaptions(lines, session) };
};

/** Requisitions to this shop. */
function addressed(askBillIds: unknown, session: Session) {
  // Takes a list, a single id or ids joined by commas: [3, '4,5', '3'] gives 3, 4 and 5. Nothing
  // at all gives an empty list, which is refused at the end.
  const given = [askBillIds ?? []].flat().flatMap((id) => String(id).split(','));
  // One that is named twice is still wanted only once.
  const ids = new Set(given.filter(Boolean).map(Number));
  const bills = [...ids].map((id) => load(id, session));
  // One requisition to another shop refuses them all, so nothing is answered in part.
  if (bills.some(({ targetShopId }) => targetShopId !== session.shopId)) {
    refuse('请切换到对应门店后再操作');
  }
  return bills.length ? bills : refuse('请选择要货单');
}

const refuseAnswered = ({ billNo }: AskBill) => refuse(`要货单${billNo}已处理，请刷新后再试`);

/**
 * The stock of one kind of goods in one shop, under the column names that the query in sumAsks
 * gives.
 */
interface Stock extends Sku {
  invId: number;
  stockNum: number;
}

interface SummedAsk extends Sku {
  shopId: number;
  num: number;
  deliverNum: number;
}

/**
 * What several shops want, by goods and shop, with what each of them has. What somebody has answered
 * meanwhile is left out: whoever reads them again goes on with the others.
 */
const sumAsks: HandlerOf<'vx-inv-askBill-sumBySkuAndShop'> = ({ askBillIds }, session) => {
  const named = addressed(askBillIds, session);
  const bills = named.filter(isOpen);
  // There is at least one to name in the message, as an empty choice was refused before.
  if (!bills.length) refuseAnswered(named[0]);
  const lines = new Map<string, SummedAsk>();
  for (const { shopId, billDetails } of bills) {
    for (const line of billDetails.filter(({ doneFlag }) => doneFlag === DONE.open)) {
      // The shop is part of the key: the same goods wanted by two shops stay two lines, because
      // each shop gets a transfer of its own.
      const key = `${shopId}_${lineKey(line)}`;
      const known = lines.get(key);
      const { tenantSpuId, colorId, sizeId, commitNum, deliverNum } = line;
      // Two requisitions of one shop for 7 each, one of which got 2, make a line with num 14 and
      // deliverNum 2.
      lines.set(key, {
        shopId,
        tenantSpuId,
        colorId,
        sizeId,
        num: roundMoney(commitNum + (known?.num ?? 0)),
        deliverNum: roundMoney(deliverNum + (known?.deliverNum ?? 0)),
      });
    }
  }
  const all = [...lines.values()];
  const details = withCaptions(detailRows(all, session), session).map((line) => ({
    ...line,
    code: line.dresCode,
    name: line.dresName,
  }));
  // Stock of this shop and of those that ask. Each list goes in as one JSON parameter, so the
  // statement stays the same for any number of ids. It is narrowed by style only, so other colours
  // and sizes come along.
  const stocks = rows<Stock>(
    `SELECT shopId invId, tenantSpuId, colorId, sizeId, num stockNum FROM stock
     WHERE shopId IN (SELECT value FROM json_each(?))
     AND tenantSpuId IN (SELECT value FROM json_each(?))`,
    JSON.stringify([session.shopId, ...bills.map(({ shopId }) => shopId)]),
    JSON.stringify(all.map(({ tenantSpuId }) => tenantSpuId)),
  );
  const seen = bills.map(({ id, ver }) => ({ id, ver }));
  return { askBillIds: bills.map(({ id }) => id), seen, details, stocks };
};

/** The other lines of a requisition that is over with its answer: with that they are open again. */
const endedAlong = ({ id: askBillId, billDetails }: AskBill, answered: AnsweredLine[]) =>
  billDetails.flatMap(({ doneFlag }, index): AnsweredLine[] =>
    doneFlag !== DONE.open ||
    answered.some((line) => line.askBillId === askBillId && line.index === index)
      ? []
      : [{ askBillId, index, num: 0 }],
  );

/** Books pieces on the lines that want them; what is more than wanted goes to the last one. */
function deliver(bills: AskBill[], line: NamedSku & Fields<'num'>): AnsweredLine[] {
  // In the order in which the requisitions were named, then by line, so the first one named is
  // served first.
  const wanted = bills.flatMap(({ id: askBillId, billDetails }) =>
    billDetails.flatMap((one, index) =>
      one.doneFlag === DONE.open && lineKey(one) === lineKey(line) ? { one, askBillId, index } : [],
    ),
  );
  // Also reached when an earlier line of the same answer has already filled all that was wanted of
  // these goods.
  if (!wanted.length) refuse('没有要这款货品，或已发货，请刷新后再试');
  let left = amount(line.num);
  return wanted.map(({ one, askBillId, index }, place) => {
    const open = Math.max(0, one.commitNum - one.deliverNum);
    // Two lines that want 7 each: of 9 pieces the first gets 7 and the last 2; of 16 the last gets
    // 9. Nothing that was sent is left unbooked.
    const num = place === wanted.length - 1 ? left : Math.min(left, open);
    // Written into the line itself, so a further line with the same goods finds only what is still
    // open.
    one.deliverNum = roundMoney(one.deliverNum + num);
    if (one.deliverNum >= one.commitNum) one.doneFlag = DONE.delivered;
    left = roundMoney(left - num);
    return { askBillId, index, num };
  });
}

/**
 * Sends what other shops asked for, a transfer to each. A requisition that is answered alone is over then,
 * also with fewer pieces; of several, what is still owed stays open.
 */
const answerAsks: HandlerOf<'vx-inv-move-out-bill-saveFromAskSum'> = (
  { askBillIds, main = {}, details = [] },
  session,
) => {
  // The right to requisitions is checked at the export. An answer makes a transfer as well and
  // needs that right too.
  need(transferOut.add, session);
  // Copies, because deliver changes the lines it books on and the loaded requisitions should stay
  // as they were.
  const bills = addressed(askBillIds, session).map((bill) => ({
    ...bill,
    billDetails: bill.billDetails.map((line) => ({ ...line })),
  }));
  const closed = bills.find((bill) => !isOpen(bill));
  if (closed) refuseAnswered(closed);
  // Zero means that nothing is sent of these goods. Such lines go first, so an answer of zeros
  // only counts as empty.
  const lines = details.filter(({ num }) => amount(num) !== 0);
  if (lines.some(({ num }) => amount(num) < 0)) refuse('发货数量不能为负数');
  if (!lines.length) refuse('空单不允许保存');
  const isAlone = Number(main.srcType) === ALONE;
  const shopIds = [...new Set(lines.map(({ otherShopId }) => Number(otherShopId)))];
  const transfers = shopIds.map((otherShopId) => {
    const asking = bills.filter(({ shopId }) => shopId === otherShopId);
    const own = lines.filter((line) => Number(line.otherShopId) === otherShopId);
    // Only requisitions of the receiving shop are served, so goods meant for one shop can't settle
    // what another wants.
    const answered = own.flatMap((line) => deliver(asking, line));
    // Lines that got nothing end with the answer and are noted with 0 pieces. Of 5, 2 and 1
    // answered with 4 and 2, the third is added this way, and cancelling the transfer can open it
    // again.
    if (isAlone) answered.push(...asking.flatMap((bill) => endedAlong(bill, answered)));
    const billDetails = own.map(({ tenantSpuId, colorId, sizeId, num }) => ({
      tenantSpuId: Number(tenantSpuId),
      colorId: Number(colorId),
      sizeId: Number(sizeId),
      commitNum: amount(num),
    }));
    const { bizDate, deliver: by } = main;
    const form = { otherShopId, bizDate, deliver: by, srcType: Number(main.srcType), billDetails };
    // The transfer is stored with the lines it served, so a later change to it can be carried over
    // to them.
    return storeTransfer(form, session, answered);
  });
  for (const bill of bills) {
    // Asked for 10 and 2, sent 8: answered alone both lines are ended now. Along with others the
    // first stays open with 8 of 10, and the second with nothing.
    const settled = isAlone ? withLines(bill, DONE.ended) : bill.billDetails;
    update('askBill', bill.id, headOf(settled), session);
  }
  // There may be several transfers: val is the first of them, the others are found in ids and
  // billNo, joined by commas.
  return {
    val: transfers[0].id,
    ids: transfers.map(({ id }) => id).join(),
    billNo: transfers.map(({ billNo }) => billNo).join(),
  };
};

/**
 * The list and the single requisition have no right attached here, since theirs depends on the
 * side and is checked inside. Those that write go through once.
 */
export default {
  'vx-inv-askBill-saveBill': allow(apply.add, once(saveAsk)),
  'vx-inv-askBill-delete': allow(apply.add, once(endAsk)),
  'vx-inv-askBill-listBill': listAsks,
  'vx-inv-askBill-getBillDetail': loadAsk,
  'vx-inv-askBill-sumBySkuAndShop': allow(apply.receiveCheck, sumAsks),
  'vx-inv-move-out-bill-saveFromAskSum': allow(apply.receiveCheck, once(answerAsks)),
} satisfies Handlers;
