import { runInAction } from 'mobx';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { plus } from '../../../core/numbers/DecimalMath';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { roundNum } from '../../../core/numbers/roundNum';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { GoodsApi } from '../../GoodsApi';
import type { SkuBarcode, SkuId, SkuStock } from '../GoodsDetail';
import type { GoodsEditStore } from '../GoodsEditStore';
import { skusOf } from '../goodsForm';
import { skuKey } from '../skuKey';
import { correctedCodes } from './correctedCodes';
import { correctStock } from './correctStock';

const codesOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number);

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
  /** Whatever became of an answer, the next attempt begins with what is there. */
  private readonly moveKey = new SaveKey();

  constructor(private readonly store: GoodsEditStore) {}

  /** What there is, by the colours and sizes that the form has now. */
  get rows(): SkuStock[] {
    return this.goneAlong([...this.store.storages.values()]);
  }

  /** The only row of goods without colours and sizes. */
  get single(): SkuStock {
    const { isClothesIndustry, uniformSku } = this.store;
    const known = isClothesIndustry
      ? this.rows.find((row) => skuKey(row) === skuKey(uniformSku))
      : this.rows.at(-1);
    return known ?? { ...uniformSku, stockNum: 0 };
  }

  /** The colour and size that a piece has from now on: those that were corrected take it along. */
  private get newSku(): (sku: SkuId) => SkuId {
    const { type, originalData, isClothesIndustry, allColorCache, allSizeCache } = this.store;
    const mayMove = PermissionSvc.hasPermission(Features.goods.modifyInv);
    if (type !== 'edit' || !originalData?.spuCommonDto || !isClothesIndustry || !mayMove)
      return (sku) => sku;
    const { colorIds, sizeIds } = originalData.spuCommonDto;
    const now = skusOf(this.store);
    const colorOf = correctedCodes(
      codesOf(colorIds),
      now.map(({ colorId }) => colorId),
      allColorCache,
    );
    const sizeOf = correctedCodes(
      codesOf(sizeIds),
      now.map(({ sizeId }) => sizeId),
      allSizeCache,
    );
    return ({ colorId, sizeId }) => ({ colorId: colorOf(colorId), sizeId: sizeOf(sizeId) });
  }

  private goneAlong(rows: readonly SkuStock[]): SkuStock[] {
    const { newSku } = this;
    const found = new Map<string, SkuStock>();
    for (const row of rows) {
      const sku = newSku(row);
      const key = skuKey(sku);
      const there = found.get(key);
      const isSame = key === skuKey(row) && !there;
      const stockNum = plus(there?.stockNum ?? 0, row.stockNum);
      found.set(key, isSame ? row : { ...sku, stockNum, invId: row.invId });
    }
    return [...found.values()];
  }

  /** Whether the save gives pieces another colour or size, here or in other shops. */
  get isCorrected() {
    const { newSku } = this;
    return [...this.store.storages.values()].some((row) => skuKey(newSku(row)) !== skuKey(row));
  }

  /** The labels on the pieces stay theirs. */
  get labels(): Map<string, SkuBarcode> {
    const { barCodes, storages } = this.store;
    const { newSku } = this;
    const gone = [...barCodes].flatMap(([key, { barcode, ...former }]) => {
      const sku = newSku(former);
      return storages.get(key)?.stockNum && skuKey(sku) !== key
        ? [[skuKey(sku), { ...sku, barcode }] as const]
        : [];
    });
    return new Map([...gone, ...barCodes]);
  }

  /** Takes what was typed for goods without colours and sizes; false if it is no number. */
  setSingle(text: number | string): boolean {
    if (!NumberUtl.isNumber(text)) return false;
    const stockNum = roundNum(text);
    const row = { ...this.single, stockNum };
    this.store.storages.replace([[skuKey(row), row]]);
    return true;
  }

  isStorageGroupNumChanged(): boolean {
    const loaded = this.store.originalData?.spuStockNum;
    if (!loaded) return true;
    const there = this.store.stockIn(this.goneAlong(loaded));
    const sum = roundNum(there);
    return this.store.stockNum !== sum;
  }

  /** The goods are saved, and their pieces follow: as many as there are by now. */
  private async takeAlong() {
    const { goodsId, shopId = stores.commonStore.shopId, originalData } = this.store;
    const { newSku } = this;
    const isGone = (row: SkuId) => skuKey(newSku(row)) !== skuKey(row);
    if (!originalData?.spuStockNum?.some((row) => row.stockNum && isGone(row))) return;
    const { data } = await GoodsApi.fetchStockSheet({
      jsonParam: { tenantSpuId: goodsId, shopId },
    });
    const before = (data.rows ?? []) as SkuStock[];
    const after = this.goneAlong(before);
    const numIn = (rows: SkuStock[], sku: SkuId) =>
      rows.find((row) => skuKey(row) === skuKey(sku))?.stockNum ?? 0;
    const moved = [...before.filter(isGone), ...after]
      .map((row) => ({ ...row, stockNum: numIn(after, row), seenNum: numIn(before, row) }))
      .filter(({ stockNum, seenNum }) => stockNum !== seenNum);
    if (moved.length) await correctStock(this.moveKey, goodsId, moved);
    runInAction(() => {
      this.setLoaded(after);
      if (this.store.hasColorSize) this.show(after);
    });
  }

  /** Saves the stock that was typed for goods without colours and sizes. */
  async adjustInv() {
    const { type, hasColorSize, storages, goodsId } = this.store;
    if (type !== 'edit') return;
    await this.takeAlong();
    if (hasColorSize || !storages.size) return;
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
