import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { goodsKeyOf } from '../../bill/editor/styleMap';
import { isGiftLine } from '../../bill/giftLine';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { roundNum } from '../../core/numbers/roundNum';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { GoodsItem } from '../../db/GoodsItem';
import { scannedGoods } from '../../devices/scannedGoods';
import { GoodsApi } from '../../goods/GoodsApi';
import type { OrderLine } from './OrderDetailsStore';

const DELETED = -1;

/** Goods come in from a supplier, or go out to a customer. */
export type Direction = 'in' | 'out';

const WORDS: Record<
  Direction,
  Record<'missing' | 'tooMany' | 'added' | 'now' | 'open', TextKey>
> = {
  in: {
    missing: 'notInThisBill',
    tooMany: 'exceededMaximumNumOfWarehousing',
    added: 'addOneInStock',
    now: 'currentInStockNum',
    open: 'notInStockNum',
  },
  out: {
    missing: 'notInThisOrder',
    tooMany: 'exceededMaximumNumberOfShipments',
    added: 'addOneDeliver',
    now: 'currentDeliverNum',
    open: 'notDeliveryNumber',
  },
};

type Goods = Pick<OrderLine, 'tenantSpuId' | 'colorId' | 'sizeId' | 'typeId'>;

/** Goods that are given away are counted apart from the same goods that are sold. */
export const countKeyOf = (line: Goods) => goodsKeyOf(line) + (isGiftLine(line) ? '_gift' : '');

export const openNum = ({ num, deliverNum }: Pick<OrderLine, 'num' | 'deliverNum'>) =>
  Math.max(0, minus(num, deliverNum));

type Skus = Map<string, OrderLine>;

export type DeliveryRow =
  | { type: 'header'; data: { spuId: string }; key: string }
  | { type: 'details'; data: { spuId: string; key: string }; key: string };

/** Spreads counts over an order's lines: earlier ones first, and none beyond what is still to come. */
export function spreadOverLines(lines: readonly OrderLine[], countOf: (key: string) => number) {
  const placed = new Map<string, number>();
  return lines.map((line) => {
    const key = countKeyOf(line);
    const before = placed.get(key) ?? 0;
    const share = Math.max(0, Math.min(minus(countOf(key), before), openNum(line)));
    placed.set(key, plus(before, share));
    return { line, share };
  });
}

/**
 * What of an order moves now, style by style, in colours and sizes. It serves goods that arrive as well
 * as goods that go out.
 */
export class DeliveryCounts {
  /** Somebody has counted, and would have to do it again. */
  hasCounted = false;
  /** The order's lines. Goods that the shop has deleted can't move and count nowhere. */
  lines: OrderLine[] = [];
  readonly deliverNumMap = observable.map<string, Map<string, number>>();
  readonly deliverExpandSPUs = observable.map<string, string>();
  /** By style the colour whose sizes are in sight. */
  readonly deliverSelColors = observable.map<string, Map<string, string>>();
  readonly inventoryMap = observable.map<string, GoodsItem['stockNum']>();

  constructor(private readonly direction: Direction) {
    makeAutoObservable<DeliveryCounts, 'direction'>(this, {
      direction: false,
      lines: observableRef,
      deliverNumMap: false,
      deliverExpandSPUs: false,
      deliverSelColors: false,
      inventoryMap: false,
    });
  }

  /** What is still to come, by style and there by colour and size. */
  get orgSPUsMap() {
    const styles = new Map<string, Skus>();
    for (const line of this.lines) {
      if (openNum(line) <= 0) continue;
      const spuId = String(line.tenantSpuId);
      const skus: Skus = styles.get(spuId) ?? new Map();
      const key = countKeyOf(line);
      const former = skus.get(key);
      const num = plus(line.num, former?.num ?? 0);
      const deliverNum = plus(line.deliverNum, former?.deliverNum ?? 0);
      skus.set(key, { ...(former ?? line), num, deliverNum });
      styles.set(spuId, skus);
    }
    return styles;
  }

  get allRows(): DeliveryRow[] {
    return Array.from(this.orgSPUsMap, ([spuId, skus]): DeliveryRow[] => {
      const bySize = new Map(
        Array.from(skus, ([key, sku]) => [`${sku.sizeId} ${isGiftLine(sku)}`, key]),
      );
      return [
        { type: 'header', data: { spuId }, key: spuId },
        ...Array.from(bySize.values(), (key) => ({
          type: 'details' as const,
          data: { spuId, key },
          key,
        })),
      ];
    }).flat();
  }

