import { operation } from '../net/operation';
import type { OrderRecord } from './delivery/OrderDetailsStore';

/** The server's operations on saved orders: those of customers, and those that the shop places. */
export const OrderApi = {
  loadOrderDetails: operation<OrderRecord>('vx-rofa-loadOrderDetails'),
  orderDone: operation('vx-rofa-orderDone'),
  orderCancellation: operation('vx-rofa-orderCancellation'),
  loadUnDeliveryData: operation<OrderRecord>('vx-rofa-loadUnDeliveryData'),

  loadPurchaseOrderDetails: operation<OrderRecord>('vx-rofa-loadPurchaseOrderDetails'),
  purchaseOrderDone: operation('vx-rofa-purchaseOrderDone'),
  purchaseOrderCancellation: operation('vx-rofa-purchaseOrderCancellation'),
  loadPurchaseUnDeliveryData: operation<OrderRecord>('vx-rofa-loadPurchaseUnDeliveryData'),
};
