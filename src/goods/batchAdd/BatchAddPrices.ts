import { runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { divide } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { sightOfPrice } from '../editor/goodsRights';
import { GoodsApi, type PriceQuery } from '../GoodsApi';
import { priceSettings } from '../prices/priceSettings';
import { calcPrice } from '../prices/profitPrice';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { isPriceKey } from './batchAddProps';

interface PriceUpdate {
  priceHasUpdate: boolean;
  uniqueID: string;
}

/** Prices of new goods that follow from what was typed: by the shop's rules, or by a profit rate. */
export class BatchAddPrices {
  /** Of two calculations for one goods the newer counts. */
  private readonly requests = new Map<string, NewestRequest>();

  constructor(private readonly batch: BatchAddGoodsStore) {}

  get enableProvinceProxy() {
    return stores.commonStore.enableProvinceProxy;
  }

  /** A batch with brands of somebody who may not see them would be refused. */
  get asksForBrand() {
    return this.enableProvinceProxy && stores.commonStore.hasGeneralPermission(Generals.brand);
  }

  get calByClassEnable() {
    return priceSettings.byClass();
  }

  get enablePriceCalculator() {
    return priceSettings.byProfitRate();
  }

  /** The sale prices that the user may enter. */
  get availablePriceItems() {
    return stores.priceTypeStore.availablePriceList.filter(({ codeValue }) =>
      PermissionSvc.hasPermission(sightOfPrice[`stdprice${codeValue}`]),
    );
  }

  get seesPurchasePrice() {
    return stores.commonStore.hasGeneralPermission(Generals.purprice);
  }

  /** The properties that prices follow from. */
  private sourcesOf(propKey: string) {
    if (priceSettings.bySupplier()) return ['orgSuppId', 'purPrice'];
    if (this.enableProvinceProxy) return ['brandId', 'tagPrice'];
    if (this.calByClassEnable) return ['classId', 'purPrice'];
    return isPriceKey(propKey) ? [propKey] : [];
  }

  /** What follows from a property; nothing while another one that it takes is missing. */
  private queryOf(uniqueID: string, propKey: string): PriceQuery | undefined {
    const sources = this.sourcesOf(propKey);
    if (!sources.includes(propKey)) return undefined;
    const entries = sources.map((key) => [
      key === 'orgSuppId' ? 'suppId' : key,
      this.batch.valueOf(uniqueID, key),
    ]);
    return entries.every(([, value]) => value) ? Object.fromEntries(entries) : undefined;
  }

  /** Works out the prices of the goods that a changed property concerns. */
  async calcPrice(propKey: string, uniqueID?: string): Promise<PriceUpdate[]> {
    const ids = uniqueID ? [uniqueID] : this.batch.ids;
    const updates = await Promise.all(
      ids.map(async (id) => {
        const query = this.queryOf(id, propKey);
        // At once: a price that is typed while the server works stays.
        const hasRate = propKey === 'purPrice' && this.applyRates(id);
        const ruled = query ? await this.dynamicCalPrice(query, id, propKey) : undefined;
        return { priceHasUpdate: Boolean(ruled?.priceHasUpdate || hasRate), uniqueID: id };
      }),
    );
    return updates.filter(({ priceHasUpdate }) => priceHasUpdate);
  }

  async dynamicCalPrice(jsonParam: PriceQuery, uniqueID: string, exceptKey: string) {
    const { batch } = this;
    const newest = this.requests.get(uniqueID) ?? new NewestRequest();
    this.requests.set(uniqueID, newest);
    // What the user types from now on is his own.
    const before = new Map(batch.goodsItems.get(uniqueID));
    let priceHasUpdate = false;
    const request = GoodsApi.calculatePrices({ jsonParam });
    await newest.apply(request, ({ data }) => {
      const props = batch.goodsItems.get(uniqueID);
      if (!props) return;
      for (const [propKey, value] of Object.entries(data ?? {})) {
        if (propKey === exceptKey || props.get(propKey) !== before.get(propKey)) continue;
        if (batch.commonProfit.has(propKey) && batch.valueOf(uniqueID, 'purPrice')) continue;
        const former = props.get(propKey)?.value;
        if (former === value) continue;
        props.set(propKey, { propKey, value, showValue: value, uniqueID });
        // A first price is no change.
        priceHasUpdate ||= Boolean(former);
      }
    });
    return { priceHasUpdate, uniqueID };
  }

  /** What a goods costs its buyers if so many percent of it are profit. */
  rated(uniqueID: string, profitPersent: number) {
    const cost = Number(this.batch.valueOf(uniqueID, 'purPrice'));
    if (!cost) return undefined;
    const rate = divide(profitPersent, 100);
    return calcPrice(cost, rate, 0, priceSettings.mantissa());
  }

  private applyRates(uniqueID: string) {
    let isChanged = false;
    for (const { key, profitPersent } of this.batch.commonProfit.values()) {
      const price = this.rated(uniqueID, profitPersent);
      if (price === undefined) continue;
      this.batch.setOwn(uniqueID, key, price);
      isChanged = true;
    }
    return isChanged;
  }

  /** A profit rate for the whole batch, also for goods whose purchase price is typed later. */
  setCommonProfit(propKey: string, profitPersent: number): PriceUpdate[] {
    const { batch } = this;
    return runInAction(() => {
      if (!profitPersent) {
        batch.commonProfit.delete(propKey);
        return [];
      }
      batch.commonProfit.set(propKey, { key: propKey, profitPersent });
      return batch.ids.flatMap((uniqueID) => {
        const price = this.rated(uniqueID, profitPersent);
        if (price === undefined) return [];
        batch.setOwn(uniqueID, propKey, price);
        batch.setOwn(uniqueID, 'priceHasUpdate', 1);
        return [{ priceHasUpdate: true, uniqueID }];
      });
    });
  }
}
