import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { changedLines } from '../../bill/changedLines';
import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { asSeen } from '../../core/saving/asSeen';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { GoodsApi, type StockMap } from '../../goods/GoodsApi';
import type { ApplySuccessData } from './applySuccess';
import { askBillApi } from './askBillApi';
import { followWishes, owed } from './askedNumbers';
import { ADDRESSED, type Answered, asRequisition, loadDemand } from './demand';

/** States of lines of which nothing more is wanted. */
const DONE = [2, 3];
const ALONE = 2;

const skuKey = ({ tenantSpuId, colorId, sizeId }: ShopBillLine) =>
  [tenantSpuId, colorId, sizeId].join('_');

interface Size {
  sizeId: number;
  name: string;
  stock: number;
  asked: number;
  deliver: number;
  isMore: boolean;
}

export interface TransferSection {
  tenantSpuId: number;
  /** Has the style's name, code and picture. */
  line: ShopBillLine;
  totalNum: number;
  totalInv: number;
  colors: { colorId: number; name: string; deliverN: number; isSelected: boolean }[];
  sizes: Size[];
  isOpen: boolean;
}

/** What is sent for one requisition, colour by colour and size by size. */
export class ApplyGoodsTransferStore {
  /** Undefined until it could be read. */
  invData?: StockMap = undefined;
  enableMultiSelectedColor = false;
  /** The chosen colours of each style. */
  selectedColorItems = observable.map<number, number[]>({}, { deep: false });
  /** What is to be sent, by style, colour and size. */
  deliverInv = observable.map<string, number>();
  unShowDetailsSPU = observable.set<number>();
  private readonly saveKey = new SaveKey();

  constructor(
    public data: Answered,
    readonly isMoveGoods = false,
    readonly chainUnitId?: number,
  ) {
    makeObservable(this, {
      data: observableRef,
      invData: observableRef,
      enableMultiSelectedColor: observable,
      totalDeliverNum: computed,
      sections: computed,
      selectColor: action,
      setMultiSelectedColor: action,
      toggleStyle: action,
      onValueChange: action,
      onValueChangeTo: action,
      onLongValueChange: action,
    });
    for (const [styleId, lines] of this.styles)
      this.selectedColorItems.set(styleId, [lines[0].colorId]);
    if (stores.commonStore.autoFillSalesDeliver) {
      for (const line of this.openLines) this.deliverInv.set(skuKey(line), owed(line));
    }
  }

  get openLines() {
    return (this.data.billDetails ?? []).filter(({ doneFlag }) => !DONE.includes(doneFlag ?? 0));
  }

  /** The open lines of each style. */
  private get styles() {
    const styles = new Map<number, ShopBillLine[]>();
    for (const line of this.openLines) {
      styles.set(line.tenantSpuId, [...(styles.get(line.tenantSpuId) ?? []), line]);
    }
    return styles;
  }

  get totalDeliverNum() {
    return plus(0, ...this.deliverInv.values());
  }

  private deliverOf = (line: ShopBillLine) => this.deliverInv.get(skuKey(line)) ?? 0;

  private stockOf = (line: ShopBillLine) => Number(this.invData?.[skuKey(line)]?.stockNum) || 0;

  private chosenLines(styleId: number) {
    const colors = this.selectedColorItems.get(styleId) ?? [];
    return (this.styles.get(styleId) ?? []).filter(({ colorId }) => colors.includes(colorId));
  }

  private sizesOf(styleId: number): Size[] {
    const sizes = new Map<number, ShopBillLine[]>();
    for (const line of this.chosenLines(styleId)) {
      sizes.set(line.sizeId, [...(sizes.get(line.sizeId) ?? []), line]);
    }
    return [...sizes]
      .sort(([a], [b]) => a - b)
      .map(([sizeId, lines]) => {
        const asked = plus(0, ...lines.map(owed));
        const deliver = plus(0, ...lines.map(this.deliverOf));
        const stock = plus(0, ...lines.map(this.stockOf));
        const name = String(lines[0].vxCaption?.sizeId ?? '');
        return { sizeId, name, stock, asked, deliver, isMore: deliver > asked };
      });
  }

  get sections(): TransferSection[] {
    return [...this.styles].map(([tenantSpuId, lines]) => {
      const chosen = this.selectedColorItems.get(tenantSpuId) ?? [];
      const colors = [...new Set(lines.map(({ colorId }) => colorId as number))];
      const isOpen = !this.unShowDetailsSPU.has(tenantSpuId);
      return {
        tenantSpuId,
        line: lines[0],
        totalNum: plus(0, ...lines.map(owed)),
        totalInv: plus(0, ...lines.map(this.stockOf)),
        colors: colors.map((colorId) => {
          const own = lines.filter((line) => line.colorId === colorId);
          return {
            colorId,
            name: String(own[0].vxCaption?.colorId ?? ''),
            deliverN: plus(0, ...own.map(this.deliverOf)),
            isSelected: chosen.includes(colorId),
          };
        }),
        sizes: isOpen ? this.sizesOf(tenantSpuId) : [],
        isOpen,
      };
    });
  }

