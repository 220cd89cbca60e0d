/*
 * Places four sale orders, each with its own peculiarity, and then one ordinary paid sale whose
 * goods are sent by parcel. Orders and sale go through the till's send, as the shop would enter
 * them, while the style flags, the coupon and the parcel are handled directly with the owner's
 * session. Later steps use the ids that send returns, so each bill has to be saved before its
 * coupon or parcel.
 */
import type { SaleFormLine } from '../../src/bill/saleForm';
import { get, type Rec, records, update } from '../core/records/record';
import { grantCoupons, RECEIVE_CHANNEL } from '../marketing/grantCoupons';
import { EXPRESS } from '../orders/carriers';
import { orderParcel } from '../orders/parcels';
import type { Till } from './till';

/** Orders with something special about them, and a parcel on its way. */
export function seedOrders(shop: Rec<'shop'>, tools: Omit<Till, 'accounts'>) {
  const { owner, send, head, line, payway, customers, skus } = tools;
  // These are the 61st to 63rd skus, so the till must bring at least 63.
  const [first, second, third] = skus.slice(60);

  // The discount comes off the sum of the lines: goods of 250 with favorMoney 9 give a total of
  // 241. A paid order gets one cash payment of exactly that total, any other has no payments. The
  // bill's id is returned.
  function place(details: SaleFormLine[], compId: number, favorMoney = 0, isPaid = false): number {
    const goods = details.reduce((sum, { money }) => sum + money, 0);
    const totalMoney = goods - favorMoney;
    const payways = isPaid ? [payway(shop, totalMoney, '现金')] : [];
    const main = { ...head(shop, 2, 11), compId, favorMoney, totalMoney };
    return send(shop, 'vx-rofa-saveSaleOrder', { isPend: 0, main, details, payways, fin: {} }).val;
  }

  // Four of the last five customers are used, one for each order. The very last one is left alone.
  const [paid, given, awaited, promised] = customers.slice(-5).map(({ id }) => id);
  place([line(first, 2, first.price), line(second, 1, second.price)], paid, 9, true);
  place([line(first, 1, first.price), { ...line(third, 1, third.price, 0), typeId: 2 }], given);

  const [gone] = records('dres_style', { name: '往季样衣', flag: -1 }, owner);
  // The withdrawn style is put back in use just long enough to be ordered. It must get its flag -1
  // again after the order is placed, so that the order holds a line whose goods are gone.
  update('dres_style', gone.id, { flag: 1 }, owner);
  const lost = { ...skus[0], tenantSpuId: gone.id };
  place([line(second, 1, second.price), line(lost, 1, skus[0].price)], awaited);
  update('dres_style', gone.id, { flag: -1 }, owner);

  const givenBillId = place([line(third, 2, third.price)], promised);
  const [coupon] = records('coupon', { title: '满减券' }, owner);
  // The coupon names the order it was given with, which is why the order's id is kept above.
  grantCoupons({ coupon, custIds: [promised], channel: RECEIVE_CHANNEL.sale, givenBillId }, owner);

  const customer = customers[0];
  const sale = { ...head(shop, 1, 12), compId: customer.id, totalMoney: first.price };
  const form = { isPend: 0, details: [line(first, 1, first.price)], fin: {} };
  const payways = [payway(shop, first.price, '现金')];
  const { val } = send(shop, 'vx-rofa-saveBill', { ...form, payways, main: sale });
  const [{ id: providerId, name: providerName }] = EXPRESS;
  const receiver = { receiverName: customer.userName, receiverMobile: customer.mobile };
  const to = { receiverProvince: '浙江省', receiverCity: '杭州市', receiverArea: '西湖区' };
  const from = { senderName: shop.name, senderMobile: shop.telephone, senderCity: '杭州市' };
  const parcel = { productName: '商品', quantity: 1, weight: 1, providerId, providerName };
  const order = { ...parcel, ...receiver, ...to, ...from, receiverAddress: '文三路 90 号' };
  // The parcel takes the stored bill, read again by its id, and the owner's session is switched to
  // the shop that sends it.
  orderParcel([get('sale', val, owner) as never], order, { ...owner, shopId: shop.id });
}
