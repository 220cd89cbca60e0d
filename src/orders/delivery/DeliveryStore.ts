import type { CoreBillEditorStore } from '../../bill/editor/CoreBillEditorStore';
import type { OrderDelivery } from './OrderDelivery';

/** A bill of what moves of an order. */
export interface DeliveryStore extends CoreBillEditorStore {
  readonly delivery: OrderDelivery;
  openOrder(): Promise<void>;
}
