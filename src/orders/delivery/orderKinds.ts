import { BillSubType } from '../../bill/BillSubType';
import { BillType } from '../../bill/BillType';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import type { TextKey } from '../../core/texts/i18n';
import type { MoneyKind } from '../../customer/pay/tellMoneyChanged';
import type { ServerResponse } from '../../net/NetClient';
import { OrderApi } from '../OrderApi';
import type { OrderRecord } from './OrderDetailsStore';

type Send<Reply = unknown> = (form: object) => Promise<ServerResponse<Reply>>;

/** How orders that the shop places differ from those that it gets. */
export interface OrderKind {
  title: TextKey;
  /** What the order itself is called. */
  name: TextKey;
  /** What is done when its goods move, and what of it is still to do. */
  deliverTitle: TextKey;
  openTitle: TextKey;
  /** Said to whoever ends the order though he means that. */
  deliverInstead: TextKey;
  recordTitle: TextKey;
  /** The page folds colours and sizes below their style. */
  isByStyle: boolean;
  rights: { delivery: string; edit: string; invalidate: string; done: string };
  load: Send<OrderRecord>;
  finish: Send;
  cancel: Send;
  /** Lists load anew, and so does an open order. */
  listEvent: keyof typeof EventTypes;
  detailsEvent: keyof typeof EventTypes;
  /** A bill that delivered it may have been cancelled. */
  deliveryEvent: keyof typeof EventTypes;
  /** As what its deposit counts. */
  deposit: MoneyKind;
  /** The bills that delivered it. */
  recordRoute: string;
  editor: [route: string, params: object];
  print: { billType: BillType; billSubType?: BillSubType };
}

export const SALE_ORDER: OrderKind = {
  title: 'saleOrderDetails',
  name: 'saleOrderTitle',
  deliverTitle: 'delivery',
  openTitle: 'notDeliveryNumber',
  deliverInstead: 'deliverInstead',
  recordTitle: 'deliveryRecord',
  isByStyle: true,
  rights: Features.saleOrder,
  load: OrderApi.loadOrderDetails,
  finish: OrderApi.orderDone,
  cancel: OrderApi.orderCancellation,
  listEvent: EventTypes.SYNC_SALE_ORDER,
  detailsEvent: EventTypes.SYNC_SALE_ORDER_DETAILS,
  deliveryEvent: EventTypes.SYNC_RCBILL,
  deposit: 'receipt',
  recordRoute: 'MallBillRelecanceSaleRecordScreen',
  editor: ['SaleBillEditor', { isOrder: true }],
  print: { billType: BillType.ORDER },
};

export const PURCHASE_ORDER: OrderKind = {
  title: 'purchaseBillDetail',
  name: 'purchaseOrderTitle',
  deliverTitle: 'receiveGoods',
  openTitle: 'notInStockNum',
  deliverInstead: 'receiveInstead',
  recordTitle: 'billRecord',
  isByStyle: false,
  rights: Features.purchaseOrder,
  load: OrderApi.loadPurchaseOrderDetails,
  finish: OrderApi.purchaseOrderDone,
  cancel: OrderApi.purchaseOrderCancellation,
  listEvent: EventTypes.SYNC_PURCHASE_ORDER,
  detailsEvent: EventTypes.SYNC_PURCHASE_ORDER_DETAILS,
  deliveryEvent: EventTypes.SYNC_PURCHASE,
  deposit: 'pay',
  recordRoute: 'PurchaseOrderHistoryRecordScreen',
  editor: ['PurchaseBillEditor', { billSubType: BillSubType.PURCHASE_ORDER }],
  print: { billType: BillType.PURCHASE, billSubType: BillSubType.PURCHASE_ORDER },
};
