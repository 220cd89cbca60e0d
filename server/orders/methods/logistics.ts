/*
 * Sends the goods of sales as parcels: lists the sales that can go, orders a parcel, takes it
 * back, shows it and prints its waybill. Ordering checks the sale and the form first, then hands
 * the sale and its companions to orderParcel. A parcel has a share for each sale in it, so taking
 * it back has to go through all the shares. The handlers for an existing parcel start from a sale
 * and reach the parcel through parcelOf, which also makes sure that the sale belongs to the shop
 * of the session.
 */
import { SENDER_IS_UNCLEAR } from '../../../src/orders/shipping/senderIsUnclear';
import { LanguageType } from '../../../src/print/LanguageType';
import { markupOf } from '../../../src/print/paper/markup';
import { billList, isInSight, seenBill } from '../../bill/billList';
import { isUnsold } from '../../bill/unsold';
import type { Bill } from '../../core/billKinds';
import { centered, line, rule } from '../../core/documents/printLayout';
import type { Fields } from '../../core/forms/form';
import type { Forms } from '../../core/forms/forms';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { needService } from '../../core/outside';
import { allow, everybody } from '../../core/people/rights';
import { isNumberHidden, numberEnd, seenNumber } from '../../core/people/seenNumber';
import { type Handler, refuse, type Session, writing } from '../../core/people/session';
import { sum } from '../../core/records/amounts';
import { value } from '../../core/records/db';
import { once } from '../../core/records/once';
import {
  annotate,
  type Condition,
  get,
  type Rec,
  records,
  update,
} from '../../core/records/record';
import type { FieldOf } from '../../core/records/recordFields';
import { refuseOutdated } from '../../core/records/seen';
import { inWords } from '../../core/texts/say';
import { addressParts } from '../../customer/addressParts';
import { HAS_PIECES_HERE, piecesHere } from '../../sale/handOut';
import { EXPRESS, REFUSING } from '../carriers';
import { openParcel, orderParcel, parcelState, sharesOf, tracesOf, weightOf } from '../parcels';

const MOST_KG = 1000;

/** Sales whose goods can be sent: still here, and bought by somebody known. */
const shippable: Handler<Forms['vx-rofa-sales-bill-list'] & Fields<'srcTypes'>> = (
  { srcTypes, ...form },
  session,
) => {
  const conditions = {
    flag: 1,
    compIdGt: 0,
    // Before the first parcel no sale says whether it has one.
    ...(value("SELECT 1 FROM rec WHERE kind = 'parcel' LIMIT 1") && { logisFlagNe: 1 }),
    ...(srcTypes && { srcTypeIn: srcTypes }),
  };
  const options = { conditions: (): Condition[] => [[HAS_PIECES_HERE]] };
  // The fixed conditions are spread last, so a flag or compIdGt in the form can't widen the list.
  const found = billList('sale', options)({ ...form, ...conditions }, session) as {
    rows: (Bill & { vxCaption?: { compId?: string } })[];
  };
  // Each row reads its sale again to add up the pieces still here, so the cost grows with the
  // length of the page.
  return {
    ...found,
    rows: found.rows.map((bill) => ({
      ...bill,
      billid: bill.id,
      dwid: bill.compId,
      totalnum: sum(
        piecesHere(get('sale', bill.id, session) as Bill, session).map(({ num }) => num),
      ),
      dwname: bill.vxCaption?.compId ?? '',
    })),
  };
};

/**
 * Seeing a sale isn't enough to act on it: one from another shop is refused until the person
 * switches there.
 */
