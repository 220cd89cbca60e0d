import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { ALL_SHOPS } from '../../../components/filter/firstConditions';
import type { SlideFilterItem } from '../../../components/filter/SlideFilterItem';
import { shopOptions } from '../../../components/filter/shopOptions';
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { SearchedListStore } from '../../../components/list/SearchedListStore';
import { t } from '../../../core/texts/i18n';
import { type BatchedGoods, GoodsApi } from '../../GoodsApi';
import { outcomeFilter, outcomeParams } from './outcomeFilter';

export interface ChangedGoods extends BatchedGoods {
  key: string;
}

type Answer = ListResponse<ChangedGoods> & {
  vxCaption?: Record<string, string>;
  updatedDate?: string;
};

const PRICE = 'price';

/** The goods that one change was about, with what they had before. */
export class GoodBatchPriceAdjustDetailsStore extends SearchedListStore<ChangedGoods> {
  override cellKey = 'key';
  slideFilterParams: ListParams = {};
  adjustType = '';
  operator = '';
  adjustDate = '';

  constructor(
    readonly id: number,
    readonly propType = PRICE,
  ) {
    super();
    makeObservable(this, {
      slideFilterParams: observableRef,
      slideFilterDataSource: computed,
      adjustType: observable,
      operator: observable,
      adjustDate: observable,
      slideFilterChanged: action,
    });
  }

  get isPrice() {
    return this.propType === PRICE;
  }

  /** Properties are the same in all shops. */
  get slideFilterDataSource(): SlideFilterItem[] {
    const shop = { key: 'shopId', title: t('shop'), ...shopOptions(ALL_SHOPS) };
    return [...(this.isPrice ? [shop] : []), outcomeFilter()];
  }

  slideFilterChanged({ shopId, ...others }: ListParams) {
    const isOfShop = shopId && shopId !== ALL_SHOPS;
    this.slideFilterParams = { ...(isOfShop && { shopId }), ...outcomeParams(others) };
  }

  override formData(): ListParams {
    const { id, searchToken } = this;
    return { id, searchToken, ...this.slideFilterParams };
  }

  override async executeRequest(params: ListParams) {
    const { id, wrapper, pageNo, pageSize, ...jsonParam } = params;
    const form = { id, wrapper, pageNo, pageSize, jsonParam };
    const { goodsPriceBatchModifyDetails, goodsPropAdjustBatchModifyDetails } = GoodsApi;
    const { data } = await (this.isPrice
      ? goodsPriceBatchModifyDetails(form)
      : goodsPropAdjustBatchModifyDetails({ ...form, propName: this.propType }));
    const { rows: changed = [], details = changed, sum, vxCaption, updatedDate } = data;
    const rows = details.map(
      (row): ChangedGoods => ({
        ...row,
        key: String(row.id ?? row.key),
        code: row.code || t('dress_code'),
        // Of a changed property some servers tell the goods by their caption alone.
        name: row.name || row.vxCaption?.tenantSpuId || t('name'),
      }),
    );
    return { data: { rows, total: sum?.total }, vxCaption, updatedDate };
  }

  override dealResponse(response: Answer, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    const { vxCaption, updatedDate = '' } = response;
    this.adjustType = vxCaption?.typeid ?? '';
    this.operator = vxCaption?.updatedBy ?? '';
    this.adjustDate = updatedDate;
  }
}
