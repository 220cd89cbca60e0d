import { action, computed, makeObservable, observableRef } from 'mobx';
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import type { Sort } from '../../components/ranking/SortItem';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { shopFilters } from '../../statistics/goods/goodsReportFilters';
import { shopFilter, shopIdsField } from '../../statistics/shopFilter';
import { type GivenBack, RebateApi } from './RebateApi';
import { OrderByField } from './rebateRule';

interface Filters {
  grantDateGte: string;
  grantDateLte: string;
  shopIds: string;
}

/** What rebates gave back, customer by customer. */
export class RebateStatisticsStore extends SearchedListStore<GivenBack> {
  override cellKey = 'compId';

  initFilters: Filters = {
    grantDateGte: DateUtl.currentDate(),
    grantDateLte: DateUtl.currentDate(),
    shopIds: String(stores.commonStore.shopId),
  };
  filters = this.initFilters;
  order: Sort = { sortField: OrderByField.GiftsMoney, sortOrder: 'desc' };

  constructor() {
    super();
    makeObservable(this, {
      initFilters: observableRef,
      filters: observableRef,
      order: observableRef,
      beginDay: action,
      slideFilterChanged: action,
      setOrder: action,
      slideFilterDataSource: computed,
    });
  }

  /** Other days that somebody chose stay. */
  beginDay(today: string) {
    const days = { grantDateGte: today, grantDateLte: today };
    const { grantDateGte, grantDateLte } = this.slideFilterParams;
    this.initFilters = { ...this.initFilters, ...days };
    if (!grantDateGte && !grantDateLte) this.filters = { ...this.filters, ...days };
  }

  setOrder(order: Sort) {
    this.order = order;
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    const { grantDateGte: start, grantDateLte: end } = this.initFilters;
    const { shops } = stores.commonStore;
    const seesOthers =
      shops.length > 1 && PermissionSvc.hasPermission(Features.customer.multiShopCheck);
    const items = shops.map(({ id, name }) => ({ key: String(id), name: name ?? '' }));
    return [
      {
        key: 'proDate',
        title: t('date'),
        filterType: FilterType.DateType,
        showExt: true,
        result: { start, end },
      },
      ...shopFilters(seesOthers ? items : [], this.initFilters.shopIds),
    ];
  }

  /** Coloured while it isn't today in this shop. */
  get slideFilterParams(): Partial<Filters> {
    const names = Object.keys(this.filters) as (keyof Filters)[];
    const changed = names.filter((name) => this.filters[name] !== this.initFilters[name]);
    return Object.fromEntries(changed.map((name) => [name, this.filters[name]]));
  }

  slideFilterChanged({ proDate, shopId }: { proDate?: DateBounds; shopId?: string | string[] }) {
    const { grantDateGte, grantDateLte } = this.filters;
    this.filters = {
      grantDateGte: proDate?.start ?? grantDateGte,
      grantDateLte: proDate?.end ?? grantDateLte,
      shopIds: shopId ? shopFilter(shopId) : this.initFilters.shopIds,
    };
  }

  override formData(): ListParams {
    const { filters, order } = this;
    const { shopIds, ...days } = filters;
    const searchToken = this.searchToken.trim();
    return {
      jsonParam: {
        ...days,
        ...(searchToken && { searchToken }),
        ...shopIdsField(shopIds),
      },
      orderBy: order.sortField,
      orderByDesc: order.sortOrder === 'desc',
    };
  }

  executeRequest(params: ListParams) {
    return RebateApi.listGiven(params);
  }
}
