/*
 * Handles requests for goods between shops of different businesses in a chain. One request is kept
 * as two records, one under each business: the asker's has side 'out' and its own goods, the other
 * has side 'in' and the goods as the partner knows them, and twinId ties them together. Saving and
 * cancelling work on both and tell the shop that was asked. Answering sends the goods as a chain
 * transfer and then notes on the request what was sent.
 */
import { Features } from '../../../src/core/rights/Features';
import { pieceNum } from '../../bill/billLines';
import { ANY_DAY, checkShops, ofSeenShops } from '../../bill/billList';
import { operatorOf } from '../../bill/operators';
import { detailRows } from '../../bill/saleBill';
import { seenDays } from '../../bill/seenDays';
import { type Step, tellShop } from '../../bill/tellShop';
import { withGoodsNamed, withStyle } from '../../bill/withStyle';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need } from '../../core/people/rights';
import { type Handler, refuse, refuseEnded, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { withCaptions } from '../../core/records/captions';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import { dateText, get, insert, listRecords, type Rec, update } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { skuKey } from '../../stock/openGoods';
import {
  asUnit,
  calledNow,
  chainShop,
  linesFor,
  partnerShopName,
  type Side,
  shopName,
} from '../chainPartners';
import {
  NOT_SENT,
  noteSent,
  requisitionSides,
  setRequisition,
  type WantedGoods,
} from '../requisitions';
import { sendInChain } from './chainTransfer';

const { transferOut, transferIn, apply } = Features;

/** Asks for requisitions that others addressed to the shop. */
const ADDRESSED = 2;

/**
 * The names saved on the record serve only where partnerShopName gives none.
 */
const withShopNames = (requisition: Rec<'requisition'>) => ({
  ...requisition,
  shopName: partnerShopName(requisition.shopId, requisition) || requisition.shopName,
  targetShopName:
    partnerShopName(requisition.targetShopId, requisition) || requisition.targetShopName,
});

/** Requisitions that a shop raised, or that others addressed to it. */
export const listRequisitions: HandlerOf<'vx-inv-chain-move-ask-bill-list'> = (given, session) => {
  need(transferIn.chainAskGoodsTab, session);
  const { shopId, type, askFlags, ...asked } = ofSeenShops(given, session);
  // The type may arrive as text, hence the conversion. Anything but 2, a missing type included,
  // lists what the shop itself has asked for.
  const isAddressed = Number(type) === ADDRESSED;
  // With all shops, the side alone tells what was asked of others from what they ask for.
  const form = {
    ...asked,
    askFlag: askFlags,
    sideNe: isAddressed ? 'out' : 'in',
    [isAddressed ? 'targetShopId' : 'shopId']: shopId,
  };
  return listRecords('requisition', form, session, {
    orderBy: 'proDate desc,billNo desc',
    ofShop: true,
    sum: ['totalAskNum', 'actualTotalMoveNum'],
    search: ['billNo', 'shopName', 'targetShopName', 'shopId', 'targetShopId', 'ownerId', 'rem'],
    searchAlso: (word) => [
      ...calledNow('shopId', 'targetShopId')(word),
      ...withGoodsNamed('details')(word, session),
    ],
    ignore: ['tenantSpuId'],
    conditions: (searched) => [
      ...withStyle('details')(searched),
      ...seenDays('requisition', 'proDate', session),
    ],
    each: withShopNames,
  });
};

/** Requisitions that are made here; others come from the headquarters. */
const OWN_SOURCE = 'ROFA';

/**
 * Without a second side there is nobody to tell, so callers can pass on what requisitionSides gave
 * them unchecked. The message carries the id of the other side's own record, because that is the
 * one the receiving business can open.
 */
function tellAsked(step: Step, side: Side | undefined, session: Session) {
  if (!side) return;
  const { record, owner: shop } = side;
  tellShop('requisition', step, { id: record.id, num: record.totalAskNum ?? 0, shop }, session);
}

/**
 * Loads a requisition that is about to be changed. The caller names the field that must hold the
 * session's shop: shopId for the one who asks, targetShopId for the one who is asked. A cancelled
 * requisition, or one whose askFlag has moved on from NOT_SENT, is refused, so saving, cancelling
 * and answering all start from an open one.
 */
function openRequisition(id: unknown, shop: 'shopId' | 'targetShopId', session: Session) {
  const requisition = get('requisition', id, session);
  if (requisition[shop] !== session.shopId) refuse('请切换到对应门店后再操作');
  if (requisition.flag !== 1 || requisition.askFlag !== NOT_SENT) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  return requisition;
}

/**
 * The record may be named by id or billId; with both given, billId wins, as id is only its
 * default. The flag goes to 0 on each side, or the other business would still see an open request.
 */
const cancelRequisition: Handler = ({ id, billId = id }, session) => {
  const requisition = openRequisition(billId, 'shopId', session);
  const sides = requisitionSides(requisition, session);
  for (const one of sides) setRequisition(one, { flag: 0 });
  tellAsked('withdrawn', sides[1], session);
  return { val: requisition.id };
};

/** Asks a shop of another business in the chain for goods. */
const saveRequisition: HandlerOf<'vx-inv-chain-move-ask-bill-save'> = (form, session) => {
  const target = chainShop(form.targetShopId, session);
  // A session in the target's business: the twin is written with it, the asker's own record with
  // the plain session.
  const partner = asUnit(target.unitId, target.id, session);
  const given: Fields<'spuId' | 'colorId' | 'sizeId' | 'num' | 'rem'>[] = form.details ?? [];
  const wanted = given.map(({ spuId, colorId, sizeId, num, rem }): WantedGoods => {
    // Put as a negation, the check also refuses NaN, which a test for asked <= 0 would let
    // through.
    const asked = pieceNum(num);
    if (!(asked > 0)) refuse('要货数量必须大于0');
    const { id: tenantSpuId } = get('dres_style', spuId, session);
    // A missing colour or size becomes 0, so that equal goods give equal keys when the lines are
    // merged below.
    const sku = { tenantSpuId, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
    return { ...sku, num: asked, rem: rem ?? '' };
  });
  // The answer names a colour and size once.
  const details = [...new Set(wanted.map(skuKey))].map((key) => {
    // Lines of the same goods are added up: 2 and 3 pieces become one line of 5. The remark is
    // taken from the first of them.
    const lines = wanted.filter((line) => skuKey(line) === key);
    return { ...lines[0], num: sum(lines.map(({ num }) => num)) };
  });
  if (!details.length) refuse('货品不能为空');
  const theirs = linesFor(details, partner, session);
  // Keeps the day alone: '2026-01-02 08:30:00' becomes '2026-01-02'.
  const proDate = String(form.proDate || dateText()).slice(0, 10);
  // What both records share. The details and the ownerId stay out, as the lines differ between the
  // businesses and the operator belongs to the asker's record only.
  const fields = {
    proDate,
    rem: form.rem ?? '',
    source: OWN_SOURCE,
    totalAskNum: sum(details.map(({ num }) => num)),
    targetShopId: target.id,
    targetShopName: target.name,
  };
  // An id that is missing, not a number or not above 0 means a new requisition.
  const old = Number(form.id) > 0 ? openRequisition(form.id, 'shopId', session) : undefined;
  const ownerId = operatorOf(form.ownerId, old?.ownerId, session);
  if (old) {
    // The twin is stored under the target's business and an edit only overwrites the existing
    // pair, so another target would leave it with the wrong one.
    if (old.targetShopId !== target.id) refuse('要货门店不能修改');
    // The own record comes first. Where the other side is missing, only the own one is changed.
    const [own, other] = requisitionSides(old, session);
    if (other) {
      const record = setRequisition(other, { ...fields, details: theirs });
      // The record just written replaces the one loaded before, so the message gives the new
      // number of pieces.
      tellAsked('changed', { ...other, record }, session);
    }
    const { id: val, billNo, ver } = setRequisition(own, { ...fields, ownerId, details });
    return { val, billNo, ver };
  }
  // Both records get the same bill number and the same shopId, the asker's; side tells them apart.
  const head = {
    ...fields,
    flag: 1,
    askFlag: NOT_SENT,
    billNo: nextBillNo('LY', proDate, session),
    shopId: session.shopId,
    shopName: shopName(session.shopId, session),
  };
  // Each record needs the id of the other, so this takes three writes: the own one first, then the
  // twin with that id, then the twin's id back onto the own one. The chainUnitId on each names the
  // opposite business.
  const own = insert(
    'requisition',
    { ...head, details, ownerId, side: 'out', chainUnitId: target.unitId },
    session,
  );
  const incoming = { ...head, details: theirs, side: 'in', chainUnitId: session.unitId };
  const twin = insert('requisition', { ...incoming, twinId: own.id }, partner);
  tellAsked('made', { record: twin, owner: partner }, session);
  const { id: val, billNo, ver } = update('requisition', own.id, { twinId: twin.id }, session);
  return { val, billNo, ver };
};

const ASK_STATES: Record<number, string> = { 1: '未调拨', 2: '已结束' };

const loadRequisition: HandlerOf<'vx-inv-chain-move-ask-bill-detail'> = ({ id }, session) => {
  need(transferIn.chainAskGoodsTab, session);
  const requisition = get('requisition', id, session);
  const { shopId, targetShopId, proDate, flag, askFlag } = requisition;
  // An open requisition is checked with ANY_DAY in place of its date, so that an old one still
  // waiting can be loaded.
  const isOpen = flag === 1 && askFlag === NOT_SENT;
  checkShops([shopId, targetShopId], isOpen ? ANY_DAY : proDate, session);
  const [shown] = withCaptions([withShopNames(requisition)], session);
  const wanted: WantedGoods[] = requisition.details ?? [];
  // The lines carry the shop that is looking, which for the one asked isn't the shopId of the
  // requisition.
  const lines = wanted.map((line) => ({
    ...line,
    shopId: session.shopId,
  }));
  // Any flag but 1 goes out as -1, so a cancelled requisition, stored with 0, arrives as -1.
  return {
    ...shown,
    flag: requisition.flag === 1 ? 1 : -1,
    vxCaption: { ...shown.vxCaption, askFlag: say(ASK_STATES[requisition.askFlag] ?? '') },
    details: withCaptions(detailRows(lines, session), session),
  };
};

/** Sends what another business asked for. The requisition is over then, also with fewer pieces. */
const answerRequisition: HandlerOf<'vx-inv-chain-move-ask-bill-convertToChainMoveBill'> = (
  form,
  session,
) => {
  const requisition = openRequisition(form.id, 'targetShopId', session);
  const sent = new Map<string, number>();
  const given: Fields<'spuId' | 'colorId' | 'sizeId' | 'actualMoveNum'>[] = form.details ?? [];
  for (const { spuId, colorId, sizeId, actualMoveNum } of given) {
    // Lines with 0 pieces are skipped, as not everything asked for must be sent. The map keeps one
    // number for the same goods, so of 2 and then 3 the 3 remains.
    const num = amount(actualMoveNum);
    if (num < 0) refuse('发货数量不能为负数');
    if (num > 0) sent.set(skuKey({ tenantSpuId: spuId, colorId, sizeId }), num);
  }
  const wanted: WantedGoods[] = requisition.details;
  if (!sent.size) refuse('空单不允许保存');
  // Goods nobody asked for have to be refused here, or the filter below would drop them without a
  // word.
  if ([...sent.keys()].some((key) => !wanted.some((line) => skuKey(line) === key))) {
    refuse('没有要这款货品，请刷新后再试');
  }
  // Starts from the lines asked for, so their other fields go along. With 5 and 3 asked and 4 sent
  // of the first, one line with commitNum 4 remains.
  const billDetails = wanted
    .filter((line) => sent.has(skuKey(line)))
    .map((line) => ({ ...line, commitNum: sent.get(skuKey(line)) }));
  // The transfer has to come first, since noteSent writes its bill number on the requisition.
  const transfer = sendInChain({ otherShopId: requisition.shopId, billDetails }, session);
  noteSent(requisition, sent, transfer.billNo, session);
  return { val: transfer.id, billNo: transfer.billNo };
};

/**
 * Listing and loading check their right themselves; for the others allow does it before the
 * handler runs.
 */
export default {
  'vx-inv-chain-move-ask-bill-list': listRequisitions,
  'vx-inv-chain-move-ask-cancel': allow(apply.add, once(cancelRequisition)),
  'vx-inv-chain-move-ask-bill-invalid': allow(apply.add, once(cancelRequisition)),
  'vx-inv-chain-move-ask-bill-detail': loadRequisition,
  'vx-inv-chain-move-ask-bill-save': allow(apply.add, once(saveRequisition)),
  'vx-inv-chain-move-ask-bill-convertToChainMoveBill': allow(
    transferOut.add,
    once(answerRequisition),
  ),
} satisfies Handlers;
