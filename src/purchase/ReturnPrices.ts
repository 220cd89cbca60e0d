import { reaction, runInAction } from 'mobx';
import { BillApiSvc } from '../bill/editor/BillApiSvc';
import type { BillDetailItem } from '../bill/editor/BillDetailItem';
import { goodsKeyOf } from '../bill/editor/styleMap';
import { seesCosts } from '../core/rights/seesCosts';
import { askTwice } from '../net/askTwice';
import { isRefusal } from '../net/isRefusal';
import type { PurchaseEditorStore } from './PurchaseEditorStore';

/**
 * Goods go back to who brought them for what he was paid, on whichever way they came on the bill. What somebody agreed on
 * stays.
 */
export class ReturnPrices {
  /** For which supplier, and for how many pieces of what, a line was priced. */
  private readonly pricedFor = new WeakMap<BillDetailItem, string>();

  constructor(private readonly bill: PurchaseEditorStore) {
    reaction(
      () => this.open.map((line) => this.termsOf(line)).join(),
      // Before the bill goes on, what couldn't be read is asked for again.
      () => this.settle().catch(() => undefined),
    );
  }

  private get supplier() {
    return this.bill.customer?.id ?? 0;
  }

  /** Each piece brings what was paid for it: several can bring more or less than one. */
  private termsOf({ num, goodsItem }: BillDetailItem) {
    return `${this.supplier} ${num} ${goodsItem.key}`;
  }

  private isUsual({ originData, goodsItem, price, realPrice, isTyped }: BillDetailItem) {
    const isAgreed = isTyped || originData?.realPrice !== undefined;
    return !isAgreed && realPrice === this.bill.realPriceOf(goodsItem, price, true);
  }

  private get open() {
    if (!seesCosts()) return [];
    return this.bill.detailItems.filter(
      (line) =>
        line.num < 0 && this.pricedFor.get(line) !== this.termsOf(line) && this.isUsual(line),
    );
  }

  private async read(lines: BillDetailItem[], compId: number) {
    const details = lines.map(({ goodsItem, num }) => ({
      tenantSpuId: goodsItem.tenantSpuId,
      colorId: goodsItem.colorID,
      sizeId: goodsItem.sizeID,
      num,
      compId,
    }));
    try {
      const { data } = await askTwice(() => BillApiSvc.checkAllGoodPurchaseNum({ details }));
      return data?.rows ?? [];
    } catch (error) {
      // Not every server knows what was paid.
      if (isRefusal(error)) return [];
      throw error;
    }
  }

  async settle(): Promise<void> {
    const { open: lines, supplier, bill } = this;
    if (!lines.length) return undefined;
    const terms = lines.map((line) => this.termsOf(line));
    const found = new Map((await this.read(lines, supplier)).map((row) => [goodsKeyOf(row), row]));
    if (lines.some((line, index) => this.termsOf(line) !== terms[index])) return this.settle();
    const senders = new Set(supplier ? [] : [...found.values()].map(({ suppId }) => suppId ?? 0));
    const known = await Promise.all([...senders].filter(Boolean).map((id) => bill.findParty(id)));
    const names = new Map(known.map(({ id, name }) => [id, name]));
    runInAction(() => {
      for (const line of lines) {
        const { paidPrice, suppId = 0 } = found.get(line.goodsItem.key) ?? {};
        const isUsual = this.isUsual(line);
        this.pricedFor.set(line, this.termsOf(line));
        const providerName = names.get(suppId);
        line.updateGoods({
          returnPrice: paidPrice,
          ...(providerName && { suppId, providerName }),
        });
        if (isUsual) line.realPrice = bill.realPriceOf(line.goodsItem, line.price, true);
      }
    });
    return undefined;
  }
}
