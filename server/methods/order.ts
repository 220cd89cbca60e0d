import { Features } from '../../src/core/Features';
import { cancel, saveBill } from '../bill';
import { billList } from '../billList';
import { withCaptions } from '../captions';
import { closeOrder, fullOrder } from '../orders';
import { addOrEdit, allow } from '../rights';
import type { Form, Handler } from '../session';

const { saleOrder } = Features;

/** What of an order is still to come, as the form of its delivery. */
const undelivered: Handler = ({ id }, session) => {
  const { main, details, payways, fin } = fullOrder('order', id, session);
  const { id: relBillId, ver: _ver, billNo: _no, hashKey: _key, ...head } = main;
  const lines = details.map((line: Form) => {
    const unDeliveryNum = Math.max(0, line.num - line.deliverNum);
    return {
      ...line,
      id: undefined,
      relBillDetId: line.id,
      orderNum: line.num,
      orderDeliverNum: line.deliverNum,
      currDeliverNum: unDeliveryNum,
      unDeliveryNum,
    };
  });
  const open = lines.filter(({ unDeliveryNum }: Form) => unDeliveryNum > 0);
  return {
    main: { ...head, srcType: 2, relBillId },
    details: withCaptions(open, session),
    payways,
    fin,
  };
};

export default {
  'vx-rofa-saveSaleOrder': allow(addOrEdit(Features.sale.add, saleOrder.edit), saveBill('order')),
  'vx-rofa-sales-order-list': billList('order'),
  'vx-rofa-loadOrderDetails': (form, session) => fullOrder('order', form.id, session),
  'vx-rofa-loadUnDeliveryData': undelivered,
  'vx-rofa-orderDone': allow(saleOrder.done, closeOrder('order')),
  'vx-rofa-orderCancellation': allow(saleOrder.invalidate, cancel('order')),
} satisfies Record<string, Handler>;
