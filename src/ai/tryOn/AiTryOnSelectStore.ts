import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { goodsFilterParams } from '../../goods/filter/goodsFilterParams';
import { goodsFilters } from '../../goods/filter/goodsFilters';
import type { GoodsRow } from '../../goods/GoodsRow';
import { CommonGoodsSelectionStore } from '../../goods/picker/CommonGoodsSelectionStore';
import { AiTryOnApi } from './AiTryOnApi';
import { MAX_SELECTION, PAGE_SIZE } from './AiTryOnConstants';

const FILTERS = [
  'brandId',
  'date',
  'provider',
  'season',
  'colorIds',
  'sizeIds',
  'salePrice',
  'special',
  'hiddenZeroStockNum',
];

/** The goods that customers may try on, and which of them the next share has. */
export class AiTryOnSelectStore extends CommonGoodsSelectionStore {
  override pageSize = PAGE_SIZE;

  constructor() {
    super({});
  }

  /** Whether one more would be too many. */
  isFullFor(goods: GoodsRow) {
    return !this.ticked.has(goods) && this.ticked.size >= MAX_SELECTION;
  }

  override toggle(goods: GoodsRow) {
    if (!this.isFullFor(goods)) super.toggle(goods);
  }

  override get slideFilterDataSource(): SlideFilterItem[] {
    const known = goodsFilters();
    return FILTERS.flatMap((key) => known.find((item) => item.key === key) ?? []);
  }

  override slideFilterChanged(values: Record<string, unknown>) {
    this.slideFilterParams = goodsFilterParams(values);
  }

  /** Services and special kinds aren't worn. */
  override formData() {
    const { servFlag, osmFlag, ...params } = super.formData();
    return params;
  }

  override executeRequest(params: ListParams) {
    return AiTryOnApi.fetchGoodsList({ ...params, searchSum: 0 });
  }
}
