import { operation } from '../net/operation';
import type { OrderRecord } from './delivery/OrderDetailsStore';
import { asOrder, type UndeliveredOrder } from './undeliveredOrder';

const loadUndelivered = operation<UndeliveredOrder>('vx-rofa-loadUnDeliveryData');

/** The server's operations on saved orders: those of customers, and those that the shop places. */
export const OrderApi = {
  loadOrderDetails: operation<OrderRecord>('vx-rofa-loadOrderDetails'),
  orderDone: operation('vx-rofa-orderDone'),
  orderCancellation: operation('vx-rofa-orderCancellation'),
  /** A customer's order with what of it is still to go out. */
  async loadUnDeliveryData(orderId: number): Promise<OrderRecord> {
    return asOrder((await loadUndelivered({ orderId, wrapper: true })).data);
  },

  loadPurchaseOrderDetails: operation<OrderRecord>('vx-rofa-loadPurchaseOrderDetails'),
  purchaseOrderDone: operation('vx-rofa-purchaseOrderDone'),
  purchaseOrderCancellation: operation('vx-rofa-purchaseOrderCancellation'),
  loadPurchaseUnDeliveryData: operation<OrderRecord>('vx-rofa-loadPurchaseUnDeliveryData'),
};
