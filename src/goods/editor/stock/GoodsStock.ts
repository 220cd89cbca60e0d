import { runInAction } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { GoodsApi } from '../../GoodsApi';
import type { SkuStock } from '../GoodsDetail';
import type { GoodsEditStore } from '../GoodsEditStore';
import { skuKey } from '../skuKey';
import { correctStock } from './correctStock';

/** Whose stock has changed, and what it is now, where that is known. */
export interface StockChange {
  spuId?: number | string;
  data?: SkuStock[];
}

declare module '../../../core/events/EventBus' {
  interface EventNews {
    REFRESH_GOODS_INV: StockChange | undefined;
  }
}

/** What happens to the stock of the style in the editor. */
export class GoodsStock {
  private readonly reads = new NewestRequest();
  private readonly saveKey = new SaveKey(() => `stock of ${this.store.goodsId}`);

  constructor(private readonly store: GoodsEditStore) {}

  /** The only row of goods without colours and sizes. */
  get single(): SkuStock {
    const { storages, isClothesIndustry, uniformSku } = this.store;
    const known = isClothesIndustry
      ? storages.get(skuKey(uniformSku))
      : [...storages.values()].at(-1);
    return known ?? { ...uniformSku, stockNum: 0 };
  }

  /** Takes what was typed for goods without colours and sizes; false if it is no number. */
  setSingle(text: number | string): boolean {
    if (!NumberUtl.isNumber(text)) return false;
    const stockNum = NumberUtl.toFixed(text, stores.commonStore.priceScale);
    const row = { ...this.single, stockNum };
    this.store.storages.replace([[skuKey(row), row]]);
    return true;
  }

  isStorageGroupNumChanged(): boolean {
    const loaded = this.store.originalData?.spuStockNum;
    if (!loaded) return true;
    const sum = NumberUtl.toFixed(this.store.stockIn(loaded), stores.commonStore.priceScale);
    return this.store.stockNum !== sum;
  }

  /** Saves the stock that was typed for goods without colours and sizes. */
  async adjustInv() {
    const { type, hasColorSize, storages, goodsId } = this.store;
    if (type !== 'edit' || hasColorSize || !storages.size) return;
    if (!this.isStorageGroupNumChanged()) return;
    const saved = [this.single];
    const seenNum = this.store.stockIn(this.store.originalData?.spuStockNum ?? []);
    await correctStock(this.saveKey, goodsId, [{ ...this.single, seenNum }]);
    runInAction(() => this.setLoaded(saved));
  }

  /**
   * The stock has changed somewhere: the stock page says what it is now, a bill doesn't, nor of which
   * goods.
   */
  async refreshInv({ spuId, data }: StockChange = {}) {
    const { goodsId, hasColorSize } = this.store;
    if (String(spuId ?? goodsId) !== String(goodsId)) return;
    if (data) {
      runInAction(() => this.show(data));
      return;
    }
    // What was typed in the form and isn't saved stays.
    const isTyped = () => !hasColorSize && this.isStorageGroupNumChanged();
    if (!goodsId || isTyped()) return;
    const shopId = this.store.shopId ?? stores.commonStore.shopId;
    const read = GoodsApi.fetchStockSheet({ jsonParam: { tenantSpuId: goodsId, shopId } });
    await this.reads.apply(read, (answer) => {
      if (isTyped()) return;
      const spuStockNum = (answer.data.rows ?? []) as SkuStock[];
      this.setLoaded(spuStockNum);
      this.show(spuStockNum);
    });
  }

  private setLoaded(spuStockNum: SkuStock[]) {
    const { originalData } = this.store;
    this.store.originalData = originalData && { ...originalData, spuStockNum };
  }

  private show(rows: SkuStock[]) {
    const known = rows.filter(({ stockNum }) => NumberUtl.isNumber(stockNum));
    this.store.storages.replace(known.map((row) => [skuKey(row), row]));
  }
}
