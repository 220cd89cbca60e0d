import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../../core/AppStorage';
import { plus } from '../../../core/numbers/DecimalMath';
import { DictSvc } from '../../../db/DictSvc';
import type { AddedLine, BillEditStore, StockRow } from './BillStoreContext';
import type { KitGoods } from './KitGoods';

/** A colour or size of the style. */
export interface SpecItem {
  codeValue: number;
  codeName: string;
}

/** How the last style was entered. The next one has a colour for each number again. */
const SEVERAL_COLORS = 'chainAskGoodsIsMultiple';

/** How many of each colour and size of one style go onto the bill. */
export class BillGroupGoodsAddStore {
  colors: readonly SpecItem[] = [];
  sizes: readonly SpecItem[] = [];
  readonly selectedColors = observable.map<string, true>();
  readonly details = observable.map<string, AddedLine>({}, { deep: false });
  enableMultiSelectColor = false;
  private handingOver?: Promise<void>;

  constructor(
    readonly editStore: BillEditStore,
    readonly goodsItem: KitGoods,
    typed: readonly AddedLine[] = [],
  ) {
    for (const line of typed) {
      this.details.set(`${line.colorId}_${line.sizeId}`, line);
      this.selectedColors.replace([[line.colorId, true]]);
    }
    makeObservable(this, {
      colors: observableRef,
      sizes: observableRef,
      enableMultiSelectColor: observable,
      totalNum: computed,
      inventory: computed,
      colorToggle: action,
      setMultiSelectColor: action,
      changeNum: action,
      restoreNums: action,
      stepNum: action,
      clear: action,
    });
  }

  get spuId() {
    return String(this.goodsItem.tenantSpuId);
  }

  get selectedColorCodes(): string[] {
    return [...this.selectedColors.keys()];
  }

  get inventory(): readonly StockRow[] {
    return this.editStore.inventory.get(this.spuId) ?? [];
  }

  get totalNum() {
    return plus(0, ...[...this.details.values()].map(({ num }) => num));
  }

  async initSetup() {
    await this.loadColorSize();
    await this.editStore.updateInventoryWithSpuIds([this.spuId]);
  }

  /** In the shop's own words; goods of others bring theirs. */
  protected async readColorSize(): Promise<[colors: SpecItem[], sizes: SpecItem[]]> {
    const { colorIDs = '', sizeIDs = '' } = this.goodsItem;
    return Promise.all([DictSvc.getAllColorItems(colorIDs), DictSvc.getAllSizeItems(sizeIDs)]);
  }

  async loadColorSize() {
    const [colors, sizes] = await this.readColorSize();
    runInAction(() => {
      this.colors = colors;
      if (colors.length === 1) this.selectedColors.set(String(colors[0].codeValue), true);
      this.sizes = sizes;
    });
  }

  calInvNum(
    colorCodes: readonly string[] = [],
    stockRows: readonly StockRow[] = [],
    { codeValue }: SpecItem,
  ) {
    const own = stockRows.filter(({ invKey }) => {
      const [, color, size] = invKey.split('_');
      return size === String(codeValue) && colorCodes.includes(color);
    });
    return plus(0, ...own.map(({ stockNum }) => stockNum));
  }

  calSizeSelNum({
    colorCodes = [],
    sizeItem,
  }: {
    colorCodes?: readonly string[];
    sizeItem: SpecItem;
  }) {
    const own = [...this.details.values()].filter(
      ({ colorId, sizeId }) =>
        sizeId === String(sizeItem.codeValue) && colorCodes.includes(colorId),
    );
    return plus(0, ...own.map(({ num }) => num));
  }

  /** One colour at a time stays chosen; of several each is tapped on and off. */
  colorToggle({ codeValue }: SpecItem) {
    const code = String(codeValue);
    if (!this.enableMultiSelectColor) this.selectedColors.clear();
    if (!this.selectedColors.delete(code)) this.selectedColors.set(code, true);
  }

  setMultiSelectColor(isOn: boolean) {
    this.enableMultiSelectColor = isOn;
    if (!isOn)
      for (const code of this.selectedColorCodes.slice(1)) this.selectedColors.delete(code);
  }

  /** Each chosen colour gets this number in the size. */
  changeNum({ codeValue }: SpecItem, num: number) {
    for (const colorId of this.selectedColorCodes) this.setNum(colorId, String(codeValue), num);
  }

  /** Nothing stays typed: each has what it had before. */
  restoreNums({ codeValue }: SpecItem, nums: readonly (number | undefined)[]) {
    for (const [index, colorId] of this.selectedColorCodes.entries()) {
      this.setNum(colorId, String(codeValue), nums[index] ?? 0);
    }
  }

  stepNum({ codeValue }: SpecItem, step: number) {
    const sizeId = String(codeValue);
    for (const colorId of this.selectedColorCodes) {
      const { num = 0 } = this.details.get(`${colorId}_${sizeId}`) ?? {};
      this.setNum(colorId, sizeId, plus(num, step));
    }
  }

  private setNum(colorId: string, sizeId: string, num: number) {
    const key = `${colorId}_${sizeId}`;
    if (num > 0) this.details.set(key, { spuId: this.spuId, colorId, sizeId, num });
    else this.details.delete(key);
  }

  /** Pressed again while the goods are on their way to the bill, it is the same. */
  commit() {
    this.handingOver ??= this.handOver().finally(() => {
      this.handingOver = undefined;
    });
    return this.handingOver;
  }

  private async handOver() {
    await AppStorage.save({ key: SEVERAL_COLORS, data: this.enableMultiSelectColor });
    await this.editStore.addDetails([...this.details.values()]);
  }

  clear() {
    this.selectedColors.clear();
    this.details.clear();
  }
}
