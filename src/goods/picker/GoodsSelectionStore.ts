import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';

/** The styles on this device, found without the server. */
export class GoodsSelectionStore extends ListBaseStore<GoodsItem> {
  /** Of several styles with one code the last is shown. */
  override cellKey = 'code';
  searchText = '';

  /** Codes that are whole numbers stand first, in their order. */
  override get dataSource(): GoodsItem[] {
    return Object.values(Object.fromEntries(this.datas));
  }

  override async executeRequest({ pageNo, pageSize }: ListParams) {
    const rows = await GoodsSvc.fetchSPUGoodsItemsWithParams({
      ...{ filterStr: this.searchText.trim(), limit: pageSize, offset: (pageNo - 1) * pageSize },
    });
    return { data: { rows } };
  }
}
