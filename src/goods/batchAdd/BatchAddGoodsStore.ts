import { autorun, makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { plus, times } from '../../core/numbers/DecimalMath';
import { stepped } from '../../core/numbers/stepped';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { ALREADY_SAVED } from '../../net/alreadySaved';
import type { KZError, Refused } from '../../net/KZError';
import { operation } from '../../net/operation';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import type { RowValue } from '../editor/goodsProperties';
import { GoodsPictures } from '../editor/images/GoodsPictures';
import { GoodsApi } from '../GoodsApi';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import { BatchAddConflicts } from './BatchAddConflicts';
import { BatchAddPrices } from './BatchAddPrices';
import {
  dictProps,
  extraProps,
  type PropRecord,
  shouldCalcPriceKeys,
  stockKey,
} from './batchAddProps';
import { batchForm } from './batchForm';

export interface SkuRow {
  uniqueId: string;
  spec1: ChosenSpec;
  spec2: ChosenSpec;
  /** It is the first size of its colour. */
  showSpec1Name: boolean;
  isLast: boolean;
}

export type BatchRow = { type: 'header' | 'footer'; item: string } | { type: 'cell'; item: SkuRow };

interface BatchUIConfig {
  /** New goods have one colour and one size at once. */
  showDefaultSpec: boolean;
  showBarcode: boolean;
  showProps: boolean;
}

const CONFIG = 'batch_add_goods_ui_config';
const STASH_DELAY_MS = 300;
const SAVE_TIMEOUT_MS = 60_000;
const TO_BILL = 'isToBill';
const SHARED = 'isMultipleShopAsyncGood';

const createBatch = operation<{ ids?: string }>('vx-dres-spu-createBatch', {
  timeout: SAVE_TIMEOUT_MS,
});

const stored = <Kept>(key: string) => AppStorage.load<Kept>({ key }).catch(() => undefined);

type ById<Value> = Record<string, Value>;

/** The page as the device keeps it. */
interface BatchDraft {
  commonProfit: ById<{ key: string; profitPersent: number }>;
  commonProps: ById<PropRecord>;
  goodsImages: ById<string | undefined>;
  goodsItems: ById<ById<PropRecord>>;
  inventoryMap: ById<ById<number>>;
  barcodes: ById<ById<string>>;
  spec1: ById<ChosenSpec[]>;
  spec2: ById<ChosenSpec[]>;
  sent: string[][];
}

const objectOf = <Value>(map: Iterable<readonly [string, Value]>): ById<Value> =>
  Object.fromEntries(map);

/** Several new goods, from their first letter to the one save that makes them all. */
export class BatchAddGoodsStore {
  filterConflictGoodsMode = false;
  readonly commonProps = observable.map<string, PropRecord>({}, { deep: false });
  readonly commonProfit = observable.map<string, { key: string; profitPersent: number }>();
  /** The properties of each goods, in the order in which the goods were added. */
  readonly goodsItems = observable.map<string, Map<string, PropRecord>>({}, { deep: false });
  readonly inventoryMap = observable.map<string, Map<string, number>>({}, { deep: false });
  readonly barcodes = observable.map<string, Map<string, string>>({}, { deep: false });
  readonly spec1 = observable.map<string, ChosenSpec[]>({}, { deep: false });
  readonly spec2 = observable.map<string, ChosenSpec[]>({}, { deep: false });
  readonly pictures = observable.map<string, GoodsPictures>({}, { deep: false });
  uiConfig: BatchUIConfig = { showDefaultSpec: false, showBarcode: true, showProps: true };

  readonly conflicts: BatchAddConflicts;
  readonly prices: BatchAddPrices;
  private shownConflicts: string[] = [];
  private readonly saveKey = new SaveKey('batch of goods');
  /** The goods that went out with each try since the last answer. */
  private sent: string[][] = [];
  private readonly stashKey: string;
  private stopStash?: () => void;
  private stashing: Promise<unknown> = Promise.resolve();

  constructor() {
    const { unitId, shopId } = stores.commonStore;
    const userId = stores.userStore.user?.userId;
    this.stashKey = `batchAddGoods ${[unitId, shopId, userId].join(' ')}`;
    makeAutoObservable<
      BatchAddGoodsStore,
      'shownConflicts' | 'saveKey' | 'sent' | 'stashKey' | 'stopStash' | 'stashing'
    >(this, {
      conflicts: false,
      prices: false,
      saveKey: false,
      sent: false,
      stashKey: false,
      stopStash: false,
      stashing: false,
      isStashing: false,
      valueOf: false,
      numOf: false,
      uiConfig: observableRef,
      shownConflicts: observableRef,
    });
    this.conflicts = new BatchAddConflicts(this);
    this.prices = new BatchAddPrices(this);
  }

  // --- The goods

  get ids() {
    return [...this.goodsItems.keys()];
  }

  /** What a goods has of a property: its own, or that of the batch. */
  valueOf(uniqueID: string, propKey: string): RowValue {
    const own = this.goodsItems.get(uniqueID)?.get(propKey);
    return (own ?? this.commonProps.get(propKey))?.value;
  }

  addEmptyGoods() {
    const uniqueID = genNonDuplicateID();
    this.goodsItems.set(uniqueID, observable.map({}, { deep: false }));
    this.inventoryMap.set(uniqueID, observable.map());
    this.barcodes.set(uniqueID, observable.map());
    this.pictures.set(uniqueID, new GoodsPictures());
    this.giveDefaultSpecs(uniqueID);
    track('UA_BATCH_ADD_GOODS', { path1: '新增货品' });
    return uniqueID;
  }

  private giveDefaultSpecs(uniqueID: string) {
    const { noColorItem, noSizeItem } = stores.commonStore;
    if (!this.uiConfig.showDefaultSpec || !noColorItem.codeName || !noSizeItem.codeName) return;
    if (!this.spec1.get(uniqueID)?.length) this.spec1.set(uniqueID, [noColorItem as ChosenSpec]);
    if (!this.spec2.get(uniqueID)?.length) this.spec2.set(uniqueID, [noSizeItem as ChosenSpec]);
  }

  removeGoods(uniqueID: string) {
    this.takeOff(uniqueID);
    if (!this.goodsItems.size) this.addEmptyGoods();
  }

  private takeOff(uniqueID: string) {
    this.pictures.get(uniqueID)?.disposeGoodsImageUploads();
    const { goodsItems, inventoryMap, barcodes, spec1, spec2, pictures } = this;
    for (const map of [goodsItems, inventoryMap, barcodes, spec1, spec2, pictures]) {
      map.delete(uniqueID);
    }
  }

  // --- Properties

  setOwn(uniqueID: string, propKey: string, value: number) {
    const record = { propKey, value, showValue: value, uniqueID };
    this.goodsItems.get(uniqueID)?.set(propKey, record);
  }

  /** Sets a property of one goods or of all; prices that follow from it are worked out. */
  async setProps(propKey: string, prop: PropRecord, recalc = true) {
    const { uniqueID, value } = prop;
    if (uniqueID) this.goodsItems.get(uniqueID)?.set(propKey, prop);
    else this.commonProps.set(propKey, prop);
    if (propKey === 'directInv') AppStorage.save({ key: TO_BILL, data: Boolean(value) });
    if (propKey === 'isPublic') AppStorage.save({ key: SHARED, data: Boolean(value) });
    if (!recalc || !shouldCalcPriceKeys.includes(propKey)) return;
    const updates = await this.prices.calcPrice(propKey, uniqueID);
    runInAction(() => {
      for (const { uniqueID: id } of updates) this.setOwn(id, 'priceHasUpdate', 1);
    });
  }

  /** What stands in a field that is still being typed in outlives the application, too. */
  noteTyped(propKey: string, value: string, uniqueID: string) {
    this.setProps(propKey, { propKey, value, showValue: value, uniqueID }, false);
  }

  delProps(propKey: string, uniqueID?: string) {
    const props = uniqueID ? this.goodsItems.get(uniqueID) : this.commonProps;
    props?.delete(propKey);
  }

  getGoodsPropsSetKeys(uniqueID?: string) {
    const own = uniqueID ? [...(this.goodsItems.get(uniqueID)?.keys() ?? [])] : [];
    const set = new Set([...this.commonProps.keys(), ...own]);
    return [...dictProps, ...extraProps].filter((key) => set.has(key));
  }

  async updateCode(uniqueID: string, code: string) {
    const showValue = code;
    const prop = { propKey: 'code', value: code, showValue, uniqueID, scoped: 'spuCommonDto' };
    await this.setProps('code', prop, false);
    await this.conflicts.checkCode(code);
  }

  // --- Colours, sizes and what there is of them

  /** The colours or sizes that somebody chose: the one that all goods get gives way to them. */
  chosenSpecs(kind: 'spec1' | 'spec2', uniqueID: string): ChosenSpec[] {
    const specs = this[kind].get(uniqueID) ?? [];
    const { noColorItem, noSizeItem } = stores.commonStore;
    const { codeValue } = kind === 'spec1' ? noColorItem : noSizeItem;
    const isGiven = specs.length === 1 && specs[0].codeValue === codeValue;
    return this.uiConfig.showDefaultSpec && isGiven ? [] : specs;
  }

  setSpec(kind: 'spec1' | 'spec2', uniqueID: string, chosen: ChosenSpec[]) {
    this[kind].set(uniqueID, chosen);
    this.giveDefaultSpecs(uniqueID);
    this.checkAndRemoveExcessInvData(uniqueID);
  }

  private keysOf(uniqueID: string) {
    const sizes = this.spec2.get(uniqueID) ?? [];
    return (this.spec1.get(uniqueID) ?? []).flatMap((color) =>
      sizes.map((size) => stockKey(color, size)),
    );
  }

  /** Numbers and barcodes of colours and sizes that the goods no longer have go with them. */
  checkAndRemoveExcessInvData(uniqueID: string) {
    const kept = new Set(this.keysOf(uniqueID));
    for (const map of [this.inventoryMap.get(uniqueID), this.barcodes.get(uniqueID)]) {
      for (const key of map?.keys() ?? []) if (!kept.has(key)) map?.delete(key);
    }
  }

  get negativeStockable() {
    return !stores.commonStore.checksStock;
  }

  numOf(uniqueID: string, key: string) {
    return this.inventoryMap.get(uniqueID)?.get(key);
  }

  setNum(uniqueID: string, key: string, num: number) {
    if (num < 0 && !this.negativeStockable) throw new Error(t('cantInvStockUnderZero'));
    this.inventoryMap.get(uniqueID)?.set(key, num);
  }

  batchUpdateInv(uniqueID: string, num: number) {
    if (num < 0 && !this.negativeStockable) throw new Error(t('cantInvStockUnderZero'));
    this.replaceNums(
      uniqueID,
      this.keysOf(uniqueID).map((key) => [key, num]),
    );
  }

  replaceNums(uniqueID: string, nums: [key: string, num: number][]) {
    const numbers = this.inventoryMap.get(uniqueID);
    numbers?.clear();
    for (const [key, num] of nums) numbers?.set(key, num);
  }

  batchUpdateInvByStepper(uniqueID: string, delta: number) {
    const numbers = this.inventoryMap.get(uniqueID);
    for (const key of this.keysOf(uniqueID)) {
      const num = stepped(numbers?.get(key) ?? 0, delta);
      if (num < 0 && !this.negativeStockable) numbers?.delete(key);
      else numbers?.set(key, num);
    }
  }

  /** Takes a size away from all colours; without its last one the goods has no colours either. */
  removeSKU(uniqueID: string, sizeCode: number) {
    const sizes = this.spec2.get(uniqueID);
    if (!sizes) return;
    const left = sizes.filter(({ codeValue }) => codeValue !== sizeCode);
    if (left.length) this.spec2.set(uniqueID, left);
    else {
      this.spec1.delete(uniqueID);
      this.spec2.delete(uniqueID);
    }
    this.checkAndRemoveExcessInvData(uniqueID);
    if (!left.length) this.giveDefaultSpecs(uniqueID);
  }

  updateBarcodes(uniqueID: string, list: readonly (readonly [key: string, barcode: string])[]) {
    const codes = this.barcodes.get(uniqueID);
    const known = new Set(codes?.values());
    codes?.clear();
    for (const [key, barcode] of list) if (barcode) codes?.set(key, barcode);
    for (const [, barcode] of list) {
      if (!known.has(barcode)) this.conflicts.checkBarcode(barcode);
    }
  }

  // --- The rows

  /** The newest goods first: a header, a row for each colour and size, a gap. */
  get dataSource(): BatchRow[] {
    return [...this.ids].reverse().flatMap((uniqueId): BatchRow[] => {
      const colors = this.spec1.get(uniqueId) ?? [];
      const sizes = this.spec2.get(uniqueId) ?? [];
      const cells = colors.flatMap((spec1, colorAt) =>
        sizes.map((spec2, sizeAt): BatchRow => {
          const isLast = colorAt === colors.length - 1 && sizeAt === sizes.length - 1;
          const item = { uniqueId, spec1, spec2, showSpec1Name: !sizeAt, isLast };
          return { type: 'cell', item };
        }),
      );
      return [{ type: 'header', item: uniqueId }, ...cells, { type: 'footer', item: uniqueId }];
    });
  }

  get filterDataSource() {
    if (!this.filterConflictGoodsMode) return this.dataSource;
    const shown = new Set(this.shownConflicts);
    return this.dataSource.filter(({ item }) =>
      shown.has(typeof item === 'string' ? item : item.uniqueId),
    );
  }

  /** Narrows the list to goods whose codes are taken. A mended one stays until the list is left. */
  toggleFilterConflictGoodsMode(isOn = !this.filterConflictGoodsMode) {
    this.shownConflicts = this.conflicts.conflictUniqueIDs;
    this.filterConflictGoodsMode = isOn && this.shownConflicts.length > 0;
  }

  /** What the entered stock costs, for who may see it. */
  get totalSum() {
    if (!this.prices.seesPurchasePrice) return 0;
    return this.ids.reduce((sum, id) => {
      const price = Number(this.valueOf(id, 'purPrice')) || 0;
      const numbers = price ? [...(this.inventoryMap.get(id)?.values() ?? [])] : [];
      return plus(sum, ...numbers.map((num) => times(num, price)));
    }, 0);
  }

  /** Whether there is anything worth keeping. */
  get dataHasEdit() {
    if (this.commonProfit.size || this.getGoodsPropsSetKeys().length) return true;
    return this.ids.some((id) => {
      const { noColorItem } = stores.commonStore;
      const hasColors = this.spec1
        .get(id)
        ?.some(({ codeValue }) => codeValue !== noColorItem.codeValue);
      return (
        Boolean(this.goodsItems.get(id)?.size) ||
        Boolean(this.inventoryMap.get(id)?.size) ||
        Boolean(this.barcodes.get(id)?.size) ||
        Boolean(this.pictures.get(id)?.photos.length) ||
        Boolean(hasColors)
      );
    });
  }

  get isUploading() {
    return [...this.pictures.values()].some(({ isReady }) => !isReady);
  }

  // --- Saving

  /** The topmost goods that lacks something, and what. */
  requireCheck() {
    for (const uniqueID of [...this.ids].reverse()) {
      const lacks = !String(this.valueOf(uniqueID, 'name') ?? '').trim()
        ? 'name'
        : this.keysOf(uniqueID).length
          ? undefined
          : 'colorIds';
      if (lacks) return this.lackOf(uniqueID, lacks);
    }
    return undefined;
  }

  private lackOf(uniqueID: string, lacks: string) {
    const index = this.dataSource.findIndex(
      ({ type, item }) => type === 'header' && item === uniqueID,
    );
    return { index, uniqueID, propKeys: [lacks] };
  }

  /** Goods that nobody could sell yet, for who may see their prices: the topmost first. */
  get unpriced() {
    if (!PermissionSvc.hasPermission(Features.goods.stdprice1)) return [];
    return [...this.ids]
      .reverse()
      .filter((id) => !Number(this.valueOf(id, 'stdprice1')))
      .map((id) => this.lackOf(id, 'stdprice1'));
  }

  /** The shops that get the new goods too, if the user wants to be asked. */
  async asyncToOtherShopConfirm(): Promise<{ id: number; name: string }[]> {
    if (!this.commonProps.get('isPublic')?.value) return [];
    if (LocalRequireSettingSvc.shared().settings.get(SettingKeys.PUBLIC_SHOP_CONFIRM)) return [];
    const { spuGroup } = this;
    if (!spuGroup) return [];
    const { data } = await GoodsApi.findShopsWithoutSpu({ jsonParam: { spuGroup } });
    return (data.rows ?? []).filter(({ id }) => id !== Number(stores.commonStore.shopId));
  }

  /** Whose shops get shared goods: the chosen group, or the first of this shop. */
  get spuGroup(): RowValue {
    const { shops, shopId } = stores.commonStore;
    const own = shops.find(({ id }) => String(id) === String(shopId))?.spuGroups;
    return this.commonProps.get('spuGroup')?.value ?? String(own ?? '').split(',')[0];
  }

  /**
   * Makes all of them at once, or none; gives their ids. `wasSaved`: an earlier save, whose answer got
   * lost, made some of them as they were then.
   */
  async commit(): Promise<{ ids: string; wasSaved: boolean }> {
    this.sent = [...this.sent, this.ids];
    this.stash();
    await this.stashing;
    let arrived = '';
    try {
      const { data } = await this.saveKey.save((hashKey) =>
        createBatch({ hashKey, jsonParam: batchForm(this) }),
      );
      await this.clearStash();
      return { ids: data?.ids ?? '', wasSaved: false };
    } catch (error) {
      const { errorCode, extErrorInfo } = error as KZError;
      if (errorCode !== ALREADY_SAVED) throw error;
      arrived = this.takeOffArrived(extErrorInfo);
    }
    // What was added since is saved too.
    const rest = this.ids.length ? await this.commit() : undefined;
    if (!rest) await this.clearStash();
    return { ids: [arrived, rest?.ids].filter(Boolean).join(), wasSaved: true };
  }

  /** Takes goods off the page that a save has made which nobody heard of; gives their ids. */
  async dropArrived(): Promise<string> {
    const answer = this.sent.length ? await this.saveKey.lostAnswer() : undefined;
    return answer ? this.takeOffArrived(answer) : '';
  }

  private takeOffArrived(answer?: Refused) {
    const ids = String(answer?.data?.ids ?? '');
    const count = ids.split(',').length;
    const made = this.sent.find((some) => some.length === count) ?? this.sent[0];
    for (const id of made ?? []) this.takeOff(id);
    this.sent = [];
    return ids;
  }

  // --- The draft

  async loadLocalConfig() {
    const [toBill, isShared] = await Promise.all([stored(TO_BILL), stored(SHARED)]);
    const { commonStore } = stores;
    if (!commonStore.noColorItem.codeValue) {
      // Just after the start the device's data may still be closed: then the user chooses himself.
      await commonStore.getNoSizeColorItem().catch(() => undefined);
    }
    runInAction(() => {
      this.uiConfig = { ...this.uiConfig, ...parsed(commonStore.systemParam[CONFIG]) };
      const set = (propKey: string, value: number) =>
        this.commonProps.set(propKey, { propKey, value, showValue: value });
      set('directInv', toBill === false ? 0 : 1);
      if (isShared !== undefined) set('isPublic', Number(isShared));
    });
  }

  setUIConfig(config: BatchUIConfig) {
    this.uiConfig = config;
    for (const id of this.ids) this.giveDefaultSpecs(id);
  }

  private get draft(): BatchDraft {
    const nested = <Value>(maps: Map<string, Map<string, Value>>) =>
      objectOf([...maps].map(([id, map]) => [id, objectOf(map)] as const));
    return {
      commonProfit: objectOf(this.commonProfit),
      commonProps: objectOf(this.commonProps),
      goodsImages: objectOf([...this.pictures].map(([id, { form }]) => [id, form.docId] as const)),
      goodsItems: nested(this.goodsItems),
      inventoryMap: nested(this.inventoryMap),
      spec1: objectOf(this.spec1),
      spec2: objectOf(this.spec2),
      barcodes: nested(this.barcodes),
      sent: this.sent,
    };
  }

  /** From now on what is entered outlives the application. */
  startStash() {
    this.stopStash = autorun(() => this.stash(), { delay: STASH_DELAY_MS });
  }

  /** Nothing is kept before the former draft was offered, nor after the save. */
  get isStashing() {
    return Boolean(this.stopStash);
  }

  stash() {
    const { stashKey: key, dataHasEdit, draft } = this;
    // One after the other: what is written last must be the newest.
    this.stashing = this.stashing.then(() =>
      dataHasEdit ? AppStorage.save({ key, data: draft }) : AppStorage.remove({ key }),
    );
    this.stashing = this.stashing.catch(() => undefined);
  }

  stopStashTimer() {
    this.stopStash?.();
    this.stopStash = undefined;
  }

  /** The goods are saved, or not wanted: nothing brings them back. */
  async clearStash() {
    this.stopStashTimer();
    await this.stashing;
    await AppStorage.remove({ key: this.stashKey }).catch(() => undefined);
  }

  loadStashData = () => stored<Partial<BatchDraft>>(this.stashKey);

  /**
   * Goes on with the draft, if there is one and the user wants it. Gives the ids of goods that a save has made
   * after all: they aren't on the page, and nobody is asked about them.
   */
  async takeUpDraft(isWanted: () => Promise<boolean>): Promise<string> {
    const draft = await this.loadStashData();
    const arrived = draft && (await this.restoreDataWithStash(draft));
    if (draft && !arrived && !(await isWanted())) await this.discardDraft();
    return arrived ?? '';
  }

  /** No save of it goes on. */
  private async discardDraft() {
    for (const id of this.ids) this.takeOff(id);
    this.commonProps.clear();
    this.commonProfit.clear();
    this.sent = [];
    await this.saveKey.done();
    await this.loadLocalConfig();
  }

  /** Gives the ids of goods that are there already, and therefore no more on the page. */
  async restoreDataWithStash(data: Partial<BatchDraft>): Promise<string> {
    const mapsOf = <Value>(given: ById<ById<Value>> = {}) =>
      Object.entries(given).map(([id, values]): [string, Map<string, Value>] => [
        id,
        observable.map(values, { deep: false }),
      ]);
    this.goodsItems.replace(mapsOf(data.goodsItems));
    this.inventoryMap.replace(mapsOf(data.inventoryMap));
    this.barcodes.replace(mapsOf(data.barcodes));
    this.spec1.replace(data.spec1 ?? {});
    this.spec2.replace(data.spec2 ?? {});
    this.commonProps.replace(data.commonProps ?? {});
    this.commonProfit.replace(data.commonProfit ?? {});
    this.pictures.clear();
    for (const id of this.goodsItems.keys()) {
      const pictures = new GoodsPictures();
      pictures.load({ docId: data.goodsImages?.[id] });
      this.pictures.set(id, pictures);
    }
    this.sent = data.sent ?? [];
    const arrived = await this.dropArrived();
    // The device mustn't offer them again, even if the page closes now.
    if (arrived) this.stash();
    await this.conflicts.checkAll();
    return arrived;
  }
}

function parsed(text: unknown): Partial<BatchUIConfig> {
  try {
    return JSON.parse(String(text)) ?? {};
  } catch {
    return {};
  }
}

/** Random: goods that came back from a draft must never meet another of their name. */
const genNonDuplicateID = () =>
  `${Date.now().toString(36)}${Math.random().toString(36).slice(2, 10)}`;
