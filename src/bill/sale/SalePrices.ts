import { action, makeObservable, runInAction } from 'mobx';
import { stores } from '../../core/stores';
import { DbSyncCore } from '../../db/DbSyncCore';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { discounted, timeLimitPrice } from '../editor/linePrice';
import type { SaleEditorStore } from './SaleEditorStore';

type Id = number | string;

/** Brings what the goods of a sale cost in line with its offers, its price type and its customer. */
export class SalePrices {
  constructor(private readonly bill: SaleEditorStore) {
    makeObservable(this, { renew: action, leaveTimeLimits: action });
  }

  /** Prices all lines anew, or those of some styles, and everything that is still being picked. */
  renew(styleIds: readonly Id[] = []) {
    const { bill } = this;
    const wanted = new Set(styleIds.map(String));
    for (const [id, style] of [...bill.SPUDetails, ...bill.giftSPUDetails]) {
      if (!wanted.size || wanted.has(id)) style.price = bill.getPrice(style.goodsItem);
    }
    for (const line of bill.detailItems) {
      if (!wanted.size || wanted.has(String(line.goodsItem.spuID))) this.reprice(line);
    }
    for (const line of bill.unConfirmDetailsItems) this.reprice(line);
    bill.promotions.match();
  }

  /** What the goods are listed at, near enough to tell that it has changed. */
  get listMoney() {
    return this.bill.detailItems.reduce((sum, { price, num }) => sum + price * num, 0);
  }

  /** Priced anew, a line would cost something else. */
  get areOthers() {
    return this.lines.some((line) => this.hasOtherPrice(line));
  }

  /** Something changes what goods cost. Lines at the usual price follow, what somebody priced stays. */
  keepUsual(change: () => void) {
    const lines = this.bill.type === 'edit' ? [] : this.lines;
    const usual = lines.filter((line) => !this.hasOtherPrice(line));
    runInAction(() => {
      change();
      for (const line of usual) this.reprice(line);
    });
  }

  /** Somebody has changed what goods cost, and this device hasn't heard of it yet. */
  async readAgain() {
    const { bill } = this;
    const former = new Map(bill.detailItems.map((line) => [line, line.price]));
    try {
      await DbSyncCore.syncDataWithTypes(['dres_style', 'dres_shop_sku']);
      await bill.dbGoodsUpdateHandler({ spuIds: [...bill.SPUDetails.keys()] });
    } catch {
      // The refusal says what is wrong; the next one reads them again.
      return;
    }
    const changed = bill.detailItems.filter((line) => former.get(line) !== line.price);
    if (changed.length) this.renew(changed.map((line) => line.goodsItem.spuID));
  }

  /** The lines get the price that they would have without a time-limited discount. */
  leaveTimeLimits() {
    const { type, promotions } = this.bill;
    if (type === 'edit') return;
    for (const line of this.lines) {
      if (promotions.timeLimitOf(line.goodsItem)) this.reprice(line, false);
    }
  }

  /** The bill was begun on another day: the offers of then have ended for it, and today's hold. */
  renewOffers(formerLines: readonly string[] = []) {
    const { bill } = this;
    for (const line of bill.detailItems) {
      const { key, goodsItem, price, num, realPrice } = line;
      const isUsual = realPrice === bill.realPriceOf(goodsItem, price, num < 0, false);
      const hasEnded = !bill.promotions.timeLimitedLines.has(key);
      if (formerLines.includes(key) ? hasEnded : isUsual) this.reprice(line);
    }
  }

  // --- What the customer paid before

  /** What somebody else paid is no price for the next customer. */
  forgetFormer() {
    for (const line of this.lines) line.updateGoods({ lastPrice: null, returnPrice: null });
  }