function ownSale(id: unknown, session: Session) {
  const sale = seenBill('sale', id, session);
  if (sale.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
  return sale;
}

/**
 * Checked from top to bottom, so a form without name and phone hears about the name first.
 */
const NEEDED: [field: FieldOf<'parcel'>, refusal: string][] = [
  ['receiverName', '请填写收件人'],
  ['receiverMobile', '请填写收件人电话'],
  ['receiverProvince', '收方地址不详细'],
  ['receiverAddress', '收方地址不详细'],
];

/** Who may not see a customer's number sends his parcel to it all the same. */
function hiddenNumber(
  { receiverMobile, receiverName, receiverAddress }: Partial<Rec<'parcel'>>,
  custId: number,
  session: Session,
) {
  // A whole number needs no replacement, and the empty object changes nothing when it is spread
  // over the fields.
  if (!isNumberHidden(receiverMobile)) return {};
  // The hidden number is compared with the ends of the numbers kept for the same customer, name
  // and address: '***1111' finds 13700001111. If none fits, the request is refused rather than
  // sent to a masked number.
  const place = { custId, contactName: receiverName, detailAddress: receiverAddress, flag: 1 };
  const { contactPhone } =
    records('receiverAddress', place, session).find(
      (known) => numberEnd(known.contactPhone) === receiverMobile,
    ) ?? refuseOutdated('收货地址');
  return { receiverMobile: contactPhone, receiverPhone: contactPhone };
}

/** Why the goods of a sale can't be sent. */
function shippingFault(sale: Bill, session: Session) {
  // Gives the reason back instead of refusing, because goingAlong uses it as a mere test, while
  // order turns it into a refusal.
  if (sale.flag !== 1) return '单据已作废，不能发货';
  if (!sale.compId) return '单据没有客户，不能发货';
  if (isUnsold(sale)) return '单据还未付款，不能发货';
  return piecesHere(sale, session).length ? undefined : '单据没有可发货的货品';
}

/** Of the sales that are to go in one parcel with another, those that can. */
const goingAlong = (billIds: unknown, { id, compId, shopId }: Bill, session: Session) => {
  // A parcel has one receiver and one sender, hence the same customer and shop; idNe keeps the
  // main sale from going in twice. '7,8' becomes two ids, and a missing list becomes '0'.
  const asked = { idIn: String(billIds ?? 0).split(','), idNe: id, compId, shopId };
  // Sales that can't go are left out without a refusal; the billIds of the answer tell which ones
  // went.
  return (records('sale', asked, session) as Bill[]).filter(
    (one) =>
      isInSight(one, session) && !openParcel(one.id, session) && !shippingFault(one, session),
  );
};

const answerFor = (parcel: Rec<'parcel'>, session: Session) => ({
  val: parcel.id,
  waybillNo: parcel.waybillNo,
  billIds: sharesOf(parcel, session).map(({ relBillId }) => relBillId),
});

/** One open parcel for a sale: ordered again, it gives the first answer and costs nothing. */
const order: HandlerOf<'vx-amkt-logis-createOrder', 'billIds'> = writing((form, session) => {
  // What isn't a field of the parcel is taken out here, since the rest is handed on to be stored.
  const { id, billIds, hashKey: _key, ...given } = form;
  const asked: Partial<Rec<'parcel'>> = given;
  const sale = ownSale(id, session);
  const known = openParcel(sale.id, session);
  // Stands before the service and form checks, so a repetition gets its answer even if one of them
  // would now fail.
  if (known) return answerFor(known, session);
  needService('express', session);
  const fault = shippingFault(sale, session);
  if (fault) refuse(fault);
  const carrier = EXPRESS.find((one) => one.id === Number(asked.providerId));
  if (!carrier) refuse('请选择快递公司');
  for (const [field, refusal] of NEEDED) if (!asked[field]) refuse(refusal);
  const weight = weightOf(asked);
  // A weight of 0 is refused, and exactly 1000 is still taken.
  if (weight <= 0 || weight > MOST_KG) refuse('请输入正确的数字');
  const { senderProvince, senderCity, senderArea, senderAddress } = asked;
  const isComplete = senderProvince && senderCity && senderArea && senderAddress;
  if (!isComplete) refuse('寄方地址不详细', SENDER_IS_UNCLEAR);
  // Comes after the other checks of the form, so their refusals show with this carrier too.
  if (carrier.id === REFUSING) refuse(`${carrier.name}暂停揽收，请更换快递公司`);
  const receiver = hiddenNumber(asked, sale.compId, session);
  // The order of the spreads counts: the whole number replaces the masked one, and the computed
  // weight replaces the one from the form.
  const fields = { ...asked, ...receiver, weight, providerName: carrier.name };
  const sales = [sale, ...goingAlong(billIds, sale, session)];
  return answerFor(orderParcel(sales, fields, session), session);
});

/**
 * ownSale is called for its refusals alone; its result isn't needed.
 */
function parcelOf(billId: unknown, session: Session) {
  ownSale(billId, session);
  return openParcel(billId, session) ?? refuse('单据没有快递订单');
}

/**
 * With a third trace the parcel counts as gone. The details show the same result as canCancel, so
 * it agrees with the refusal in takeBack.
 */
const canTakeBack = (parcel: Rec<'parcel'>, session: Session) =>
  tracesOf(parcel, session).length <= 2;

const takeBack: HandlerOf<'vx-amkt-logis-cancelOrder'> = ({ billId }, session) => {
  const parcel = parcelOf(billId, session);
  if (!canTakeBack(parcel, session)) refuse('快件已发出，不能取消');
  // Every sale in the parcel is freed, not only the one asked about. Clearing logisFlag brings
  // them back into the list of sales to send.
  for (const { id, relBillId } of sharesOf(parcel, session)) {
    update('parcel', id, { flag: -1 }, session);
    annotate('sale', relBillId, { logisFlag: 0, logisNo: '', inParcel: {} }, session);
  }
  return { val: parcel.id };
};

/**
 * The masked numbers have to follow the spread, or the stored ones would reach a person who may
 * not see them.
 */
const details: HandlerOf<'vx-logis-details'> = ({ billId }, session) => {
  const parcel = parcelOf(billId, session);
  return {
    ...parcel,
    receiverMobile: seenNumber(parcel.receiverMobile, session),
    receiverPhone: seenNumber(parcel.receiverPhone, session),
    state: parcelState(parcel, session),
    canCancel: canTakeBack(parcel, session),
  };
};

/** Characters in a line. */
const WAYBILL_WIDTH = 32;

const waybill: HandlerOf<'vx-logis-printLogisOrder'> = ({ billId, hideSendInfoFlag }, session) => {
  needService('express', session);
  const parcel = parcelOf(billId, session);
  const place = (side: 'receiver' | 'sender') =>
    (['Province', 'City', 'Area', 'Address'] as const)
      .map((part) => parcel[`${side}${part}`] ?? '')
      .join('');
  const row = (text: string) => line({ text, width: WAYBILL_WIDTH });
  // Hiding the sender also drops the rule below him, so no two rules follow each other.
  const isHidden = Number(hideSendInfoFlag) === 1;
  const content = [
    centered(parcel.providerName, '^^'),
    centered(parcel.waybillNo),
    rule(WAYBILL_WIDTH),
    row(`收：${parcel.receiverName} ${parcel.receiverMobile}`),
    row(place('receiver')),
    rule(WAYBILL_WIDTH),
    ...(isHidden
      ? []
      : [
          row(`寄：${parcel.senderName} ${parcel.senderMobile}`),
          row(place('sender')),
          rule(WAYBILL_WIDTH),
        ]),
    line(
      { text: `${parcel.productName ?? '商品'} × ${parcel.quantity ?? 1}` },
      { text: `${parcel.weight}kg` },
    ),
    row(parcel.billNo),
  ].join('\n');
  return {
    content: markupOf({ language: LanguageType.ZH, width: WAYBILL_WIDTH, pause: 0 }, [content]),
  };
};

/**
 * takeBack needs once, because a repetition would find no open parcel and be refused. Ordering
 * does without it, as the open parcel itself gives the first answer again.
 */
export default {
  'ql-142217': shippable,
  'vx-amkt-logis-getMyListForHost': () => ({ rows: EXPRESS.map(inWords), total: EXPRESS.length }),
  'vx-amkt-logis-parseAddress': ({ address }) => addressParts(String(address ?? '')),
  'vx-amkt-logis-createOrder': allow(everybody, order),
  'vx-amkt-logis-cancelOrder': allow(everybody, once(takeBack)),
  'vx-logis-details': details,
  'vx-logis-findTrackList': ({ billId }, session) => ({
    rows: tracesOf(parcelOf(billId, session), session),
  }),
  'vx-logis-printLogisOrder': waybill,
} satisfies Handlers;
