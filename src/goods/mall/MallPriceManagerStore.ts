import { makeAutoObservable, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { MallPriceModel } from './MallPriceModel';
import { mallApi } from './mallApi';

/** The mall's prices, and from which of the shop's they follow. */
export class MallPriceManagerStore {
  priceMap = new Map<string, MallPriceModel>();

  constructor() {
    makeAutoObservable(this);
  }

  get dataSource() {
    return [...this.priceMap.values()];
  }

  async loadMallPrice() {
    const form = { shopId: stores.commonStore.shopId, wrapper: true };
    const { data } = await mallApi.loadMallPriceList(form);
    runInAction(() => {
      for (const row of data.rows ?? []) this.put(row);
    });
  }

  async loadMallPriceDetail(id: number) {
    const { data } = await mallApi.loadMallPriceDetail({ id, wrapper: true });
    if (data) this.put(data);
  }

  /** Takes a price out of use, or back into it. */
  async toggle({ id, flag }: MallPriceModel) {
    const change = flag === 1 ? mallApi.disableMallPrice : mallApi.enableMallPrice;
    await change({ id });
    await loadInBackground(() => this.loadMallPriceDetail(id));
  }

  private put(row: Partial<MallPriceModel>) {
    const price = new MallPriceModel(row);
    this.priceMap.set(String(price.mallPriceTypeId), price);
  }
}
