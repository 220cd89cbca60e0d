import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { optionFilter } from '../../components/filter/optionFilter';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { ALL_SHOPS } from '../shopFilter';
import { ALL_TYPES, bizTypeItems } from './movements';
import { type MovedSum, type Movement, StockSvc } from './StockSvc';
import { seesOtherStock } from './stockFilters';

type FlowResponse = Awaited<ReturnType<typeof StockSvc.flow>>;

/** What came into the shop and left it, day by day. It begins with today and the own shop. */
export class StockFlowStore extends ListBaseStore<Movement> {
  searchToken = '';
  startDate: string;
  endDate: string;
  /** The sums of whole days, however many of their rows are there. */
  readonly sumByDay = observable.map<string, MovedSum>([], { deep: false });
  /** The sums of all that was asked for. */
  sum: Partial<MovedSum> = {};
  private readonly type = optionFilter('bizType', bizTypeItems());
  private shop?: FilterBarModel = undefined;

  constructor({ start, end }: { start?: string; end?: string } = {}) {
    super();
    this.startDate = start ?? DateUtl.currentDate();
    this.endDate = end ?? this.startDate;
    makeObservable<this, 'shop'>(this, {
      searchToken: observable,
      startDate: observable,
      endDate: observable,
      sum: observableRef,
      shop: observableRef,
      sections: computed,
      setSearchToken: action,
      setDays: action,
      handleFlowResponse: action,
      offerShops: action,
    });
  }

  get filterDataSource(): FilterBarModel[] {
    return this.shop ? [this.type, this.shop] : [this.type];
  }

  // What there is to choose stands in the bar.
  readonly slideFilterDataSource = [];
  readonly slideFilterParams = {};
  slideFilterChanged() {}

  /** The bar has written the choice into its item. */
  filterChanged(_item: FilterBarModel) {}

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  setDays(start: string, end: string) {
    this.startDate = start;
    this.endDate = end;
  }

  /** Once the shops of the business are known. */
  offerShops(shops: readonly { id: number; name?: string }[]) {
    if (this.shop || !seesOtherStock() || shops.length < 2) return;
    const options = shops.map(({ id, name = '' }) => ({ key: String(id), title: name }));
    const own = options.find(({ key }) => key === String(stores.commonStore.shopId));
    this.shop = optionFilter('shopId', [{ key: ALL_SHOPS, title: t('allShops') }, ...options], own);
  }

  override formData(): ListParams {
    const bizType = this.type.currentSelectedKey;
    const shopId = this.shop?.currentSelectedKey ?? stores.commonStore.shopId;
    return {
      jsonParam: {
        proDateGte: this.startDate,
        proDateLte: this.endDate,
        ...(this.searchToken && { searchToken: this.searchToken }),
        ...(bizType !== ALL_TYPES && { bizType }),
        ...(shopId !== ALL_SHOPS && { shopId }),
      },
    };
  }

  executeRequest(params: ListParams) {
    return StockSvc.flow(params);
  }

  override dealResponse(response: FlowResponse, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    this.handleFlowResponse(response, isRefresh);
  }

  /** Later pages keep the sums of the first one: more of the same was asked for. */
  handleFlowResponse({ data }: Partial<FlowResponse>, isRefresh: boolean) {
    if (isRefresh) {
      this.sum = data?.sum ?? {};
      this.sumByDay.clear();
    }
    for (const day of data?.sumByDay ?? []) {
      this.sumByDay.set(DateUtl.dateStr(day.bizDate), day);
    }
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ bizDate }) => bizDate);
  }
}
