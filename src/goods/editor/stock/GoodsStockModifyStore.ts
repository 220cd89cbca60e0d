import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../../components/list/ListBaseStore';
import { LIST_READ_SKIPPED } from '../../../components/list/listRead';
import { GoodsApi, type StockAdjustment } from '../../GoodsApi';

/** One correction of stock: who made what of which colours and sizes. */
export interface StockAdjustmentRow {
  key: string;
  createdBy: string;
  bizDate: string;
  colorSizeItems: { title: string; value: string }[];
}

/** The corrections of all goods, or those of one style. */
export class GoodsStockModifyStore extends ListBaseStore<StockAdjustment, StockAdjustmentRow> {
  constructor(readonly existTenantSpuId?: number | string) {
    super();
  }

  override formData(): ListParams {
    const { existTenantSpuId } = this;
    return {
      ...super.formData(),
      orderBy: 'createdDate desc',
      ...(existTenantSpuId && { jsonParam: { existTenantSpuId: String(existTenantSpuId) } }),
    };
  }

  executeRequest(params: ListParams): Promise<ListResponse<StockAdjustment>> {
    return GoodsApi.goodsStockModifyRecord(params);
  }

  /** Whoever left a number as it was corrected nothing. */
  override get dataSource(): StockAdjustmentRow[] {
    return [...this.rowsByKey.values()]
      .map(({ id, updatedDate = '', vxCaption, details = [] }) => ({
        key: String(id),
        createdBy: vxCaption?.createdBy ?? '',
        bizDate: updatedDate,
        colorSizeItems: details
          .filter(({ beforeAdjustNum, commitNum }) => beforeAdjustNum !== commitNum)
          .map(({ dresCode, vxCaption: names, beforeAdjustNum, commitNum }) => ({
            title: [
              ...(this.existTenantSpuId ? [] : [dresCode]),
              `${names?.colorId ?? ''}/${names?.sizeId ?? ''}`,
            ].join('\n'),
            value: `${beforeAdjustNum} -> ${commitNum}`,
          })),
      }))
      .filter(({ colorSizeItems }) => colorSizeItems.length);
  }

  /** A page of which nothing is shown would look like the end: the next one follows at once. */
  override async load(isRefresh: boolean, shownPages?: number): Promise<unknown> {
    const shown = isRefresh ? 0 : this.dataSource.length;
    const answer = await super.load(isRefresh, shownPages);
    const isSeen = answer === LIST_READ_SKIPPED || this.dataSource.length > shown;
    return isSeen || this.isNoMoreData ? answer : this.load(false);
  }
}
