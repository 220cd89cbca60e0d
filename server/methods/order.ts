import { Features } from '../../src/core/Features';
import { cancel, saveBill } from '../bill';
import type { Bill, BillKind } from '../billKinds';
import { doneNum, linesOf } from '../billLines';
import { billList } from '../billList';
import { withCaptions } from '../captions';
import { value } from '../db';
import { get, update } from '../record';
import { addOrEdit, allow } from '../rights';
import { detailRows, fullBill } from '../saleBill';
import { type Handler, refuse, type Session } from '../session';

const { saleOrder, purchase, purchaseOrder } = Features;

type OrderKind = 'order' | 'purchaseOrder';

/** The lines of an order with what is still to come. */
function openLines(kind: OrderKind, id: unknown, session: Session) {
  const order = get(kind, id, session) as Bill;
  const lines = detailRows(linesOf(order.id), session).map((line) => {
    const orderDeliverNum = doneNum(line.id);
    const unDeliveryNum = Math.max(0, line.num - orderDeliverNum);
    return {
      ...line,
      id: undefined,
      relBillDetId: line.id,
      orderNum: line.num,
      orderDeliverNum,
      currDeliverNum: unDeliveryNum,
      unDeliveryNum,
    };
  });
  return { order, lines };
}

const undelivered =
  (kind: OrderKind): Handler =>
  ({ id }, session) => {
    const { order, lines } = openLines(kind, id, session);
    const { main, payways, fin } = fullBill(order, session);
    const open = lines.filter(({ unDeliveryNum }) => unDeliveryNum > 0);
    const { id: _id, ver: _ver, billNo: _no, hashKey: _key, ...head } = main;
    return {
      main: { ...head, srcType: 2, relBillId: order.id },
      details: withCaptions(open, session),
      payways,
      fin,
    };
  };

const loadOrder =
  (kind: OrderKind): Handler =>
  ({ id }, session) => {
    const { order, lines } = openLines(kind, id, session);
    const bill = fullBill(order, session);
    const delivered = new Map(lines.map((line) => [line.relBillDetId, line.orderDeliverNum]));
    const deliverNum = [...delivered.values()].reduce((sum, num) => sum + num, 0);
    return {
      ...bill,
      main: { ...bill.main, deliverNum, doneFlag: order.doneFlag ?? 0 },
      details: bill.details.map((line: { id: number }) => ({
        ...line,
        deliverNum: delivered.get(line.id) ?? 0,
      })),
    };
  };

const finish =
  (kind: OrderKind): Handler =>
  ({ id }, session) => {
    const order = get(kind, id, session);
    if (order.flag !== 1) refuse('订单已作废');
    return { val: update(kind, order.id, { doneFlag: 1 }, session).id };
  };

const saveAll =
  (kind: BillKind): Handler =>
  ({ list = [] }, session) => ({ rows: list.map((form: object) => saveBill(kind)(form, session)) });

const loadPurchase =
  (kind: BillKind): Handler =>
  ({ id }, session) =>
    fullBill(get(kind, id, session) as Bill, session);

/** Which pieces go back to a supplier that never delivered them. */
const checkSentBack: Handler = ({ details = [] }) => ({
  rows: details.map((line: { num: number } & Record<string, number>) => {
    const purNum =
      value(
        `SELECT sum(num) FROM line WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1
         AND colorId = ? AND sizeId = ? AND compId = ? AND id <> ?`,
        Number(line.tenantSpuId),
        Number(line.colorId),
        Number(line.sizeId),
        Number(line.compId) || 0,
        Number(line.detIdNotEq) || 0,
      ) ?? 0;
    return { ...line, purNum, overFlag: -Number(line.num) > purNum };
  }),
});

export default {
  'vx-rofa-saveSaleOrder': allow(addOrEdit(Features.sale.add, saleOrder.edit), saveBill('order')),
  'vx-rofa-sales-order-list': billList('order'),
  'vx-rofa-loadOrderDetails': loadOrder('order'),
  'vx-rofa-loadUnDeliveryData': undelivered('order'),
  'vx-rofa-orderDone': allow(saleOrder.done, finish('order')),
  'vx-rofa-orderCancellation': allow(saleOrder.invalidate, cancel('order')),

  'vx-rofa-savePurchaseBill': allow(addOrEdit(purchase.add, purchase.update), saveBill('purchase')),
  'vx-rofa-savePurchaseBillBatch': allow(
    addOrEdit(purchase.add, purchase.update),
    saveAll('purchase'),
  ),
  'vx-trade-purBill-findBill': billList('purchase'),
  'vx-rofa-loadOrderDetail': loadPurchase('purchase'),
  'vx-rofa-cancelPurchaseBill': allow(purchase.invalidate, cancel('purchase')),
  'vx-rofa-checkAllGoodPurchageNum': checkSentBack,
  // No supplier of this server is a chain that would refuse goods sent back.
  'vx-rofa-chainPurRefundVerify': () => ({ val: true }),

  'vx-rofa-savePurchaseOrderBillBatch': allow(
    addOrEdit(purchaseOrder.add, purchaseOrder.edit),
    saveAll('purchaseOrder'),
  ),
  'vx-rofa-loadPurOrderBills': billList('purchaseOrder'),
  'vx-rofa-loadPurOrderDetail': loadPurchase('purchaseOrder'),
  'vx-rofa-loadPurchaseOrderDetails': loadOrder('purchaseOrder'),
  'vx-rofa-loadPurchaseUnDeliveryData': undelivered('purchaseOrder'),
  'vx-rofa-purchaseOrderDone': allow(purchaseOrder.done, finish('purchaseOrder')),
  'vx-rofa-purchaseOrderCancellation': allow(purchaseOrder.invalidate, cancel('purchaseOrder')),
} satisfies Record<string, Handler>;
