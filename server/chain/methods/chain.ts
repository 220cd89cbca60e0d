/*
 * Moves goods between shops of different businesses in a chain, and keeps the requisitions by
 * which one shop asks another for them. Such a transfer or requisition is stored twice, once in
 * each business, and the two records point at each other through twinId. Changes therefore go
 * through sidesOf or demandSides, which fetch both records with the session that owns each.
 * Transfers post stock whenever they change, requisitions never do. Answering a requisition
 * creates a transfer and notes its bill number, by which later edits and cancellation find the
 * requisition again.
 */
import { Features } from '../../../src/core/rights/Features';
import { checkInForce, guardStock } from '../../bill/bill';
import { pieceNum } from '../../bill/billLines';
import { checkShops, ofSeenShops, ownShopIfNeeded } from '../../bill/billList';
import { checkDay } from '../../bill/payments';
import { detailRows } from '../../bill/saleBill';
import { type Step, tellShop } from '../../bill/tellShop';
import { openFields, transferPriceOf } from '../../bill/transferPrices';
import { notBeforeAllowed } from '../../core/people/limits';
import { allow, need } from '../../core/people/rights';
import {
  type Form,
  type Handler,
  refuse,
  refuseEnded,
  type Session,
} from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { caption, withCaptions } from '../../core/records/captions';
import { type Flow, post, stockFlows } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import {
  dateText,
  get,
  insert,
  listRecords,
  type Rec,
  records,
  roundMoney,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { shareStyle } from '../../goods/styleShops';
import { asUnit, chainShop, linesFor, shopName } from '../chainPartners';
import { barcodeOf } from '../wholesale';

const { transferOut, transferIn, apply } = Features;

/**
 * Asks for what is directed at the shop: inOutType in the list of transfers, type in that of
 * requisitions. Any other value, or none, gives what the shop itself sent or asked for.
 */
const INCOMING = 2;

/** The shop of another business has its name from the record. */
const chainHead = ({ billDetails: _lines, ...head }: Rec<'chainTransfer'>, session: Session) => ({
  ...head,
  outShopName: caption('outShopId', head.outShopId, session) || head.outShopName,
  inShopName: caption('inShopId', head.inShopId, session) || head.inShopName,
  ownerName: caption('ownerId', head.ownerId, session),
});

/** Transfers in a chain, as the sending or the receiving shop sees them. */
export const listChainTransfers: Handler = (given, session) => {
  need(transferIn.chainTransferTab, session);
  // The shop and the direction are taken out of the form, because together they decide which
  // column is filtered: inShopId or outShopId.
  const { shopId, inOutType, ...asked } = ofSeenShops(given, session);
  const bizDateGte = notBeforeAllowed(asked.bizDateGte, session);
  const isIncoming = Number(inOutType) === INCOMING;
  const found = listRecords(
    'chainTransfer',
    { ...asked, bizDateGte, [isIncoming ? 'inShopId' : 'outShopId']: shopId },
    session,
    {
      orderBy: 'bizDate desc,billNo desc',
      sum: ['totalNum', 'totalMoney'],
      // The other business's shops are known here by name only.
      search: ['billNo', 'outShopName', 'inShopName', 'outShopId', 'inShopId', 'ownerId', 'rem'],
      each: (transfer) => ({
        ...openFields(chainHead(transfer, session), session),
        shopId: isIncoming ? transfer.inShopId : transfer.outShopId,
      }),
    },
  );
  // The totals go through openFields like the rows, so that the same rules apply to both.
  return { ...found, sum: openFields(found.sum, session) };
};

/**
 * Captions for inOutFlag; the keys must stay in step with UNDER_WAY and RECEIVED. Another state
 * gets an empty caption.
 */
const STATES: Record<number, string> = { 1: '待入库', 2: '已入库' };

const loadChainTransfer: Handler = ({ id }, session) => {
  need(transferIn.chainTransferTab, session);
  const transfer = get('chainTransfer', id, session);
  checkShops([transfer.outShopId, transfer.inShopId], session);
  const [shown] = withCaptions([chainHead(transfer, session) as Rec<'chainTransfer'>], session);
  const isIncoming = transfer.inShopId === session.shopId;
  // Each line carries the shop of the session, whichever side of the transfer that is, before the
  // details are looked up.
  const lines = withCaptions(
    detailRows(
      ((transfer.billDetails ?? []) as Form[]).map((line) => ({
        ...line,
        shopId: session.shopId,
        barcode: barcodeOf(line),
      })),
      session,
    ),
    session,
  ).map((line) => openFields(line, session));
  return {
    ...openFields(shown, session),
    shopId: isIncoming ? transfer.inShopId : transfer.outShopId,
    vxCaption: { ...shown.vxCaption, inOutFlag: say(STATES[transfer.inOutFlag] ?? '') },
    details: lines,
    billDetails: lines,
  };
};

/**
 * States of inOutFlag. A transfer can be edited or cancelled only while it is under way, and
 * revoking a receipt brings it back to that state.
 */
const UNDER_WAY = 1;
const RECEIVED = 2;

/**
 * What a transfer did to the stock by now. Between two businesses each has a record of its own, which
 * moves only its own goods.
 */
function chainFlows(transfer: Rec<'chainTransfer'>): Flow[] {
  // Gives the whole effect of the record, not the difference to before. With 5 pieces, the
  // sender's record takes 5 out of outShopId from the start, and the receiver's adds 5 to inShopId
  // only once received, on receivedDate. A record without a side does both, and one that is no
  // longer in force does nothing.
  const { flag, inOutFlag, outShopId, inShopId, billDetails = [], side, receivedDate } = transfer;
  if (flag !== 1) return [];
  return [
    ...(side === 'in' ? [] : stockFlows(billDetails, outShopId, -1)),
    ...(side === 'out' || inOutFlag !== RECEIVED
      ? []
      : stockFlows(billDetails, inShopId, 1, receivedDate)),
  ];
}

/**
 * A record with the session of the business that owns it. Reading or updating it with the other
 * session would look in the wrong business.
 */
interface Side {
  record: Rec;
  owner: Session;
}

/** The record, and the one that the other business has of the same transfer. */
function sidesOf(record: Rec<'chainTransfer'>, session: Session): Side[] {
  // The own record comes first and the other business's second; callers rely on that order.
  // Without a twinId there is just the one.
  const own = { record, owner: session };
  if (!record.twinId) return [own];
  const isIncoming = record.side === 'in';
  // The partner is the opposite shop: for an incoming record the one that sent, otherwise the one
  // that receives.
  const shopId = isIncoming ? record.outShopId : record.inShopId;
  const partner = asUnit(record.chainUnitId, shopId, session);
  return [own, { record: get('chainTransfer', record.twinId, partner), owner: partner }];
}

function setSide({ record, owner }: Side, fields: Form) {
  // The stock is posted from the updated record, so a change of lines, day or state reaches it in
  // the same step. Fields alone, written without post, would leave the stock as it was.
  const changed = update('chainTransfer', record.id, fields, owner);
  post(changed.id, changed.bizDate, chainFlows(changed));
  return changed;
}

/** One step in the life of a transfer, taken by the shop whose turn it is. */
const moveChainOn = (from: number, step: Form, side: 'outShopId' | 'inShopId'): Handler =>
  once(({ id }, session) => {
    const isReceived = step.inOutFlag === RECEIVED;
    const fields = isReceived ? { ...step, receivedDate: dateText() } : step;
    const transfer = get('chainTransfer', id, session);
    // The expected state is compared with the stored one, so a second confirmation is refused: the
    // first has already moved inOutFlag from 1 to 2.
    if (transfer.flag !== 1 || transfer.inOutFlag !== from) refuse('单据状态已改变，请刷新后再试');
    if (transfer[side] !== session.shopId) refuse('请切换到对应门店后再操作');
    const { inShopId, billDetails = [] } = transfer;
    // It is the receiving shop whose stock is guarded, since revoking a receipt takes the goods
    // out of it again.
    return guardStock(inShopId, billDetails, session, () => {
      for (const one of sidesOf(transfer, session)) {
        // Either business names its own people: the one who sent, the one who took it in.
        const isTakenHere = one.record.side === 'in' && one.owner === session;
        // Revoking a receipt clears the person who took the goods in.
        const ownerId = isReceived ? session.userId : 0;
        setSide(one, isTakenHere ? { ...fields, ownerId } : fields);
      }
      return { val: transfer.id };
    });
  });

const tellReceiver = (step: Step, { record, owner: shop }: Side, session: Session) =>
  tellShop('chainTransfer', step, { id: record.id, num: record.totalNum, shop }, session);

interface ChainLine extends Form {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  commitNum: number;
}

/** At the transfer price of the business whose record it is: what goods cost the other one stays there. */
function priced(line: ChainLine, session: Session): ChainLine {
  // The price is looked up with the owner's session and replaces one that came with the line. At
  // 12.5 for 4 pieces, money becomes 50.
  const price = transferPriceOf(line, session);
  return { ...line, price, money: roundMoney(price * line.commitNum) };
}

/** The goods as the other business has them, from now on also in the shop that gets them. */
function theirLines(lines: ChainLine[], partner: Session, session: Session) {
  // The lines are translated first and priced afterwards, since the price has to be that of the
  // partner's own style.
  const theirs = linesFor(lines, partner, session).map((line) => priced(line, partner));
  // A style may come in several colours and sizes but needs sharing only once.
  for (const styleId of new Set(theirs.map(({ tenantSpuId }) => tenantSpuId))) {
    shareStyle(get('dres_style', styleId, partner), [partner.shopId], partner);
  }
  return theirs;
}

function linesIn(given: unknown, session: Session): ChainLine[] {
  const lines = ((given ?? []) as Form[]).map((line) => {
    const commitNum = pieceNum(line.commitNum);
    // Written as a negation so that NaN is refused along with zero and negative numbers.
    if (!(commitNum > 0)) refuse('调拨数量必须大于0');
    // Forms may name the style as spuId; tenantSpuId wins where both are given.
    const { tenantSpuId = line.spuId, colorId, sizeId, rem = '' } = line;
    const { id, name, servFlag } = get('dres_style', tenantSpuId, session);
    if (servFlag === 1) refuse(`${name}是服务，不能调拨`);
    // A missing colour or size becomes 0, so that equal goods get equal keys in keyOf.
    const sku = { tenantSpuId: id, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
    return priced({ ...sku, commitNum, rem }, session);
  });
  return lines.length ? lines : refuse('货品不能为空');
}

/**
 * Lines and totals are made together, so that a record can't be updated with one and keep the
 * other from before.
 */
const sumsOf = (billDetails: ChainLine[]) => ({
  billDetails,
  totalNum: sum(billDetails.map(({ commitNum }) => commitNum)),
  totalMoney: sum(billDetails.map(({ money }) => money)),
});

/** Sends goods to a shop of another business in the chain. */
function sendInChain(form: Form, session: Session) {
  // The shop must be found by chainShop, and everything for the other business is then done in a
  // session of that business and shop.
  const target = chainShop(form.otherShopId, session);
  const partner = asUnit(target.unitId, target.id, session);
  const lines = linesIn(form.billDetails, session);
  const theirs = theirLines(lines, partner, session);
  const bizDate = String(form.bizDate || dateText()).slice(0, 10);
  checkDay(bizDate);
  const head = {
    bizDate,
    rem: form.rem ?? '',
    flag: 1,
    inOutFlag: UNDER_WAY,
    outShopId: session.shopId,
    outShopName: shopName(session.shopId, session),
    inShopId: target.id,
    inShopName: target.name,
    billNo: nextBillNo('LD', bizDate, session),
  };
  return guardStock(session.shopId, lines, session, () => {
    // This record is inserted without a twinId, because the twin doesn't exist yet; its stock
    // isn't posted until the link is set below.
    const own = insert(
      'chainTransfer',
      {
        ...head,
        ...sumsOf(lines),
        side: 'out',
        chainUnitId: target.unitId,
        ownerId: Number(form.deliver) || session.userId,
      },
      session,
    );
    const incoming = { ...head, ...sumsOf(theirs), side: 'in', chainUnitId: session.unitId };
    // Both records carry the same billNo. The twin needs no posting here: on the incoming side,
    // goods under way give no flows.
    const twin = insert('chainTransfer', { ...incoming, twinId: own.id }, partner);
    tellReceiver('made', { record: twin, owner: partner }, session);
    // Closes the link between the two records and, through setSide, takes the goods out of the
    // sending shop.
    return setSide({ record: own, owner: session }, { twinId: twin.id });
  });
}

const saveChainTransfer: Handler = (form, session) => {
  const { id: val, billNo, ver } = sendInChain(form, session);
  return { val, billNo, ver };
};

/** Changes what is under way; where it goes stays. */
const editChainTransfer: Handler = (form, session) => {
  const transfer = get('chainTransfer', form.id, session);
  checkInForce(transfer);
  if (transfer.outShopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (transfer.inOutFlag !== UNDER_WAY) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  // The form has to repeat the receiving shop. If it is missing, Number gives NaN, which equals no
  // id and is refused too.
  if (Number(form.otherShopId) !== transfer.inShopId) refuse('接收门店不能修改');
  const lines = linesIn(form.details ?? form.billDetails, session);
  const former = transfer.billDetails as ChainLine[];
  // The former lines are guarded as well, because goods dropped from the transfer change the stock
  // just as new ones do.
  return guardStock(session.shopId, [...lines, ...former], session, () => {
    const [own, other] = sidesOf(transfer, session);
    const bizDate = String(form.bizDate || transfer.bizDate).slice(0, 10);
    // Only a changed day is checked, so a transfer can still be edited with the day it already
    // has.
    if (bizDate !== transfer.bizDate) checkDay(bizDate);
    // These fields go to both records. The sender's ownerId is kept apart, as it names a person of
    // this business only.
    const fields = { rem: form.rem ?? '', bizDate };
    const ownerId = Number(form.deliver) || transfer.ownerId;
    const sent = new Map<string, number>();
    for (const line of lines) {
      // The same goods may stand on several lines: 2 and 3 pieces are noted as 5, where a plain
      // set would keep only the last 3.
      sent.set(keyOf(line), sum([sent.get(keyOf(line)) ?? 0, line.commitNum]));
    }
    // If the transfer answered a requisition, its sent numbers are written anew from the edited
    // lines.
    for (const requisition of answeredBy(transfer, session)) {
      noteSent(requisition, sent, transfer.billNo, session);
    }
    if (other) {
      const theirs = sumsOf(theirLines(lines, other.owner, session));
      const record = setSide(other, { ...fields, ...theirs });
      tellReceiver('changed', { ...other, record }, session);
    }
    const { id: val, billNo, ver } = setSide(own, { ...fields, ownerId, ...sumsOf(lines) });
    return { val, billNo, ver };
  });
};

/** Requisitions that a shop raised, or that others addressed to it. */
export const listRequisitions: Handler = (given, session) => {
  need(transferIn.chainAskGoodsTab, session);
  // The form's askFlags filters the field askFlag, and the shop goes to the column that fits the
  // direction.
  const { shopId, type, askFlags, ...asked } = ownShopIfNeeded(given, session);
  const isAddressed = Number(type) === INCOMING;
  const form: Form = { ...asked, askFlag: askFlags };
  form[isAddressed ? 'targetShopId' : 'shopId'] = shopId;
  return listRecords('requisition', form, session, {
    orderBy: 'proDate desc,billNo desc',
    ofShop: true,
    sum: ['totalAskNum', 'actualTotalMoveNum'],
    search: ['billNo', 'shopName', 'targetShopName', 'shopId', 'targetShopId', 'ownerId', 'rem'],
  });
};

/**
 * States of askFlag. Only a requisition that is NOT_SENT can be changed, withdrawn or answered,
 * which openDemand checks; cancelling the transfer puts it back there.
 */
const NOT_SENT = 1;
const ENDED = 2;
/** Requisitions that are made here; others come from the headquarters. */
const OWN_SOURCE = 'ROFA';

/** The requisition, and the one that the other business has of it. */
function demandSides(record: Rec<'requisition'>, session: Session): Side[] {
  // Works as sidesOf does, but the goods run the other way: an incoming requisition lies with the
  // shop that is asked, so its partner is the one asking.
  const own = { record, owner: session };
  if (!record.twinId) return [own];
  const isAddressed = record.side === 'in';
  const shopId = isAddressed ? record.shopId : record.targetShopId;
  const partner = asUnit(record.chainUnitId, shopId, session);
  return [own, { record: get('requisition', record.twinId, partner), owner: partner }];
}

/**
 * A requisition moves no stock, so unlike setSide this posts nothing.
 */
const setDemand = ({ record, owner }: Side, fields: Form) =>
  update('requisition', record.id, fields, owner);

function tellAsked(step: Step, side: Side | undefined, session: Session) {
  if (!side) return;
  const { record, owner: shop } = side;
  tellShop('requisition', step, { id: record.id, num: record.totalAskNum, shop }, session);
}

function openDemand(id: unknown, shop: 'shopId' | 'targetShopId', session: Session) {
  const requisition = get('requisition', id, session);
  // The column named by the caller says whose turn it is: shopId for the one asking, targetShopId
  // for the one that is to send.
  if (requisition[shop] !== session.shopId) refuse('请切换到对应门店后再操作');
  if (requisition.flag !== 1 || requisition.askFlag !== NOT_SENT) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  return requisition;
}

/**
 * The requisition may be named by billId or by id; billId comes first.
 */
const cancelRequisition: Handler = ({ id, billId = id }, session) => {
  const requisition = openDemand(billId, 'shopId', session);
  const sides = demandSides(requisition, session);
  for (const one of sides) setDemand(one, { flag: 0 });
  tellAsked('withdrawn', sides[1], session);
  return { val: requisition.id };
};

/** Asks a shop of another business in the chain for goods. */
const saveRequisition: Handler = (form, session) => {
  const target = chainShop(form.targetShopId, session);
  const partner = asUnit(target.unitId, target.id, session);
  const wanted = ((form.details ?? []) as Form[]).map(({ spuId, colorId, sizeId, num, rem }) => {
    const asked = pieceNum(num);
    if (!(asked > 0)) refuse('要货数量必须大于0');
    const { id: tenantSpuId } = get('dres_style', spuId, session);
    const sku = { tenantSpuId, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
    return { ...sku, num: asked, rem: rem ?? '' };
  });
  // The answer names a colour and size once.
  const details = [...new Set(wanted.map(keyOf))].map((key) => {
    // Equal goods become one line: 2 and 3 pieces give 5, with the remark of the first line.
    const lines = wanted.filter((line) => keyOf(line) === key);
    return { ...lines[0], num: sum(lines.map(({ num }) => num)) };
  });
  if (!details.length) refuse('货品不能为空');
  // Translated only after merging, so that both records have the same lines in the same places, as
  // noteSent requires.
  const theirs = linesFor(details, partner, session);
  const proDate = String(form.proDate || dateText()).slice(0, 10);
  const fields = {
    proDate,
    rem: form.rem ?? '',
    source: OWN_SOURCE,
    totalAskNum: sum(details.map(({ num }) => num)),
    targetShopId: target.id,
    targetShopName: target.name,
  };
  // An id that is missing or not above 0 means a new requisition; an old one must still be open
  // and belong to this shop.
  const old = Number(form.id) > 0 ? openDemand(form.id, 'shopId', session) : undefined;
  const ownerId = Number(form.ownerId) || session.userId;
  if (old) {
    // The twin lies with the business first asked, so the target can't change afterwards.
    if (old.targetShopId !== target.id) refuse('要货门店不能修改');
    const [own, other] = demandSides(old, session);
    if (other) {
      const record = setDemand(other, { ...fields, details: theirs });
      tellAsked('changed', { ...other, record }, session);
    }
    const { id: val, billNo, ver } = setDemand(own, { ...fields, ownerId, details });
    return { val, billNo, ver };
  }
  const head = {
    ...fields,
    flag: 1,
    askFlag: NOT_SENT,
    billNo: nextBillNo('LY', proDate, session),
    shopId: session.shopId,
    shopName: shopName(session.shopId, session),
  };
  // The two records are linked as for a transfer: own first, then the twin with its twinId, then
  // the own one's twinId.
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

const loadRequisition: Handler = ({ id }, session) => {
  need(transferIn.chainAskGoodsTab, session);
  const requisition = get('requisition', id, session);
  checkShops([requisition.shopId, requisition.targetShopId], session);
  const [shown] = withCaptions([requisition], session);
  const lines = ((requisition.details ?? []) as Form[]).map((line) => ({
    ...line,
    shopId: session.shopId,
  }));
  // A withdrawn requisition is stored with flag 0 but shown with -1.
  return {
    ...shown,
    flag: requisition.flag === 1 ? 1 : -1,
    vxCaption: { ...shown.vxCaption, askFlag: say(ASK_STATES[requisition.askFlag] ?? '') },
    details: withCaptions(detailRows(lines, session), session),
  };
};

/**
 * Joined as text, so ids match whether they came as numbers or strings: style 12, colour 3 and no
 * size give 12_3_0.
 */
const keyOf = ({ tenantSpuId, colorId, sizeId }: Form) => [tenantSpuId, colorId, sizeId].join('_');

/** What the other business had asked for, and gets with this transfer. */
const answeredBy = ({ billNo }: Rec<'chainTransfer'>, session: Session) =>
  records('requisition', { moveOutBillNo: billNo, side: 'in' }, session);

/** Both note what goes out of each line; they have the lines in the same order. */
function noteSent(
  requisition: Rec<'requisition'>,
  sent: ReadonlyMap<string, number>,
  moveOutBillNo: string,
  session: Session,
) {
  // The record read here has this business's ids, the same as in sent. If two lines were asked for
  // and 4 pieces of the first go out, nums is 4 and 0, and the total 4.
  const nums = (requisition.details as Form[]).map((line) => sent.get(keyOf(line)) ?? 0);
  for (const side of demandSides(requisition, session)) {
    // Numbers are assigned by position, because the twin's lines have the ids of the other
    // business and their keys wouldn't match.
    const details = (side.record.details as Form[]).map((line, index) => ({
      ...line,
      actualMoveNum: nums[index],
    }));
    const actualTotalMoveNum = sum(nums);
    setDemand(side, { askFlag: ENDED, moveOutBillNo, details, actualTotalMoveNum });
  }
}

/** Sends what another business asked for. The requisition is over then, also with fewer pieces. */
const answerRequisition: Handler = (form, session) => {
  const requisition = openDemand(form.id, 'targetShopId', session);
  const sent = new Map<string, number>();
  for (const { spuId, colorId, sizeId, actualMoveNum } of (form.details ?? []) as Form[]) {
    const num = amount(actualMoveNum);
    if (num < 0) refuse('发货数量不能为负数');
    // A line with 0 pieces is left out altogether, so a form with nothing but zeros counts as
    // empty below.
    if (num > 0) sent.set(keyOf({ tenantSpuId: spuId, colorId, sizeId }), num);
  }
  const wanted = requisition.details as Form[];
  if (!sent.size) refuse('空单不允许保存');
  // Without this check, goods nobody asked for would drop out silently in the filter that follows.
  if ([...sent.keys()].some((key) => !wanted.some((line) => keyOf(line) === key))) {
    refuse('没有要这款货品，请刷新后再试');
  }
  const billDetails = wanted
    .filter((line) => sent.has(keyOf(line)))
    .map((line) => ({ ...line, commitNum: sent.get(keyOf(line)) }));
  const transfer = sendInChain({ otherShopId: requisition.shopId, billDetails }, session);
  // Comes after sending because it needs the bill number of the new transfer.
  noteSent(requisition, sent, transfer.billNo, session);
  return { val: transfer.id, billNo: transfer.billNo };
};

/** What was asked for and doesn't go out after all can be sent another time. */
const cancelChainTransfer = once((form, session) => {
  // The cancellation comes first: if the transfer isn't under way or belongs to another shop, it
  // is refused before any requisition is reopened.
  const done = moveChainOn(UNDER_WAY, { flag: -1 }, 'outShopId')(form, session);
  // Read again after the step, so that what follows works with the cancelled transfer.
  const transfer = get('chainTransfer', form.id, session);
  const [, other] = sidesOf(transfer, session);
  if (other) tellReceiver('withdrawn', other, session);
  for (const requisition of answeredBy(transfer, session)) {
    for (const side of demandSides(requisition, session)) {
      // Undoes on both sides what noteSent wrote, while the lines and the numbers asked for stay.
      const details = (side.record.details as Form[]).map(({ actualMoveNum: _, ...line }) => line);
      const open = { askFlag: NOT_SENT, moveOutBillNo: '', actualTotalMoveNum: 0 };
      setDemand(side, { ...open, details });
    }
  }
  return done;
});

/**
 * The lists and details check their right inside, the other requests are wrapped in allow.
 * Handlers made by moveChainOn, and cancelChainTransfer, already have once around them.
 */
export default {
  'vx-inv-chain-move-bill-list': listChainTransfers,
  'vx-inv-chain-move-bill-detail': loadChainTransfer,
  'vx-inv-chain-move-bill-confirm': allow(
    transferIn.in,
    moveChainOn(UNDER_WAY, { inOutFlag: RECEIVED }, 'inShopId'),
  ),
  'vx-inv-chain-move-bill-revoke': allow(
    transferIn.rollback,
    moveChainOn(RECEIVED, { inOutFlag: UNDER_WAY }, 'inShopId'),
  ),
  'vx-inv-chain-move-bill-cancel': allow(transferOut.cancel, cancelChainTransfer),
  'vx-inv-chain-move-ask-bill-list': listRequisitions,
  'vx-inv-chain-move-ask-cancel': allow(apply.add, once(cancelRequisition)),
  'vx-inv-chain-move-ask-bill-invalid': allow(apply.add, once(cancelRequisition)),
  'vx-inv-chain-move-ask-bill-detail': loadRequisition,
  'vx-inv-chain-move-ask-bill-save': allow(apply.add, once(saveRequisition)),
  'vx-inv-chain-move-ask-bill-convertToChainMoveBill': allow(
    transferOut.add,
    once(answerRequisition),
  ),
  'vx-inv-chain-move-out-bill-save': allow(transferOut.add, once(saveChainTransfer)),
  'vx-inv-chain-move-bill-edit': allow(transferOut.edit, once(editChainTransfer)),
} satisfies Record<string, Handler>;