  /** The rows in sight: sizes only of styles that are unfolded, in the chosen colour. */
  get visibleRows() {
    return this.allRows.filter(
      (row) => row.type === 'header' || this.skuOf(row.data) !== undefined,
    );
  }

  /** The size of a row in the chosen colour; nothing where that colour doesn't have it. */
  skuOf({ spuId, key }: { spuId: string; key: string }): OrderLine | undefined {
    if (!this.deliverExpandSPUs.has(spuId)) return undefined;
    const skus = this.orgSPUsMap.get(spuId);
    const row = skus?.get(key);
    const colors = this.deliverSelColors.get(spuId);
    return [...(skus?.values() ?? [])].find(
      (sku) =>
        row &&
        sku.sizeId === row.sizeId &&
        isGiftLine(sku) === isGiftLine(row) &&
        colors?.has(String(sku.colorId)),
    );
  }

  get totalDeliveryNum() {
    const counts = [...this.deliverNumMap.values()].flatMap((skus) => [...skus.values()]);
    return roundNum(plus(0, ...counts));
  }

  countOf(key: string) {
    return this.deliverNumMap.get(key.slice(0, key.indexOf('_')))?.get(key) ?? 0;
  }

  /** How many of a style, or of one colour of it, move now. */
  countOfStyle(spuId: string, colorId?: number) {
    const skus = [...(this.orgSPUsMap.get(spuId) ?? [])];
    const own = skus.filter(([, sku]) => colorId === undefined || sku.colorId === colorId);
    return plus(0, ...own.map(([key]) => this.countOf(key)));
  }

  /** What of a colour and size can move now: no more than the shop has, where it may not owe any. */
  limitOf(sku: OrderLine) {
    return this.mayExceedStock ? openNum(sku) : this.numInStock(sku);
  }

  private numInStock(sku: OrderLine) {
    const open = openNum(sku);
    if (sku.servFlag === 1) return open;
    const key = goodsKeyOf(sku);
    const stock = this.inventoryMap.get(key);
    if (stock === undefined) return open;
    const own = countKeyOf(sku);
    const others = [key, `${key}_gift`].filter((other) => other !== own);
    const taken = plus(0, ...others.map((other) => this.countOf(other)));
    return Math.max(0, Math.min(open, minus(stock, taken)));
  }

  private get mayExceedStock() {
    return this.direction === 'in' || !stores.commonStore.checksStock;
  }

  get shares() {
    return spreadOverLines(this.lines, (key) => this.countOf(key));
  }

  // --- Changes

  private takeLines(details: readonly OrderLine[]) {
    this.lines = details.filter(({ shopSpuFlag }) => shopSpuFlag !== DELETED);
    for (const line of this.direction === 'out' ? details : []) {
      this.inventoryMap.set(goodsKeyOf(line), line.invNum);
    }
  }

  /** The order is another one by now. What was counted stays, as far as it can still move. */
  renew(details: readonly OrderLine[]) {
    this.takeLines(details);
    for (const [spuId, counts] of this.deliverNumMap) {
      const skus = this.orgSPUsMap.get(spuId);
      const left = [...counts].flatMap(([key, num]) => {
        const sku = skus?.get(key);
        return sku ? [[key, Math.min(num, this.limitOf(sku))] as const] : [];
      });
      this.deliverNumMap.set(spuId, new Map(left));
    }
  }

  /** Begins with what the shop has of it, or with all that is open where it `keepsStock` of nothing. */
  load(details: readonly OrderLine[], keepsStock = false) {
    this.takeLines(details);
    this.deliverNumMap.clear();
    this.deliverExpandSPUs.clear();
    this.deliverSelColors.clear();
    this.hasCounted = false;
    if (!stores.commonStore.autoFillSalesDeliver) return;
    for (const [spuId, skus] of this.orgSPUsMap) {
      for (const sku of skus.values()) {
        this.write(sku, keepsStock ? this.numInStock(sku) : this.limitOf(sku));
      }
      this.toggle(spuId);
    }
    this.hasCounted = false;
  }

