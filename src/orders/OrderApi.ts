import type { PaymentReply } from '../customer/CustomerApiSvc';
import { operation } from '../net/operation';
import type { OrderRecord } from './delivery/OrderDetailsStore';
import { roundedSale } from './roundedSale';
import { asOrder, type UndeliveredOrder } from './undeliveredOrder';
import { withRest } from './withRest';

const loadUndelivered = operation<UndeliveredOrder>('vx-rofa-loadUnDeliveryData');
const loadUndeliveredPurchase = operation<OrderRecord>('vx-rofa-loadPurchaseUnDeliveryData');

const wholeOrder = (id: number) => ({ id, isPend: 0, wrapper: true });

/** The server's operations on saved orders: those of customers, and those that the shop places. */
export const OrderApi = {
  loadOrderDetails: operation<OrderRecord>('vx-rofa-loadOrderDetails'),
  pay: operation<PaymentReply>('vx-rofa-sales-order-pay'),
  orderDone: operation('vx-rofa-orderDone'),
  orderCancellation: operation('vx-rofa-orderCancellation'),
  /** A customer's order with what of it is still to go out. */
  async loadUnDeliveryData(orderId: number): Promise<OrderRecord> {
    const order = await asOrder((await loadUndelivered({ orderId, wrapper: true })).data);
    return withRest(order, {
      readWhole: () => OrderApi.loadOrderDetails(wholeOrder(orderId)),
      rounded: roundedSale,
    });
  },

  loadPurchaseOrderDetails: operation<OrderRecord>('vx-rofa-loadPurchaseOrderDetails'),
  purchaseOrderDone: operation('vx-rofa-purchaseOrderDone'),
  purchaseOrderCancellation: operation('vx-rofa-purchaseOrderCancellation'),
  /** An order that the shop has placed, with what of it is still to come in. */
  async loadPurchaseUnDeliveryData(orderId: number): Promise<OrderRecord> {
    const form = wholeOrder(orderId);
    const { data } = await loadUndeliveredPurchase(form);
    return withRest(data, { readWhole: () => OrderApi.loadPurchaseOrderDetails(form) });
  },
};
