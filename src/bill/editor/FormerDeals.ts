import { runInAction } from 'mobx';
import { plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsApi } from '../../goods/GoodsApi';
import { askTwice } from '../../net/askTwice';
import { isRefusal } from '../../net/isRefusal';
import { billKind } from '../billKinds';
import { BillApiSvc, type SkuPrice } from './BillApiSvc';
import type { CoreBillEditorStore } from './CoreBillEditorStore';
import { goodsKeyOf } from './styleMap';

type Id = number | string;

interface Sku {
  tenantSpuId: number;
  colorId?: number;
  sizeId: number;
}

/** What the customer of a bill bought before, and what he paid for it. */
export class FormerDeals {
  /** The styles whose price for a customer couldn't be read. */
  private readonly unread = new Set<string>();

  /** Offers leave out what is exchanged: it has its price by them. Other servers take them off again, and don't say this. */
  leavesExchangesOut = false;

  constructor(private readonly bill: CoreBillEditorStore) {}

  /** Otherwise goods may cost the customer something else than usual. */
  get areKnown() {
    return this.bill.detailItems.every(
      ({ goodsItem }) => !this.unread.has(this.keyOf(goodsItem.spuID)),
    );
  }

  private keyOf(spuId: Id) {
    return `${this.bill.customer?.id} ${spuId}`;
  }

  /** Asks for prices of these styles, joined by ",". */
  async read<Answer>(spuIds: Id, ask: () => Promise<Answer>) {
    const keys = String(spuIds)
      .split(',')
      .map((id) => this.keyOf(id));
    try {
      const answer = await askTwice(ask);
      for (const key of keys) this.unread.delete(key);
      return answer;
    } catch (error) {
      for (const key of isRefusal(error) ? [] : keys) this.unread.add(key);
      throw error;
    }
  }

  /** What the customer paid last for each colour and size of the styles, joined by ",". */
  async loadLastSalePriceV2(spuIds: Id): Promise<SkuPrice[]> {
    const form = {
      compId: this.bill.customer?.id,
      tenantSpuIds: String(spuIds),
      shopId: stores.commonStore.shopId,
    };
    const { data } = await this.read(spuIds, () => BillApiSvc.fetchSkuLastPrice(form));
    return data?.rows ?? [];
  }

  /** The same for styles, whatever the colour and size. */
  private async loadStylePrices(spuIds: Id) {
    const form = {
      compId: this.bill.customer?.id,
      tenantSpuIds: String(spuIds),
      shopId: stores.commonStore.shopId,
    };
    const { data } = await this.read(spuIds, () => BillApiSvc.fetchLastPrice(form));
    return data?.rows ?? [];
  }

  async loadLastSalePrice(spuId: Id): Promise<number | undefined> {
    const [row] = await this.loadStylePrices(spuId);
    return Number(row?.price) || undefined;
  }

  /**
   * What the customer paid last for each of these goods: for the style, and for the colour and size where
   * these have prices of their own.
   */
  async loadLastPrices(goods: readonly GoodsItem[]) {
    const idsOf = (some: GoodsItem[]) => [...new Set(some.map(({ spuID }) => spuID))].join();
    const bySku = idsOf(goods.filter(({ priceBySku }) => priceBySku));
    const byStyle = idsOf(goods.filter(({ priceBySku }) => !priceBySku));
    const [skus, styles] = await Promise.all([
      bySku ? this.loadLastSalePriceV2(bySku) : [],
      byStyle ? this.loadStylePrices(byStyle) : [],
    ]);
    const prices = new Map([
      ...skus.map((row) => [goodsKeyOf(row), row.price] as const),
      ...styles.map((row) => [String(row.tenantSpuId), row.price] as const),
    ]);
    return ({ key, spuID, priceBySku }: GoodsItem) =>
      Number(prices.get(priceBySku ? key : String(spuID))) || undefined;
  }

  async lastPriceOf(goodsItem: GoodsItem) {
    return (await this.loadLastPrices([goodsItem]))(goodsItem);
  }

  /**
   * What the customer gets for a returned piece, where he brings so many; also somebody whom nobody knows.
   * Nothing where it is what the goods cost now. They may be of a certain line.
   */
  async loadLastReturnPrice(
    spuId: Id,
    colorId?: Id,
    sizeId?: Id,
    num = 1,
    relBillDetId?: number,
  ): Promise<number | null> {
    const { customer, date, savedBill } = this.bill;
    const jsonParam = {
      id: savedBill?.id,
      shopId: stores.commonStore.shopId,
      tenantSpuId: spuId,
      colorId,
      sizeId,
      num,
      proDate: date,
      compId: customer?.id ?? 0,
      ...(relBillDetId && { relBillDetId }),
    };
    const { data } = await this.read(spuId, () => BillApiSvc.fetchReturnPrice({ jsonParam }));
    this.leavesExchangesOut = data?.offered === 0;
    const val = data?.val ?? '';
    return val === '' ? null : Number(val);
  }

  /** The last price and the return price of goods, asked for where the shop uses them. */
  pricesOf(goodsItem: GoodsItem) {
    const { enableLastPrice, minusPreferentialMoney } = stores.commonStore;
    const hasLastPrice = enableLastPrice && this.bill.customer;
    const { spuID, colorID, sizeID, lastPrice, returnPrice } = goodsItem;
    return Promise.all([
      lastPrice == null && hasLastPrice ? this.lastPriceOf(goodsItem) : lastPrice,
      returnPrice == null && minusPreferentialMoney
        ? this.loadLastReturnPrice(spuID, colorID, sizeID)
        : returnPrice,
    ]);
  }

  /** Marks the lines whose goods the customer bought before. */
  async loadGoodsRepFlags() {
    const { details: lines, detailItems, customer, originData, billType } = this.bill;
    if (!stores.commonStore.salesSecondsaleCheck || !lines.size) return;
    const groups = new Map<string, Sku & { num: number }>();
    for (const { goodsItem, num } of detailItems) {
      const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goodsItem;
      const group = groups.get(goodsItem.key) ?? { tenantSpuId, colorId, sizeId, num: 0 };
      groups.set(goodsItem.key, { ...group, num: plus(group.num, num) });
    }
    const details = [...groups.values()];
    if (!customer) {
      this.markLines(details.map((group) => ({ ...group, repFlag: 0 })));
      return;
    }
    const { main } = originData ?? {};
    const reply = await GoodsApi.fetchGoodRepFlag({
      jsonParam: {
        compId: customer.id,
        isPend: originData?.isPend ?? 0,
        bizType: billKind(billType).bizType ?? 1311,
        details,
        ...(main?.id && !main.isFromCopy && { billId: main.id }),
      },
    }).catch(() => undefined);
    if (reply && this.bill.customer?.id === customer.id) this.markLines(reply.data?.rows ?? []);
  }

  private markLines(rows: readonly (Sku & { repFlag: number })[]) {
    const flags = new Map(rows.map((row) => [goodsKeyOf(row), row.repFlag]));
    runInAction(() => {
      for (const line of this.bill.detailItems) {
        const repFlag = flags.get(line.goodsItem.key);
        if (repFlag !== undefined) line.updateGoods({ repFlag });
      }
    });
  }
}
