import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { loadInBackground } from '../core/loading/loadAgain';
import { DateUtl } from '../core/numbers/DateUtl';
import { firstShops, loadShopItems, type ShopItem, shopFilter, shopIdsField } from './shopFilter';
import { DateChooseMode } from './statisticsConstants';

/** The days and shops with which a report begins that another one leads to. */
export interface ReportOpener {
  shopId?: string;
  dateParam?: { startDate: string; endDate: string; dateMode: DateChooseMode };
}

/** The days and shops that a report is about. */
export class ReportScopeStore {
  startDate = DateUtl.currentDate();
  endDate = DateUtl.currentDate();
  dateMode = DateChooseMode.day;
  /** "-1" for all shops, otherwise their ids joined with ",". */
  selectedShopIds = firstShops();
  /** The shops to choose from; none where there is no choice. */
  shopItems: ShopItem[] = [];

  constructor() {
    makeObservable(this, {
      startDate: observable,
      endDate: observable,
      dateMode: observable,
      selectedShopIds: observable,
      shopItems: observableRef,
      jsonParam: computed,
      opener: computed,
      begin: action,
      setDate: action,
      setDateMode: action,
      setShops: action,
    });
  }

  /** For the reports behind this one. */
  get opener(): Required<ReportOpener> {
    const { startDate, endDate, dateMode, selectedShopIds: shopId } = this;
    return { shopId, dateParam: { startDate, endDate, dateMode } };
  }

  begin({ shopId, dateParam }: ReportOpener = {}) {
    if (shopId) this.setShops(shopId);
    if (dateParam) {
      this.setDate(dateParam.startDate, dateParam.endDate);
      this.setDateMode(dateParam.dateMode);
    }
    return this;
  }

  setDate(startDate: string, endDate: string) {
    this.startDate = startDate;
    this.endDate = endDate;
  }

  setDateMode(mode: DateChooseMode) {
    this.dateMode = mode;
  }

  setShops(choice: string | readonly string[]) {
    this.selectedShopIds = shopFilter(choice);
  }

  async loadShopList() {
    const shops = await loadShopItems();
    runInAction(() => {
      this.shopItems = shops;
    });
  }

  /** On opening, and at each pull: a report is complete without the choice. */
  refreshShops() {
    loadInBackground(() => this.loadShopList());
  }

  /** What every request has beside the days. */
  getCommonJsonParam(): Record<string, string> {
    return shopIdsField(this.selectedShopIds);
  }

  get jsonParam(): Record<string, unknown> {
    return {
      proDateGte: this.startDate,
      proDateLte: this.endDate,
      ...this.getCommonJsonParam(),
    };
  }
}
