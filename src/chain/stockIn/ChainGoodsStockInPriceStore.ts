import { makeAutoObservable, observable, runInAction } from 'mobx';
import type { PriceType } from '../../goods/prices/PriceTypeStore';
import type { ChainSupplier } from './DistributionBill';

export type SalePriceType = Pick<PriceType, 'codeValue' | 'codeName'>;

interface PriceEntry {
  price?: number;
  key: string;
  title: string;
}

type Prices = Record<string, number | undefined>;

/** For how much goods that come in will be sold. */
export class ChainGoodsStockInPriceStore {
  readonly priceTypeMap = observable.map<string, PriceEntry>();

  constructor(
    readonly injectData: Prices,
    readonly salePriceList: readonly SalePriceType[],
    readonly provider?: ChainSupplier,
  ) {
    makeAutoObservable(this, { injectData: false, salePriceList: false, provider: false });
  }

  async initialPriceType() {
    for (const { codeValue, codeName: title } of this.salePriceList) {
      const key = `stdprice${codeValue}`;
      runInAction(() =>
        this.priceTypeMap.set(String(codeValue), { price: this.injectData[key], key, title }),
      );
    }
  }

  get dataSource() {
    return [...this.priceTypeMap.values()];
  }

  setPrice(entry: PriceEntry, price?: number) {
    entry.price = price;
  }

  get result(): Prices {
    return Object.fromEntries(this.dataSource.map(({ key, price }) => [key, price]));
  }
}
