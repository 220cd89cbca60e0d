import { computed, makeObservable } from 'mobx';
import { ListBaseStore, type ListResponse } from '../../../components/list/ListBaseStore';
import { plus } from '../../../core/numbers/DecimalMath';
import { GoodsApi, type StockSheetRow } from '../../GoodsApi';

interface ShopSection {
  shop: string;
  stockNum: number;
  data: StockSheetRow[];
}

/** What each shop has of a style. */
export class GoodsInventoryStockStore extends ListBaseStore<StockSheetRow> {
  constructor(private readonly tenantSpuId: number | string) {
    super();
    this.pageSize = 0;
    makeObservable(this, { sections: computed });
  }

  executeRequest(): Promise<ListResponse<StockSheetRow>> {
    return GoodsApi.fetchStockSheet({ jsonParam: { tenantSpuId: this.tenantSpuId, shopId: 0 } });
  }

  protected override rowKey({ invId, colorId, sizeId }: StockSheetRow) {
    return [invId, colorId, sizeId].join('_');
  }

  get sections(): ShopSection[] {
    const shops = new Map<number, ShopSection>();
    for (const row of this.rowsByKey.values()) {
      const known = shops.get(row.invId);
      const section = known ?? { shop: row.vxCaption?.invId ?? '', stockNum: 0, data: [] };
      section.stockNum = plus(section.stockNum, row.stockNum ?? 0);
      section.data.push(row);
      shops.set(row.invId, section);
    }
    return [...shops.values()];
  }
}
