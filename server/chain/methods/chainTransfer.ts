import { Features } from '../../../src/core/rights/Features';
import { checkInForce } from '../../bill/bill';
import { pieceNum } from '../../bill/billLines';
import { ANY_DAY, checkShops, ofSeenShops } from '../../bill/billList';
import { operatorOf } from '../../bill/operators';
import { checkDay } from '../../bill/payments';
import { guardStock } from '../../bill/postBill';
import { detailRows } from '../../bill/saleBill';
import { seenDays } from '../../bill/seenDays';
import { type Step, tellShop } from '../../bill/tellShop';
import { openFields, transferPriceOf } from '../../bill/transferPrices';
import { withGoodsNamed, withStyle } from '../../bill/withStyle';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, need, needAny } from '../../core/people/rights';
import { type Handler, refuse, refuseEnded, type Session } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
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
  roundMoney,
  update,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { bringBack } from '../../goods/deletedGoods';
import { shareStyle } from '../../goods/styleShops';
import { checkCodes } from '../../goods/styles';
import { type Sku, skuKey } from '../../stock/openGoods';
import {
  asUnit,
  bothSides,
  calledNow,
  chainShop,
  linesFor,
  partnerShopName,
  type Side,
  shopName,
  stylesKnownTo,
} from '../chainPartners';
import { answeredBy, noteSent, reopenAnswered } from '../requisitions';
import { barcodeOf } from '../wholesale';

const { transferOut, transferIn } = Features;

const INCOMING = 2;
const UNDER_WAY = 1;
const RECEIVED = 2;

/** The receiver had the goods, and the sender is to take them in again by cancelling the transfer. */
const isSentBack = ({ flag, inOutFlag, side, receivedDate }: Rec<'chainTransfer'>) =>
  flag === 1 && inOutFlag === UNDER_WAY && side !== 'in' && Boolean(receivedDate);

export const chainHead = (
  { billDetails: _lines, ...head }: Rec<'chainTransfer'>,
  session: Session,
) => ({
  ...head,
  outShopName: partnerShopName(head.outShopId, head) || head.outShopName,
  inShopName: partnerShopName(head.inShopId, head) || head.inShopName,
  ownerName: caption('ownerId', head.ownerId, session),
  isSentBack: isSentBack(head),
});

/** Transfers in a chain, as the sending or the receiving shop sees them. */
export const listChainTransfers: HandlerOf<'vx-inv-chain-move-bill-list'> = (given, session) => {
  need(transferIn.chainTransferTab, session);
  const { shopId, inOutType, ...asked } = ofSeenShops(given, session);
  const isIncoming = Number(inOutType) === INCOMING;
  const found = listRecords(
    'chainTransfer',
    {
      ...asked,
      [isIncoming ? 'inShopId' : 'outShopId']: shopId,
      // With all shops, the side alone tells what was sent from what comes.
      sideNe: isIncoming ? 'out' : 'in',
    },
    session,
    {
      orderBy: 'bizDate desc,billNo desc',
      sum: ['totalNum', 'totalMoney'],
      // The other business's shops are known here by name only.
      search: ['billNo', 'outShopName', 'inShopName', 'outShopId', 'inShopId', 'ownerId', 'rem'],
      searchAlso: (word) => [
        ...calledNow('outShopId', 'inShopId')(word),
        ...withGoodsNamed('billDetails')(word, session),
      ],
      ignore: ['tenantSpuId'],
      conditions: (searched) => [
        ...withStyle('billDetails')(searched),
        ...seenDays('chainTransfer', 'bizDate', session),
      ],
      each: (transfer) => ({
        ...openFields(chainHead(transfer, session), session),
        shopId: isIncoming ? transfer.inShopId : transfer.outShopId,
      }),
    },
  );
  return { ...found, sum: openFields(found.sum, session) };
};

const STATES: Record<number, string> = { 1: '待入库', 2: '已入库' };

