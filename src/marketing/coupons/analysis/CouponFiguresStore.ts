import { action, makeObservable, observableRef } from 'mobx';
import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { SearchedListStore } from '../../../components/list/SearchedListStore';
import type { Sort } from '../../../components/ranking/SortItem';

/** Coupons or their holders, ranked by one of their figures. */
export class CouponFiguresStore<Row> extends SearchedListStore<Row> {
  sort: Sort;

  constructor(
    private readonly read: (params: ListParams) => Promise<ListResponse<Row>>,
    sortField: string,
    private readonly couponId?: number,
  ) {
    super();
    this.sort = { sortField, sortOrder: 'desc' };
    makeObservable(this, {
      sort: observableRef,
      setSort: action,
    });
  }

  setSort(sort: Sort) {
    this.sort = sort;
  }

  override formData(): ListParams {
    const { pageNo, pageSize, couponId, sort } = this;
    const order = { orderBy: sort.sortField, orderByDesc: sort.sortOrder === 'desc' };
    const searchToken = this.searchToken.trim();
    return { jsonParam: { pageNo, pageSize, ...order, couponId, searchToken } };
  }

  executeRequest(params: ListParams) {
    return this.read(params);
  }
}
