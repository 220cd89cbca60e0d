import { BillSubType } from '../../bill/BillSubType';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';

const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'dres_shop_sku', 'sc_dict', 'sc_org_supp'];

/** A supplier's goods are in stock or ordered. Nobody hears of them before this till can sell them. */
export async function tellStored(isOrder: boolean) {
  await DbSyncSvc.execTasks(GOODS_TABLES, true).catch(() => undefined);
  EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
  if (isOrder) {
    EventBus.emit(EventTypes.SYNC_PURCHASE_ORDER);
    EventBus.emit(EventTypes.SCAN_PURCHASE_ORDER_SUCCESS);
    return;
  }
  EventBus.emit(EventTypes.SYNC_IN_STORE);
  EventBus.emit(EventTypes.SYNC_PURCHASE);
  EventBus.emit(EventTypes.REFRESH_GOODS_INV);
  stores.purchaseHistoryStore?.showNewest(BillSubType.PURCHASE);
}