const loadChainTransfer: HandlerOf<'vx-inv-chain-move-bill-detail'> = ({ id }, session) => {
  need(transferIn.chainTransferTab, session);
  const transfer = get('chainTransfer', id, session);
  const { outShopId, inShopId, bizDate, flag, inOutFlag } = transfer;
  const isOpen = flag === 1 && inOutFlag === UNDER_WAY;
  checkShops([outShopId, inShopId], isOpen ? ANY_DAY : bizDate, session);
  const [shown] = withCaptions([chainHead(transfer, session) as Rec<'chainTransfer'>], session);
  const isIncoming = transfer.inShopId === session.shopId;
  const state =
    !isIncoming && isSentBack(transfer)
      ? '对方已退回，作废后货品回到库存'
      : (STATES[transfer.inOutFlag] ?? '');
  const lines = withCaptions(
    detailRows(
      (transfer.billDetails ?? []).map((line: ChainLine) => ({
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
    vxCaption: { ...shown.vxCaption, inOutFlag: say(state) },
    details: lines,
    billDetails: lines,
  };
};

/**
 * What a transfer did to the stock by now. Between two businesses each has a record of its own, which
 * moves only its own goods.
 */
function chainFlows(transfer: Rec<'chainTransfer'>): Flow[] {
  const { flag, inOutFlag, outShopId, inShopId, billDetails = [], side, receivedDate } = transfer;
  if (flag !== 1) return [];
  return [
    ...(side === 'in' ? [] : stockFlows(billDetails, outShopId, -1)),
    ...(side === 'out' || inOutFlag !== RECEIVED
      ? []
      : stockFlows(billDetails, inShopId, 1, receivedDate)),
  ];
}

function sidesOf(transfer: Rec<'chainTransfer'>, session: Session) {
  const { outShopId: from, inShopId: to } = transfer;
  return bothSides('chainTransfer', transfer, { from, to }, session);
}

function setTransfer({ record, owner }: Side, fields: Partial<Rec<'chainTransfer'>>) {
  const changed = update('chainTransfer', record.id, fields, owner);
  post(changed.id, changed.bizDate, chainFlows(changed));
  bringBack(changed.billDetails, owner);
  return changed;
}

/** One step in the life of a transfer, taken by the shop whose turn it is. */
const moveChainOn = (
  from: number,
  step: Fields<'flag' | 'inOutFlag'>,
  side: 'outShopId' | 'inShopId',
): Handler =>
  once(({ id, consent }, session) => {
    const isReceived = step.inOutFlag === RECEIVED;
    const fields = isReceived ? { ...step, receivedDate: dateText() } : step;
    const transfer = get('chainTransfer', id, session);
    if (transfer.flag !== 1 || transfer.inOutFlag !== from) refuse('单据状态已改变，请刷新后再试');
    if (transfer[side] !== session.shopId) refuse('请切换到对应门店后再操作');
    const { inShopId, billDetails = [] } = transfer;
    const change = () => {
      for (const one of sidesOf(transfer, session)) {
        // Either business names its own people: the one who sent, the one who took it in.
        const isTakenHere = one.record.side === 'in' && one.owner === session;
        const ownerId = isReceived ? session.userId : 0;
        setTransfer(one, isTakenHere ? { ...fields, ownerId } : fields);
      }
      return { val: transfer.id };
    };
    // A part of what came may have been sold before the rest goes back.
    return guardStock(inShopId, billDetails, session, change, { consent });
  });

const tellReceiver = (step: Step, { record, owner: shop }: Side, session: Session) =>
  tellShop('chainTransfer', step, { id: record.id, num: record.totalNum ?? 0, shop }, session);

/** Goods on their way between two businesses. */
interface ChainLine extends Sku {
  commitNum: number;
  rem: string;
}

interface PricedLine extends ChainLine {
  price: number;
  money: number;
}

/** At the transfer price of the business whose record it is: what goods cost the other one stays there. */
function priced(line: ChainLine, session: Session): PricedLine {
  const price = transferPriceOf(line, session);
  return { ...line, price, money: roundMoney(price * line.commitNum) };
}

/** The goods as the other business has them, from now on also in the shop that gets them. */
function theirLines(lines: ChainLine[], partner: Session, session: Session) {
  const theirs = linesFor(lines, partner, session).map((line) => priced(line, partner));
  for (const styleId of new Set(theirs.map(({ tenantSpuId }) => tenantSpuId))) {
    shareStyle(get('dres_style', styleId, partner), [partner.shopId], partner);
  }
  return theirs;
}

type GivenLine = Fields<'tenantSpuId' | 'spuId' | 'colorId' | 'sizeId' | 'commitNum' | 'rem'>;

function linesIn(given: GivenLine[] | undefined, session: Session): PricedLine[] {
  const lines = (given ?? []).map((line) => {
    const commitNum = pieceNum(line.commitNum);
    if (!(commitNum > 0)) refuse('调拨数量必须大于0');
    const { tenantSpuId = line.spuId, colorId, sizeId, rem = '' } = line;
    const { id, name, servFlag } = get('dres_style', tenantSpuId, session);
    if (servFlag === 1) refuse(`${name}是服务，不能调拨`);
    const sku = { tenantSpuId: id, colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0 };
    checkCodes(sku, session);
    return priced({ ...sku, commitNum, rem }, session);
  });
  return lines.length ? lines : refuse('货品不能为空');
}

const sumsOf = (billDetails: PricedLine[]) => ({
  billDetails,
  totalNum: sum(billDetails.map(({ commitNum }) => commitNum)),
  totalMoney: sum(billDetails.map(({ money }) => money)),
});

interface SentForm extends Fields<'otherShopId' | 'bizDate' | 'rem' | 'deliver'> {
  billDetails?: GivenLine[];
}

/** Sends goods to a shop of another business in the chain. */
export function sendInChain(form: SentForm, session: Session) {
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
    const own = insert(
      'chainTransfer',
      {
        ...head,
        ...sumsOf(lines),
        side: 'out',
        chainUnitId: target.unitId,
        ownerId: operatorOf(form.deliver, undefined, session),
      },
      session,
    );
    const incoming = { ...head, ...sumsOf(theirs), side: 'in', chainUnitId: session.unitId };
    const twin = insert('chainTransfer', { ...incoming, twinId: own.id }, partner);
    tellReceiver('made', { record: twin, owner: partner }, session);
    return setTransfer({ record: own, owner: session }, { twinId: twin.id });
  });
}

const saveChainTransfer: HandlerOf<'vx-inv-chain-move-out-bill-save'> = (form, session) => {
  const { id: val, billNo, ver } = sendInChain(form, session);
  return { val, billNo, ver };
};

/** Changes what is under way; where it goes stays. */
const editChainTransfer: HandlerOf<'vx-inv-chain-move-bill-edit'> = (form, session) => {
  const transfer = get('chainTransfer', form.id, session);
  checkInForce(transfer);
  if (transfer.outShopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (transfer.inOutFlag !== UNDER_WAY) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  if (Number(form.otherShopId) !== transfer.inShopId) refuse('接收门店不能修改');
  const lines = linesIn(form.details ?? form.billDetails, session);
  const former = transfer.billDetails as ChainLine[];
  return guardStock(session.shopId, [...lines, ...former], session, () => {
    const [own, other] = sidesOf(transfer, session);
    const bizDate = String(form.bizDate || transfer.bizDate).slice(0, 10);
    if (bizDate !== transfer.bizDate) checkDay(bizDate);
    // What was sent back goes out anew.
    const fields = { rem: form.rem ?? '', bizDate, receivedDate: undefined };
    const ownerId = operatorOf(form.deliver, transfer.ownerId, session);
    const sent = new Map<string, number>();
    for (const line of lines) {
      sent.set(skuKey(line), sum([sent.get(skuKey(line)) ?? 0, line.commitNum]));
    }
    for (const requisition of answeredBy(transfer, session)) {
      noteSent(requisition, sent, transfer.billNo, session);
    }
    if (other) {
      const theirs = sumsOf(theirLines(lines, other.owner, session));
      const record = setTransfer(other, { ...fields, ...theirs });
      tellReceiver('changed', { ...other, record }, session);
    }
    const { id: val, billNo, ver } = setTransfer(own, { ...fields, ownerId, ...sumsOf(lines) });
    return { val, billNo, ver };
  });
};

const cancelChainTransfer = once((form, session) => {
  const done = moveChainOn(UNDER_WAY, { flag: -1 }, 'outShopId')(form, session);
  const transfer = get('chainTransfer', form.id, session);
  const [, other] = sidesOf(transfer, session);
  if (other) tellReceiver('withdrawn', other, session);
  reopenAnswered(transfer, session);
  return done;
});

/** What can be sent to a shop of another business, or asked of it. */
const exchangedStyles: Handler = ({ shopId }, session) => {
  needAny([transferOut.add, transferOut.edit, transferIn.chainAskGoodsTab], session);
  const { unitId, id } = chainShop(shopId, session);
  return { ids: stylesKnownTo(asUnit(unitId, id, session), session) };
};

/** The pieces are on their way again until the sender cancels the transfer, or they are taken in after all. */
const sendBackInChain = once((form, session) => {
  const done = moveChainOn(RECEIVED, { inOutFlag: UNDER_WAY }, 'inShopId')(form, session);
  const [, other] = sidesOf(get('chainTransfer', form.id, session), session);
  if (other) {
    const { record, owner: shop } = other;
    const told = { id: record.id, num: record.totalNum ?? 0, shop };
    tellShop('chainTransferBack', 'sentBack', told, session);
  }
  return done;
});

export default {
  'vx-inv-chain-move-styles': exchangedStyles,
  'vx-inv-chain-move-bill-list': listChainTransfers,
  'vx-inv-chain-move-bill-detail': loadChainTransfer,
  'vx-inv-chain-move-bill-confirm': allow(
    transferIn.in,
    moveChainOn(UNDER_WAY, { inOutFlag: RECEIVED }, 'inShopId'),
  ),
  'vx-inv-chain-move-bill-revoke': allow(transferIn.rollback, sendBackInChain),
  'vx-inv-chain-move-bill-cancel': allow(transferOut.cancel, cancelChainTransfer),
  'vx-inv-chain-move-out-bill-save': allow(transferOut.add, once(saveChainTransfer)),
  'vx-inv-chain-move-bill-edit': allow(transferOut.edit, once(editChainTransfer)),
} satisfies Handlers;
