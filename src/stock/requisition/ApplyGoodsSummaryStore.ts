import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { changedLines } from '../../bill/changedLines';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { askBillApi } from './askBillApi';
import { followWishes, owed } from './askedNumbers';
import type { AskedLine, RequisitionSum } from './Requisition';

const TOGETHER = 4;

type Sku = Pick<AskedLine, 'tenantSpuId' | 'colorId' | 'sizeId'>;

const skuKey = ({ tenantSpuId, colorId, sizeId }: Sku) => [tenantSpuId, colorId, sizeId].join('_');

const lineKey = (line: AskedLine) => `${line.shopId}_${skuKey(line)}`;

interface ShopItem {
  key: string;
  shopName: string;
  stock: number;
  asked: number;
  deliver: number;
  isMore: boolean;
}

interface SummarySku {
  key: string;
  title: string;
  currentShopInv: number;
  /** Whoever answers several for the first time is shown here how. */
  showGuide: boolean;
  shops: ShopItem[];
}

export interface SummarySection {
  spuId: number;
  /** Has the style's name, code and picture. */
  line: AskedLine;
  applyNum: number;
  skus: SummarySku[];
}

/** What several shops want, answered together. */
export class ApplyGoodsSummaryStore {
  /** What is to be sent, by shop, style, colour and size. */
  deliverInv = observable.map<string, number>();
  private readonly saveKey = new SaveKey();

  constructor(public data: Partial<RequisitionSum> = {}) {
    makeObservable<this, 'stocks'>(this, {
      data: observableRef,
      stocks: computed,
      totalNum: computed,
      sections: computed,
      onSummaryValueChange: action,
      onSummaryValueChangeTo: action,
      onSummaryLongValueChange: action,
    });
  }

  private get stocks() {
    const { stocks = [] } = this.data;
    return new Map(stocks.map((stock) => [`${stock.invId}_${skuKey(stock)}`, stock.stockNum]));
  }

  get details() {
    return this.data.details ?? [];
  }

  get totalNum() {
    return plus(0, ...this.deliverInv.values());
  }

  private stockOf = (shopId: number, line: AskedLine) =>
    this.stocks.get(`${shopId}_${skuKey(line)}`) ?? 0;

  get sections(): SummarySection[] {
    const { shopId } = stores.commonStore;
    const sections = new Map<number, SummarySection>();
    for (const line of this.details) {
      const { tenantSpuId: spuId, vxCaption = {} } = line;
      const section: SummarySection = sections.get(spuId) ?? { spuId, line, applyNum: 0, skus: [] };
      sections.set(spuId, section);
      const asked = owed(line);
      section.applyNum = plus(section.applyNum, asked);
      const key = skuKey(line);
      let sku = section.skus.find((one) => one.key === key);
      if (!sku) {
        const title = [vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join('/');
        const showGuide = sections.size === 1 && !section.skus.length;
        sku = { key, title, currentShopInv: this.stockOf(shopId, line), showGuide, shops: [] };
        section.skus.push(sku);
      }
      const deliver = this.deliverInv.get(lineKey(line)) ?? 0;
      sku.shops.push({
        key: lineKey(line),
        shopName: String(vxCaption.shopId ?? ''),
        asked,
        deliver,
        stock: this.stockOf(line.shopId, line),
        isMore: deliver > asked,
      });
    }
    return [...sections.values()];
  }

  /** One line, or all of a style. */
  private linesFor(key?: string, spuId?: number) {
    return this.details.filter((line) =>
      key ? lineKey(line) === key : line.tenantSpuId === spuId,
    );
  }

  onSummaryValueChangeTo(value: number, key?: string, spuId?: number) {
    if (!(value >= 0)) return;
    for (const line of this.linesFor(key, spuId)) this.deliverInv.set(lineKey(line), value);
  }

  onSummaryValueChange(step: number, key?: string, spuId?: number) {
    for (const line of this.linesFor(key, spuId)) {
      const now = this.deliverInv.get(lineKey(line)) ?? 0;
      this.deliverInv.set(lineKey(line), Math.max(0, plus(now, step)));
    }
  }

  onSummaryLongValueChange(value: number, key?: string, spuId?: number) {
    for (const line of this.linesFor(key, spuId)) {
      this.deliverInv.set(lineKey(line), value > 0 ? owed(line) : 0);
    }
  }

  formData() {
    const { userId: deliver, shopId } = stores.userStore.user ?? {};
    return {
      askBillIds: this.data.askBillIds,
      seen: this.data.seen,
      main: {
        ownerId: deliver,
        deliver,
        shopId,
        srcType: TOGETHER,
        bizDate: DateUtl.currentDate(),
      },
      details: this.details.flatMap((line) => {
        const num = this.deliverInv.get(lineKey(line)) ?? 0;
        const { shopId: otherShopId, tenantSpuId, colorId, sizeId } = line;
        return num > 0 ? [{ num, otherShopId, tenantSpuId, colorId, sizeId }] : [];
      }),
    };
  }

  private async renew() {
    const { askBillIds } = this.data;
    const { data } = await askBillApi.loadApplyGoodsSummary({ jsonParam: { askBillIds } });
    const { details: before } = this;
    runInAction(() => {
      this.data = data;
      followWishes(this.deliverInv, before, this.details, lineKey);
    });
    return changedLines(before, this.details);
  }

  async commit() {
    const { totalNum } = this;
    if (!totalNum) throw new Error(t('nonBillCantSave'));
    const send = (hashKey: string) =>
      askBillApi.applyGoodsToMove({ jsonParam: { ...this.formData(), hashKey } });
    await asSeen(
      () => this.saveKey.save(send),
      () => this.renew(),
    );
    EventBus.emit(EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
    return { totalNum };
  }
}
