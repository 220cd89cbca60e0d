import { runInAction } from 'mobx';
import type { ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsApi } from '../../goods/GoodsApi';
import {
  ALL_SHOPS,
  type BuyRecord,
  captioned,
  GoodBuyRecordsBaseStore,
} from './GoodBuyRecordsBaseStore';

/** What a customer bought of a style before. */
export class SaleGoodBuyRecordsStore extends GoodBuyRecordsBaseStore {
  override async loadShopList() {
    const { shopManageStore } = stores;
    await shopManageStore.getShopListByDevice();
    runInAction(() => {
      // The owner's other business has customers of its own.
      this.shopList = [{ id: ALL_SHOPS, name: t('allShops') }, ...shopManageStore.shopsInCurrUnit];
    });
  }

  override formData(): ListParams {
    const form = super.formData();
    const { shopId } = this;
    const ownShopId = stores.userStore.user?.shopId ?? '';
    return {
      ...form,
      jsonParam: {
        ...form.jsonParam,
        ...(stores.commonStore.clientSearchDiffbyShop && { shopId: ownShopId }),
        ...(shopId > 0 && { shopId }),
      },
    };
  }

  protected requestBills(params: ListParams) {
    return GoodsApi.fetchGoodBuyRecords(params);
  }

  protected requestLines({ billNo, shopId }: BuyRecord) {
    const tenantSpuId = this.goodItem?.tenantSpuId;
    return GoodsApi.fetchSalesGoodBuyDetails({
      wrapper: true,
      jsonParam: { billNo, shopId, tenantSpuId, groupBy: 'id' },
    });
  }

  protected placeOf({ vxCaption }: BuyRecord) {
    return captioned('shop', vxCaption?.shopId);
  }

  /** There the discount belongs to the goods, not to the bill. */
  protected override get showsDiscount() {
    return !stores.commonStore.discountsByGoods;
  }
}
