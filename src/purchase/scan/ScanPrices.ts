import { computed, makeObservable, runInAction } from 'mobx';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { divide } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { priceField } from '../../goods/editor/GoodsDetail';
import { sightOfPrice } from '../../goods/editor/goodsRights';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { GoodsApi, type PriceQuery } from '../../goods/GoodsApi';
import { priceSettings } from '../../goods/prices/priceSettings';
import { calcPrice } from '../../goods/prices/profitPrice';
import type { StyleEdit } from './ScanPreview';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

/** What becomes of the sale price that was read on a ticket. */
const READ_PRICE = { autoUpdate: '1', notAutoUpdate: '2' };

const keyOf = ({ codeValue }: { codeValue: number }) => priceField(codeValue);

/** For how much the goods will be sold: by the shop's rules, a profit rate, or what somebody typed. */
export class ScanPrices {
  /** Of several calculations for one style the newest counts. */
  private readonly requests = new Map<string, NewestRequest>();

  constructor(private readonly store: ScanStorageStoreV2) {
    makeObservable(this, { availablePriceItems: computed });
  }

  /** The sale prices that the user may enter. */
  get availablePriceItems() {
    return stores.priceTypeStore.availablePriceList.filter(({ codeValue }) =>
      PermissionSvc.hasPermission(sightOfPrice[`stdprice${codeValue}`]),
    );
  }

  /** At which the shop usually sells. */
  get defaultPriceKey() {
    const item = this.availablePriceItems.find(({ codeValue }) =>
      stores.priceTypeStore.isDefaultPriceType(codeValue),
    );
    return item && keyOf(item);
  }

  get enableProvinceProxy() {
    return stores.commonStore.enableProvinceProxy;
  }

  /** Brands of who may not see them would be refused. */
  get asksForBrand() {
    return this.enableProvinceProxy && stores.commonStore.hasGeneralPermission(Generals.brand);
  }

  get calcPriceByClass() {
    return priceSettings.byClass();
  }

  /** Rates that a left bill has go on counting, and have to be seen. */
  get hasCalculator() {
    return seesCosts() && (priceSettings.byProfitRate() || this.store.commonProfit.size > 0);
  }

  /** The prices of a style as they will be saved. */
  pricesOf(style: ScanStyle): Record<string, number> {
    const { record, edit } = style;
    const read = this.getAIStorageRecognizePrice(style);
    return Object.fromEntries(
      this.availablePriceItems.flatMap((item) => {
        const key = keyOf(item);
        const recognised = key === this.defaultPriceKey ? read : undefined;
        const price = edit[key] ?? recognised ?? record[key];
        return price === undefined ? [] : [[key, Number(price) || 0]];
      }),
    );
  }

  /** Nobody can sell these goods before they have a price. */
  get unpricedStyles() {
    const key = this.defaultPriceKey;
    return this.store.leftStyles.filter(
      (style) =>
        key &&
        !style.local &&
        !this.keepsRetailPrice(style) &&
        style.lines.length &&
        !this.pricesOf(style)[key],
    );
  }

  /** Goods that the shop has keep their price, whoever changed it meanwhile, unless one was decided here. */
  keepsOwnPrice(style: ScanStyle, key: string) {
    const { isStrictMatch, local, edit } = style;
    if (local) return true;
    if (edit.decidedPrices?.includes(key)) return false;
    return isStrictMatch || (key === this.defaultPriceKey && this.keepsRetailPrice(style));
  }

  private keepsRetailPrice({ record, covers, namesake }: ScanStyle) {
    const mode = stores.commonStore.businessParams.ai_recognize_graph_retail_price;
    const isRead = this.store.storageType === StorageType.AI && record.aiStdPrice;
    return isRead && mode === READ_PRICE.notAutoUpdate && covers && Boolean(namesake);
  }

  /** The sale price on a photographed ticket, unless the goods that it covers keep theirs. */
  private getAIStorageRecognizePrice(style: ScanStyle): number | undefined {
    const { record, namesake } = style;
    const mode = stores.commonStore.businessParams.ai_recognize_graph_retail_price;
    const isRead = Object.values(READ_PRICE).includes(mode ?? '') && record.aiStdPrice;
    if (!isRead || this.store.storageType !== StorageType.AI) return undefined;
    return this.keepsRetailPrice(style) ? namesake?.price : Number(record.aiStdPrice);
  }

  getTagPrice({ edit, record }: ScanStyle): number {
    return (
      Number(edit.tagPrice ?? record.tagPrice ?? record.localSpuDto?.spuCommonDto?.tagPrice) || 0
    );
  }

  /** The shop's own goods keep their prices, and so does what somebody typed. */
  getGoodsItemCanRefreshPrice({ isStrictMatch, local, edit }: ScanStyle) {
    return !isStrictMatch && !local && !edit.userSavePrice;
  }

  /** What so many percent of profit make of a purchase price. */
  rated(purPrice: number, profitPersent: number) {
    if (!purPrice) return undefined;
    return calcPrice(purPrice, divide(profitPersent, 100), 0, priceSettings.mantissa());
  }

  /** Prices that follow from something else than a profit rate, as far as nobody said otherwise. */
  private async dynamicCalPrice(style: ScanStyle, jsonParam: PriceQuery) {
    const newest = this.requests.get(style.id) ?? new NewestRequest();
    this.requests.set(style.id, newest);
    const request = GoodsApi.calculatePrices({ jsonParam });
    try {
      await newest.apply(request, ({ data }) => {
        if (!this.getGoodsItemCanRefreshPrice(style)) return;
        const prices = Object.entries(data ?? {}).filter(
          ([key]) => key.startsWith('stdprice') && !this.store.commonProfit.has(key),
        );
        this.take(style, Object.fromEntries(prices) as StyleEdit);
        this.takeCalculatedCost(style, Number(data?.purPrice) || 0);
      });
    } catch {
      // They stay as they are.
    }
  }