  /** The stock is read beside the work; until it is there it counts as 0. */
  async loadInv() {
    const styleIds = [...this.styles.keys()];
    if (!styleIds.length) return;
    const stock = await GoodsApi.fetchGoodsInventory(styleIds);
    runInAction(() => {
      this.invData = stock;
    });
  }

  setMultiSelectedColor(isOn: boolean) {
    this.enableMultiSelectedColor = isOn;
    if (isOn) return;
    for (const [styleId, colors] of this.selectedColorItems) {
      this.selectedColorItems.set(styleId, colors.slice(0, 1));
    }
  }

  /** One colour at a time, or several whose sizes are then filled together. One stays chosen. */
  selectColor(styleId: number, colorId: number) {
    const chosen = this.selectedColorItems.get(styleId) ?? [];
    if (!this.enableMultiSelectedColor) {
      this.selectedColorItems.set(styleId, [colorId]);
      return;
    }
    const others = chosen.filter((one) => one !== colorId);
    const next = chosen.includes(colorId) ? others : [...chosen, colorId];
    if (next.length) this.selectedColorItems.set(styleId, next);
  }

  toggleStyle(styleId: number) {
    if (!this.unShowDetailsSPU.delete(styleId)) this.unShowDetailsSPU.add(styleId);
  }

  /** The lines that a control changes: one size, or all, in each chosen colour. */
  private linesFor(styleId: number, sizeId?: number) {
    const lines = this.chosenLines(styleId);
    return sizeId === undefined ? lines : lines.filter((line) => line.sizeId === sizeId);
  }

  onValueChange(styleId: number, step: number, sizeId?: number) {
    for (const line of this.linesFor(styleId, sizeId)) {
      this.deliverInv.set(skuKey(line), Math.max(0, plus(this.deliverOf(line), step)));
    }
  }

  onValueChangeTo(styleId: number, value: number, sizeId?: number) {
    if (!(value >= 0)) return;
    for (const line of this.linesFor(styleId, sizeId)) this.deliverInv.set(skuKey(line), value);
  }

  onLongValueChange(styleId: number, value: number, sizeId?: number) {
    for (const line of this.linesFor(styleId, sizeId)) {
      this.deliverInv.set(skuKey(line), value > 0 ? owed(line) : 0);
    }
  }

  /** What is asked before the goods go out: the requisition is over then. */
  checkMoveNum(confirm: (question: string) => Promise<boolean>) {
    if (!this.totalDeliverNum) return Promise.reject(new Error(t('nonBillCantSave')));
    const isLess = this.openLines.some((line) => this.deliverOf(line) < owed(line));
    const isMore = this.openLines.some((line) => this.deliverOf(line) > owed(line));
    const question: TextKey = isLess
      ? isMore
        ? 'difNumAutoFinish'
        : 'smallNumAutoFinish'
      : isMore
        ? 'moreNumAutoFinish'
        : 'transBillAutoFinish';
    return confirm(t(question));
  }

  private get sentLines() {
    return this.openLines.filter((line) => this.deliverOf(line) > 0);
  }

  formData() {
    const { userId: deliver, shopId } = stores.userStore.user ?? {};
    return {
      askBillIds: [this.data.id],
      seen: [{ id: this.data.id, ver: this.data.ver }],
      main: { ownerId: deliver, deliver, shopId, bizDate: DateUtl.currentDate(), srcType: ALONE },
      details: this.sentLines.map((line) => ({
        otherShopId: this.data.shopId,
        tenantSpuId: line.tenantSpuId,
        colorId: line.colorId,
        sizeId: line.sizeId,
        num: this.deliverOf(line),
      })),
    };
  }

  moveGoodsFormData() {
    const { id, ver } = this.data;
    return {
      id,
      ver,
      chainUnitId: this.chainUnitId,
      details: this.sentLines.map((line) => ({
        spuId: line.tenantSpuId,
        colorId: line.colorId,
        sizeId: line.sizeId,
        actualMoveNum: this.deliverOf(line),
        actualRem: '',
      })),
    };
  }

  private async readAnew(): Promise<Answered> {
    const { isMoveGoods, chainUnitId } = this;
    const { id } = this.data;
    if (isMoveGoods) return asRequisition(await loadDemand(id, ADDRESSED, chainUnitId));
    return (await askBillApi.loadApplyGoodsDetails({ wrapper: true, jsonParam: { id } })).data;
  }

  private async renew() {
    const { openLines: before } = this;
    const now = await this.readAnew();
    runInAction(() => {
      this.data = now;
      followWishes(this.deliverInv, before, this.openLines, skuKey);
    });
    return changedLines(before, this.openLines);
  }

  async commit(): Promise<ApplySuccessData> {
    const { isMoveGoods, totalDeliverNum: totalNum } = this;
    const send = (hashKey: string) =>
      isMoveGoods
        ? askBillApi.convertMoveGoodsToChainTransfer({
            jsonParam: { ...this.moveGoodsFormData(), hashKey },
          })
        : askBillApi.applyGoodsToMove({ jsonParam: { ...this.formData(), hashKey } });
    await asSeen(
      () => this.saveKey.save(send),
      () => this.renew(),
    );
    EventBus.emit(EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
    return { shopName: this.data.vxCaption?.shopId, totalNum };
  }
}