  async loadLastPrices(styleIds?: readonly Id[]) {
    const { bill } = this;
    const { customer } = bill;
    if (!customer) {
      runInAction(() => this.forgetFormer());
      return;
    }
    const priced = this.lines.filter(
      ({ goodsItem }) => !goodsItem.isSpecialPrice && !bill.promotions.holdsPriceOf(goodsItem),
    );
    const ids = [...new Set(styleIds ?? priced.map(({ goodsItem }) => goodsItem.spuID))];
    if (!ids.length) return;
    const { enableLastPrice } = stores.commonStore;
    const rows = enableLastPrice ? await bill.formerDeals.loadLastSalePriceV2(ids.join()) : [];
    if (bill.customer?.id !== customer.id) return;
    const prices = new Map(
      rows.map((row) => [`${row.tenantSpuId}_${row.colorId ?? 0}_${row.sizeId ?? 0}`, row.price]),
    );
    const wanted = new Set(ids.map(String));
    runInAction(() => {
      for (const line of this.lines) {
        const { spuID, key } = line.goodsItem;
        if (wanted.has(String(spuID))) line.updateGoods({ lastPrice: prices.get(key) ?? null });
      }
    });
    if (!stores.commonStore.minusPreferentialMoney) return;
    const returned = this.lines.filter(({ num }) => num < 0);
    await Promise.all(returned.map((line) => this.loadReturnPrice(line)));
  }

  /** Prices a line that turns into a return. */
  async loadReturnPrice(line: BillDetailItem) {
    const { goodsItem } = line;
    const { customer, promotions, formerDeals } = this.bill;
    const isRuled = promotions.timeLimitOf(goodsItem);
    if (!stores.commonStore.minusPreferentialMoney || (isRuled && !customer)) {
      await this.loadPrice(line, true);
      return;
    }
    const { spuID, colorID, sizeID } = goodsItem;
    const price = await formerDeals
      .loadLastReturePrice(spuID, colorID, sizeID)
      .catch(() => undefined);
    if (price == null) return;
    runInAction(() => {
      line.updateGoods({ returnPrice: Number(price) });
      line.realPrice = Number(price);
    });
  }

  /** Gives a line its first price, on wish without a time-limited discount. */
  async loadPrice(line: BillDetailItem, ignoresRule = false) {
    const { bill } = this;
    const { goodsItem, price } = line;
    const rule = ignoresRule ? undefined : bill.promotions.timeLimitOf(goodsItem);
    const setPrice = (realPrice: number) => {
      runInAction(() => {
        line.realPrice = realPrice;
      });
    };
    if (rule) return setPrice(timeLimitPrice(rule, price));
    if (goodsItem.isSpecialPrice || bill.promotions.holdsPriceOf(goodsItem)) return setPrice(price);
    if (bill.customer && stores.commonStore.enableLastPrice) {
      const rows = await bill.formerDeals.loadLastSalePriceV2(goodsItem.spuID).catch(() => []);
      const row = rows.find(
        ({ colorId, sizeId }) =>
          Number(colorId ?? 0) === Number(goodsItem.colorID ?? 0) &&
          Number(sizeId ?? 0) === goodsItem.sizeID,
      );
      if (Number(row?.price)) {
        runInAction(() => line.updateGoods({ lastPrice: Number(row?.price) }));
        return setPrice(Number(row?.price));
      }
    }
    setPrice(discounted(price, bill.discountOf(goodsItem, line.num < 0)));
  }

  /** Lines and picked goods together. */
  private get lines() {
    return [...this.bill.detailItems, ...this.bill.unConfirmDetailsItems];
  }

  private newPricesOf({ goodsItem, num }: BillDetailItem, withRule = true) {
    const price = this.bill.getPrice(goodsItem);
    return { price, realPrice: this.bill.realPriceOf(goodsItem, price, num < 0, withRule) };
  }

  private reprice(line: BillDetailItem, withRule = true) {
    Object.assign(line, this.newPricesOf(line, withRule));
  }

  private hasOtherPrice(line: BillDetailItem) {
    const { price, realPrice } = this.newPricesOf(line);
    return price !== line.price || realPrice !== line.realPrice;
  }
}
