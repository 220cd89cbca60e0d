import type { ListParams } from '../../components/list/ListBaseStore';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { GoodsApi } from '../../goods/GoodsApi';
import { type BuyRecord, captioned, GoodBuyRecordsBaseStore } from './GoodBuyRecordsBaseStore';

/** What the shop bought of a style from a supplier before. */
export class PurchaseGoodBuyRecordsStore extends GoodBuyRecordsBaseStore {
  override getShopHidden() {
    return true;
  }

  protected requestBills(params: ListParams) {
    return GoodsApi.fetchGoodPurchaseRecords(params);
  }

  protected requestLines({ id, billNo, shopId }: BuyRecord) {
    const tenantSpuId = this.goodItem?.tenantSpuId;
    return GoodsApi.fetchPurchaseGoodBuyDetails({
      wrapper: true,
      jsonParam: { billId: id, wrapper: true, billNo, shopId, tenantSpuId },
    });
  }

  protected placeOf({ vxCaption }: BuyRecord) {
    return captioned('manufacturer', vxCaption?.compId);
  }

  protected override get showsPrices() {
    return PermissionSvc.hasGeneralPermission(Generals.purprice);
  }
}
