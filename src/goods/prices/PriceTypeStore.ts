import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { againLater } from '../../core/loading/loadAgain';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DictType } from '../../db/DictType';
import { cancelled } from '../../net/cancelled';
import { GoodsPropsAdjustApi, type MallPriceMap } from '../props/GoodsPropsAdjustApi';

declare module '../../core/stores' {
  interface Stores {
    priceTypeStore: PriceTypeStore;
  }
}

export interface PriceType {
  id: number;
  ver?: number;
  unitId: number;
  /** 1 to 5: the goods' field is "stdprice" and this number; 0 for the purchase price. */
  codeValue: number;
  codeName: string;
  typeId: number;
  /** 1 while in use. */
  flag: number;
  /** JSON text of the rule by which the price is worked out. */
  props?: string;
  showOrder?: number;
  parentCode?: number;
  bizCode?: string;
  rootId?: number;
  classId?: number;
  isDefault?: boolean;
}

const mallPrice = ({ localPriceTypeId = 0, percentage, addition, pricedec }: MallPriceMap) => ({
  localPriceTypeId,
  percentage: percentage ?? 1,
  addition: addition ?? 0,
  pricedec: pricedec ?? 0,
});

/** The prices at which the shop sells, and the one at which it buys. */
export class PriceTypeStore {
  readonly rootStore = stores;
  selectedItem?: PriceType = undefined;
  mallPriceItem: Required<MallPriceMap> = mallPrice({});

  private rows?: PriceType[] = undefined;
  private running?: Promise<void> = undefined;
  private newestLoad = 0;
  private readonly mallPriceKey = new SaveKey();

  constructor() {
    makeAutoObservable<PriceTypeStore, 'rows' | 'running' | 'newestLoad' | 'mallPriceKey'>(
      this,
      {
        rootStore: false,
        selectedItem: observableRef,
        mallPriceItem: observableRef,
        rows: observableRef,
        running: false,
        newestLoad: false,
        mallPriceKey: false,
        isDefaultPriceType: false,
      },
      { autoBind: true },
    );
  }

  /** All rows with the purchase price; absent until they were loaded. */
  get priceItems(): PriceType[] | undefined {
    if (!this.rows) return undefined;
    if (this.rows.some((item) => item.codeValue === 0)) return this.rows;
    const purchasePrice: PriceType = {
      id: 0,
      unitId: Number(stores.commonStore.unitId),
      codeValue: 0,
      codeName: t('purchasePrice'),
      typeId: DictType.priceType,
      flag: 1,
    };
    return [purchasePrice, ...this.rows];
  }

  /** The price types, stopped ones too. */
  get priceList(): PriceType[] {
    return (this.rows ?? [])
      .filter((item) => item.codeValue !== 0)
      .map((item) => ({ ...item, isDefault: this.isDefaultPriceType(item.codeValue) }));
  }

  get availablePriceList(): PriceType[] {
    return this.priceList.filter((item) => item.flag === 1);
  }

  select(priceType: PriceType) {
    this.selectedItem = priceType;
  }

  isDefaultPriceType(codeValue: number | string) {
    return String(codeValue) === String(stores.commonStore.defaultPriceType);
  }

  /** Never rejects: a failure is shown when a callback waits for the list, and the lists stay. */
  async getPriceItems(callback?: () => void) {
    try {
      await this.refresh();
    } catch (error) {
      if (callback) showError(error);
      return;
    }
    callback?.();
  }

  /** Without an answer the mapping known so far stays. */
  async getMallPriceItem() {
    const isSameSession = captureSession();
    const { data } = await GoodsPropsAdjustApi.loadNewMallPrice();
    if (isSameSession()) this.setMallPrice(data);
  }

  async saveMallPrice(map: MallPriceMap) {
    const isSameSession = captureSession();
    const response = await this.mallPriceKey.save((hashKey, id) =>
      GoodsPropsAdjustApi.saveNewMallPrice({ ...map, ...(id && { id }) }, hashKey),
    );
    if (isSameSession()) this.setMallPrice(map);
    return response;
  }

  endSession() {
    this.rows = undefined;
    this.running = undefined;
    this.selectedItem = undefined;
    this.mallPriceItem = mallPrice({});
  }

  private setMallPrice(map: MallPriceMap) {
    this.mallPriceItem = mallPrice(map);
  }

  private refresh(): Promise<void> {
    this.newestLoad += 1;
    this.running = this.load(this.newestLoad);
    return this.running;
  }

  private async load(number: number): Promise<void> {
    const isSameSession = captureSession();
    const { unitId } = stores.commonStore;
    const cache = { key: `priceTypes-${unitId}` };
    let rows: PriceType[];
    try {
      const { data } = await GoodsPropsAdjustApi.loadPriceList({
        jsonParam: { typeId: DictType.priceType, unitId },
      });
      rows = data.rows ?? [];
      AppStorage.save({ ...cache, data: rows }).catch(() => undefined);
    } catch (error) {
      againLater(this.refresh, error);
      if (this.rows) throw error;
      rows = await AppStorage.load<PriceType[]>(cache).catch(() => {
        throw error;
      });
    }
    if (!isSameSession()) throw cancelled();
    // What was asked for later may know of a change that this answer doesn't.
    if (number !== this.newestLoad) return this.running;
    runInAction(() => {
      this.rows = rows;
    });
  }
}