  /** Prices that changed by themselves are marked until somebody has looked at them. */
  private take(style: ScanStyle, prices: StyleEdit) {
    const now = this.pricesOf(style);
    if (Object.entries(prices).every(([key, price]) => now[key] === price)) return;
    this.store.edits.updateCustomEdit(style.id, { ...prices, priceHasUpdate: true });
  }

  /** Where costs follow from the tag, they do for all colours and sizes that nobody priced. */
  private takeCalculatedCost(style: ScanStyle, price: number) {
    if (!price || !this.enableProvinceProxy || style.edit.detailPriceHasUpdate) return;
    this.store.edits.changeRows(style, (row) => ({ ...row, price }));
  }

  /**
   * After the purchase price of a style has changed: profit rates at once, also for goods that the shop has,
   * and its rules later.
   */
  async followPurPrice(style: ScanStyle) {
    if (style.edit.userSavePrice) return;
    runInAction(() => {
      for (const { key, profitPersent } of this.store.commonProfit.values()) {
        this.rate(style, key, profitPersent);
      }
    });
    if (!this.getGoodsItemCanRefreshPrice(style)) return;
    const { provider } = this.store;
    const { purPrice } = style;
    if (priceSettings.bySupplier()) {
      if (provider?.id)
        await this.dynamicCalPrice(style, { purPrice, suppId: String(provider.id) });
    } else if (!this.enableProvinceProxy) {
      const classId = this.calcPriceByClass && this.store.propertyOf(style, 'classId')?.value;
      await this.dynamicCalPrice(style, { purPrice, ...(classId && { classId }) });
    }
  }

  /** Another class or brand may have other rules, where prices follow from these. */
  async followProperty(style: ScanStyle, key: string) {
    if (key === 'brandId') await this.followTag(style);
    if (key === 'classId' && this.calcPriceByClass) await this.followPurPrice(style);
  }

  /** Another supplier may have other rules. */
  async followProvider() {
    if (!priceSettings.bySupplier()) return;
    const { styles, provider } = this.store;
    const suppId = String(provider?.id ?? '');
    await Promise.all(
      styles
        .filter((style) => this.getGoodsItemCanRefreshPrice(style))
        .map((style) => this.dynamicCalPrice(style, { purPrice: style.purPrice, suppId })),
    );
  }

  async updateGoodsTagPrice(style: ScanStyle, tagPrice: number) {
    if (tagPrice === this.getTagPrice(style)) return;
    this.store.edits.updateCustomEdit(style.id, { tagPrice });
    await this.followTag(style);
  }

  /** Where prices follow from tag and brand: after one of them has changed. */
  async followTag(style: ScanStyle) {
    const brandId = this.store.propertyOf(style, 'brandId')?.value;
    const tagPrice = this.getTagPrice(style);
    if (!this.enableProvinceProxy || !brandId || !tagPrice) return;
    if (this.getGoodsItemCanRefreshPrice(style)) {
      await this.dynamicCalPrice(style, { tagPrice, brandId });
    }
  }

  /** A profit rate for the whole bill, also over prices that somebody typed. */
  setCommonProfit(key: string, profitPersent: number) {
    const { store } = this;
    if ((store.commonProfit.get(key)?.profitPersent ?? 0) === profitPersent) return;
    runInAction(() => {
      if (!profitPersent) {
        store.commonProfit.delete(key);
        return;
      }
      store.commonProfit.set(key, { key, profitPersent });
      for (const style of store.styles) this.rate(style, key, profitPersent);
    });
  }

  private rate(style: ScanStyle, key: string, profitPersent: number) {
    const price = style.local ? undefined : this.rated(style.purPrice, profitPersent);
    if (price === undefined) return;
    this.decide(style, {
      [key]: price,
      priceHasUpdate: true,
      ...(key === this.defaultPriceKey && { userCommonCalDefaultPrice: true }),
    });
  }

  /** Notes which prices were decided here: only those reach goods that the shop has already. */
  private decide({ id, edit }: ScanStyle, change: StyleEdit) {
    const keys = Object.keys(change).filter((key) => key.startsWith('stdprice'));
    const decidedPrices = [...new Set([...(edit.decidedPrices ?? []), ...keys])];
    this.store.edits.updateCustomEdit(id, { ...change, decidedPrices });
  }

  /** What was said here about the prices of a style; the others go on following. */
  decidedPrices(style: ScanStyle): Record<string, number> {
    const { edit, purPrice } = style;
    const now = this.pricesOf(style);
    return {
      ...Object.fromEntries((edit.decidedPrices ?? []).map((key) => [key, now[key]])),
      ...(edit.detailPriceHasUpdate && { purPrice }),
    };
  }

  /** What somebody typed for one style: from now on it doesn't follow anything. */
  savePrices(style: ScanStyle, prices: Record<string, number>) {
    const now = this.pricesOf(style);
    const changed = Object.entries(prices).filter(([key, price]) => now[key] !== price);
    if (!changed.length) return;
    this.decide(style, {
      ...Object.fromEntries(changed),
      userSavePrice: true,
      priceHasUpdate: false,
    });
  }
}
