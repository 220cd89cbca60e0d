import { makeAutoObservable, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import { type Currency, currencyApi } from './currencyApi';

export class CurrencyStore {
  currencies: Currency[] = [];

  constructor() {
    makeAutoObservable(this);
  }

  get isLoaded() {
    return this.currencies.length > 0;
  }

  get current() {
    return stores.commonStore.moneyUnitData?.abbr;
  }

  async load() {
    const [{ data }] = await Promise.all([
      currencyApi.currencyList(),
      stores.commonStore.loadPriceUnit(),
    ]);
    runInAction(() => {
      this.currencies = data.rows ?? [];
    });
  }

  async choose(abbr: string) {
    await currencyApi.saveCurrency(abbr);
    await loadInBackground(() => stores.commonStore.loadPriceUnit());
  }
}
