import { goodsKeyOf } from '../../src/bill/editor/styleMap';
import type { Bill } from '../core/billKinds';
import { reaches } from '../core/outside';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { row } from '../core/records/db';
import { annotate, insert, type Rec, records, roundMoney, timeText } from '../core/records/record';
import { listed, say } from '../core/texts/say';
import { piecesHere } from '../sale/handOut';
import { EXPRESS } from './carriers';

const MINUTE_MS = 60_000;

/** The parcel of a sale that nobody has taken back. */
export const openParcel = (billId: unknown, session: Session): Rec<'parcel'> | undefined => {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = 'parcel' AND unitId = ? AND flag = 1
     AND json_extract(data, '$.relBillId') = ?`,
    session.unitId,
    Number(billId) || 0,
  );
  return found && JSON.parse(found.data);
};

/** What each sale of a parcel has of it, under one waybill. */
export const sharesOf = ({ waybillNo }: Rec<'parcel'>, session: Session) =>
  records('parcel', { waybillNo, flag: 1 }, session);

/** Orders one parcel for what of these sales is still here. They know of it from then on. */
export function orderParcel(
  sales: Bill[],
  order: Partial<Rec<'parcel'>>,
  session: Session,
): Rec<'parcel'> {
  const { code = '' } = EXPRESS.find(({ id }) => id === Number(order.providerId)) ?? {};
  const contents = sales.map((sale) => ({ sale, goods: piecesHere(sale, session) }));
  const quantity = sum(contents.flatMap(({ goods }) => goods.map(({ num }) => num)));
  const of = { ...order, billNo: listed(sales.map(({ billNo }) => billNo)), quantity };
  let waybillNo = '';
  const shares = contents.map(({ sale, goods }) => {
    const { id } = insert('parcel', { ...of, relBillId: sale.id }, session);
    waybillNo ||= `${code}${String(id).padStart(10, '7')}`;
    const inParcel = Object.fromEntries(goods.map((sku) => [goodsKeyOf(sku), sku.num]));
    annotate('sale', sale.id, { logisFlag: 1, logisNo: waybillNo, inParcel }, session);
    return annotate('parcel', id, { waybillNo }, session);
  });
  return shares[0];
}

/** Where a parcel has been, the latest first: it gets on by one place each minute. Without a carrier it stays here. */
export function tracesOf(parcel: Rec<'parcel'>, session: Session) {
  if (!reaches('express', session)) return [];
  const begun = new Date(parcel.createdDate.replace(' ', 'T')).getTime();
  const places = [
    `${parcel.providerName}已接单，等待揽收`,
    '快递员已揽收',
    `快件离开${parcel.senderCity ?? '寄件'}转运中心`,
    `快件到达${parcel.receiverCity ?? '收件'}转运中心`,
    `快件已到达${parcel.receiverArea ?? ''}营业点，正在派送`,
    `已签收，签收人：${parcel.receiverName ?? '本人'}`,
  ];
  const minutes = Math.max(0, Math.floor((Date.now() - begun) / MINUTE_MS));
  return places
    .slice(0, minutes + 1)
    .map((desc, index) => ({
      desc: say(desc),
      time: timeText(new Date(begun + index * MINUTE_MS)),
    }))
    .reverse();
}

const STATES = ['快递公司没有收到此单', '已下单', '已揽收', '运输中', '运输中', '派送中', '已签收'];

export const parcelState = (parcel: Rec<'parcel'>, session: Session) =>
  say(STATES[tracesOf(parcel, session).length]);

export const weightOf = ({ weight }: Partial<Rec<'parcel'>>) => roundMoney(Number(weight) || 0);