  /** What was counted before, within what is still open. */
  resume(lines: readonly (Goods & Pick<OrderLine, 'num'>)[]) {
    const counted = new Map<string, number>();
    for (const line of lines) {
      const key = countKeyOf(line);
      counted.set(key, plus(counted.get(key) ?? 0, line.num));
    }
    this.deliverNumMap.clear();
    for (const skus of this.orgSPUsMap.values()) {
      for (const [key, sku] of skus) {
        this.write(sku, Math.min(counted.get(key) ?? 0, this.limitOf(sku)));
      }
    }
  }

  /** Everything that is still to come of a style, or nothing. */
  fill(spuId: string, isAll = true) {
    const skus = this.orgSPUsMap.get(spuId) ?? new Map<string, OrderLine>();
    this.deliverNumMap.set(spuId, new Map());
    for (const sku of isAll ? skus.values() : []) this.write(sku, this.limitOf(sku));
    this.hasCounted = true;
  }

  /** The same for the whole order. */
  fillAll(isAll = true) {
    for (const spuId of this.orgSPUsMap.keys()) this.fill(spuId, isAll);
  }

  toggle(spuId: string) {
    if (this.deliverExpandSPUs.delete(spuId)) return;
    this.deliverExpandSPUs.set(spuId, spuId);
    const [first] = this.orgSPUsMap.get(spuId)?.values() ?? [];
    if (first && !this.deliverSelColors.get(spuId)?.size) this.selectColor(spuId, first.colorId);
  }

  selectColor(spuId: string, colorId: number) {
    const id = String(colorId);
    this.deliverSelColors.set(spuId, new Map([[id, id]]));
    this.deliverExpandSPUs.set(spuId, spuId);
  }

  /** Refuses more than is still to come, and more than can leave the shop. */
  setNum(sku: OrderLine, num: number) {
    this.check(sku, num);
    this.write(sku, Math.max(0, num));
  }

  private check(sku: OrderLine, num: number) {
    if (num > openNum(sku)) throw new Error(t(WORDS[this.direction].tooMany));
    if (num <= this.limitOf(sku)) return;
    const stock = this.inventoryMap.get(goodsKeyOf(sku)) ?? 0;
    const figures = [
      captioned(t('storageDelivery'), stock, ':'),
      captioned(t('notDeliveryNumber'), openNum(sku), ':'),
    ];
    throw new Error(`${t('stockNumNotEnough')}\n${figures.join(' ')}`);
  }

  private write(sku: OrderLine, num: number) {
    const spuId = String(sku.tenantSpuId);
    // The style's other colours and sizes keep their counts.
    const counts = new Map(this.deliverNumMap.get(spuId));
    this.deliverNumMap.set(spuId, counts.set(countKeyOf(sku), num));
    this.hasCounted = true;
  }

  /** Counts one scanned piece, and says what to show; what can't be counted is an error. */
  async addDeliverNumByBarCode(code: string): Promise<string> {
    const item = await scannedGoods.find(code);
    if (!item) throw new Error(t('unknownBarcode', { code }));
    const { colorName = '', sizeName = '' } = item;
    const label = `${t('dress_code')}[${item.code}][${colorName}][${sizeName}]`;
    const sku = this.orgSPUsMap.get(String(item.spuID))?.get(item.key);
    const words = WORDS[this.direction];
    if (!sku) throw new Error(`${label}\n${t(words.missing)}`);
    const num = plus(this.countOf(item.key), 1);
    try {
      this.check(sku, num);
    } catch (error) {
      throw new Error(`${label}\n${(error as Error).message}`);
    }
    runInAction(() => {
      this.write(sku, num);
      this.selectColor(String(sku.tenantSpuId), sku.colorId);
    });
    const sums = [captioned(t(words.now), num, ':'), captioned(t(words.open), openNum(sku), ':')];
    return [label, t(words.added), sums.join(' ')].join('\n');
  }

  async loadInventory() {
    const ids = [...this.orgSPUsMap.keys()].map(Number);
    if (!ids.length) return;
    const stock = await GoodsApi.fetchGoodsInventory(ids);
    runInAction(() => {
      for (const [key, sku] of Object.entries(stock)) this.inventoryMap.set(key, sku?.stockNum);
    });
  }
}
