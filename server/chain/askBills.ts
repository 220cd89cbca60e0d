/*
 * Keeps a shop's request for goods as two records, one in its own business and a twin in the
 * upstream's, which are linked by `twinId` and changed together. The shop can change or withdraw
 * it until it is answered, and the upstream gets a message at each step; his answer closes it with
 * what he sends. Goods are looked up in the upstream's session, so both records carry his ids.
 * Replenishment records named in a new request are bound to it, and open again when it is
 * cancelled. The writes rely on the caller's transaction, since a refusal halfway has to undo the
 * earlier ones.
 */
import { Features } from '../../src/core/rights/Features';
import { pieceNum } from '../bill/billLines';
import { checkDay } from '../bill/payments';
import { tellPeople } from '../core/background/tellPeople';
import type { Fields } from '../core/forms/form';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { nextBillNo } from '../core/records/nextBillNo';
import {
  belongsToShop,
  dateText,
  find,
  get,
  insert,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { type Sku, skuKey } from '../stock/openGoods';
import { asUnit } from './chainPartners';
import { offeredStyle, skusOf, type UpstreamSku, upstreamFor } from './upstreamGoods';
import { buyerAt, type UpstreamType } from './upstreams';

/** What a shop asks of its head office or wholesaler. Both have a record of it, with the goods as he calls them. */
export const ASK_BILL = 'chainAskBill';

belongsToShop(ASK_BILL, 'chainReplen');

/**
 * The same two values serve the `askFlag` of a request and the `turnChainAskBill` of a
 * replenishment record. A cancelled request is told by its `flag` of -1, while its `askFlag` stays
 * 1.
 */
const OPEN = 1;
const ANSWERED = 2;

export interface AskedLine extends Sku {
  num: number;
  /** What came of it; nothing while it is open. */
  sentNum?: number;
}

/**
 * `owner` is the session of the business that holds `record`, and the record has to be read and
 * updated with that session.
 */
interface Side {
  record: Rec<'chainAskBill'>;
  owner: Session;
}

/** The bill, and the record that the other business has of it. */
function sidesOf(bill: Rec<'chainAskBill'>, session: Session): Side[] {
  // The side of the given bill comes first and the partner's second, whichever of the two is
  // calling. Callers rely on this when they take the second one to be told.
  const partner = asUnit(bill.otherUnitId, bill.otherShopId, session);
  return [
    { record: bill, owner: session },
    { record: get(ASK_BILL, bill.twinId, partner), owner: partner },
  ];
}

/**
 * Writes the same fields to both records and returns the caller's own. What means something on one
 * side only, such as `suppId`, `compId` or `twinId`, must not be among them, as it would overwrite
 * the other side's.
 */
function changeBoth(
  bill: Rec<'chainAskBill'>,
  fields: Partial<Rec<'chainAskBill'>>,
  session: Session,
) {
  const [own] = sidesOf(bill, session).map(({ record, owner }) =>
    update(ASK_BILL, record.id, fields, owner),
  );
  return own;
}

export const isUnanswered = ({ flag, askFlag }: Rec<'chainAskBill'>) =>
  flag === 1 && askFlag === OPEN;

/** One of the shop's own, as long as the upstream hasn't answered it. */
function openAskBill(id: unknown, session: Session) {
  const bill = get(ASK_BILL, id, session);
  if (bill.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  if (bill.side !== 'out' || !isUnanswered(bill)) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  return bill;
}

type GivenLine = Fields<'tenantSpuId' | 'spuId' | 'colorId' | 'sizeId' | 'num' | 'rem' | 'name'>;

function linesIn(given: GivenLine[] | undefined, there: Session): AskedLine[] {
  const lines = (given ?? []).map((line) => {
    const { tenantSpuId = line.spuId, colorId, sizeId, num, rem = '' } = line;
    const style = offeredStyle(tenantSpuId, there);
    if (!style) refuse(`上游已不提供${line.name ?? '该货品'}，请移除后再试`);
    const { id, code, name, docId } = style;
    // A missing colour or size counts as 0.
    const isAsked = (own: UpstreamSku) =>
      own.colorId === (Number(colorId) || 0) && own.sizeId === (Number(sizeId) || 0);
    const sku = skusOf(style, there).find(isAsked) ?? refuse(`${name}没有此颜色尺码`);
    const asked = pieceNum(num);
    // Written this way round, the check refuses NaN too; `asked <= 0` would let it through.
    if (!(asked > 0)) refuse('要货数量必须大于0');
    return { tenantSpuId: id, ...sku, num: asked, rem, code, name, docId };
  });
  if (!lines.length) refuse('货品不能为空');
  // An answer is matched to the lines by this key. With the same goods on two lines, each would
  // get the whole amount: 1 piece sent would be counted as 2.
  if (new Set(lines.map(skuKey)).size < lines.length) refuse('同一颜色尺码出现了两次');
  return lines;
}

/** Replenishment records become this bill, unless somebody else has dealt with them. */
function turnRecords(ids: unknown, askBillId: number, session: Session) {
  // Without ids the text splits into one empty part, which is skipped, as is the gap in "4,,7".
  for (const id of String(ids ?? '').split(',')) {
    if (!id) continue;
    const { shopId, flag, turnChainAskBill } = get('chainReplen', id, session);
    if (shopId !== session.shopId) refuse('请切换到对应门店后再操作');
    // A record has room for one `askBillId`. Turned a second time, it would be lost to the first
    // bill, which could no longer reopen it when cancelled.
    if (flag !== 1 || turnChainAskBill !== OPEN) refuse('单据状态已改变，请刷新后再试');
    update('chainReplen', Number(id), { turnChainAskBill: ANSWERED, askBillId }, session);
  }
}

type AskStep = 'made' | 'changed' | 'withdrawn';

const WISHES: Record<AskStep, string> = {
  made: '客户要货',
  changed: '客户已修改要货单',
  withdrawn: '客户已取消要货单',
};

/** The upstream has no page of it here, so the message says what is wanted. */
function tellUpstream({ record, owner }: Side, step: AskStep) {
  // `compId` is the shop as a customer of the upstream, so it is looked up on his side.
  const { userName } = find('sc_user_cust', record.compId, owner) ?? {};
  const wanted = (record.details as (AskedLine & UpstreamSku & { name: string })[]).map(
    ({ name, colorName, sizeName, num }) => [name, colorName, sizeName, `×${num}`].join(' '),
  );
  const content = [`${userName}：${record.billNo}`, ...wanted].join('\n');
  tellPeople([Features.sale.add], { title: WISHES[step], content, tagOne: 'chainAsked' }, owner);
}

/**
 * A positive `id` changes an open request on both sides; otherwise a new pair is made. `replenIds`
 * only counts for a new one.
 */
export function saveAskBill(
  form: Fields<'id' | 'suppId' | 'details' | 'askDate' | 'rem' | 'replenIds'>,
  session: Session,
) {
  const old = Number(form.id) > 0 ? openAskBill(form.id, session) : undefined;
  const { upstream, there } = upstreamFor(form.suppId, session);
  if (old && old.suppId !== upstream.suppId) refuse('不能更换上游');
  const details = linesIn(form.details, there);
  // The date that was sent comes first, then the bill's earlier one, then today. "2026-01-05
  // 08:00:00" is cut to "2026-01-05". A date that stays the same isn't checked again.
  const askDate = String(form.askDate || old?.askDate || dateText()).slice(0, 10);
  if (askDate !== old?.askDate) checkDay(askDate);
  const totalNum = sum(details.map(({ num }) => num));
  const fields = { askDate, rem: String(form.rem ?? ''), totalNum, details };
  if (old) {
    const { id: val, billNo, ver } = changeBoth(old, fields, session);
    // The twin is read again after the update, so the message lists the new lines.
    tellUpstream(sidesOf(old, session)[1], 'changed');
    return { val, billNo, ver };
  }
  // What both records share. The number is drawn once, so both sides find the request under the
  // same one.
  const head = {
    ...fields,
    askFlag: OPEN,
    type: upstream.type,
    billNo: nextBillNo('YL', askDate, session),
  };
  const buyer = buyerAt(upstream, session) ?? refuse('未与该上游建立关联');
  // The upstream's record is made first, because the shop's needs its id as `twinId`.
  const asked = insert(
    ASK_BILL,
    {
      ...head,
      side: 'in',
      compId: buyer.id,
      otherUnitId: session.unitId,
      otherShopId: session.shopId,
    },
    there,
  );
  const { suppId } = upstream;
  const own = insert(
    ASK_BILL,
    {
      ...head,
      side: 'out',
      suppId,
      ownerId: session.userId,
      twinId: asked.id,
      otherUnitId: there.unitId,
      otherShopId: there.shopId,
    },
    session,
  );
  // Only now is there an id to link back to. Without it the upstream's answer couldn't find the
  // shop's record.
  update(ASK_BILL, asked.id, { twinId: own.id }, there);
  tellUpstream({ record: asked, owner: there }, 'made');
  turnRecords(form.replenIds, own.id, session);
  return { val: own.id, billNo: own.billNo, ver: own.ver };
}

/** What they propose is wanted again, together with what has been proposed since. */
function reopenRecords(askBillId: number, session: Session) {
  for (const turned of records('chainReplen', { askBillId }, session)) {
    const { shopId, suppId, tenantSpuId, colorId, sizeId } = turned;
    const sku = { shopId, suppId, tenantSpuId, colorId, sizeId };
    // The turned record is still marked as answered, so it isn't among these and is added once
    // below. With 15 turned and 2 proposed since, it opens again with 17, and the newer one is
    // retired with `flag` 0.
    const newer = records('chainReplen', { ...sku, turnChainAskBill: OPEN, flag: 1 }, session);
    const proposalNum = sum([turned, ...newer].map((record) => record.proposalNum));
    const open = { turnChainAskBill: OPEN, askBillId: 0, proposalNum };
    update('chainReplen', turned.id, open, session);
    for (const { id } of newer) update('chainReplen', id, { flag: 0 }, session);
  }
}

export function cancelAskBill({ id }: Fields<'id'>, session: Session) {
  const bill = openAskBill(id, session);
  changeBoth(bill, { flag: -1 }, session);
  tellUpstream(sidesOf(bill, session)[1], 'withdrawn');
  reopenRecords(bill.id, session);
  return { val: bill.id };
}

// --- The upstream's side --------------------------------------------------------------------------

const TAGS: Record<UpstreamType, string> = { chain: 'chainAskBill', link: 'chainLinkAskBill' };

/** What the upstream doesn't send, the delivery alone can't tell. */
function tellShop({ record, owner }: Side, sentNum: number) {
  const { id, billNo, type, totalNum, shopId } = record;
  // Nothing is said when all was sent. For 6 out of 10 the message gives both numbers, and for 0
  // its title says that nothing was sent.
  if (sentNum >= totalNum) return;
  const message = {
    title: sentNum ? '要货单未全部发货' : '要货单未发货',
    tagOne: TAGS[type as UpstreamType],
    content: `${billNo}：要货${totalNum}件，发货${sentNum}件`,
    body: { billId: id },
  };
  tellPeople([Features.apply.add], message, { ...owner, shopId });
}

/** The upstream is done with the bill: so much goes out with this sale of his, or nothing. */
export function answerAskBill(
  bill: Rec<'chainAskBill'>,
  sent: ReadonlyMap<string, number>,
  sale: { id: number; billNo: string } | undefined,
  session: Session,
) {
  // Expects the upstream's own record. The shop's is refused here, and so is one that is already
  // answered or cancelled.
  if (bill.side !== 'in' || !isUnanswered(bill)) {
    refuseEnded('单据状态已改变，请刷新后再试');
  }
  // A line that `sent` doesn't name counts as 0, so an empty map without a sale turns the whole
  // request down.
  const details = (bill.details as AskedLine[]).map((line) => ({
    ...line,
    sentNum: sent.get(skuKey(line)) ?? 0,
  }));
  const sentNum = sum(details.map((line) => line.sentNum));
  const fields = { askFlag: ANSWERED, details, sentNum };
  changeBoth(bill, { ...fields, distBillId: sale?.id, distBillNo: sale?.billNo }, session);
  // Seen from the upstream, the second side is the shop's, so the message carries the id under
  // which the shop can open the bill.
  tellShop(sidesOf(bill, session)[1], sentNum);
}
