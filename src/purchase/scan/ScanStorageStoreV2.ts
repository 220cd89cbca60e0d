import { computed, makeObservable, observable, observableRef, runInAction, when } from 'mobx';
import { DateUtl } from '../../core/numbers/DateUtl';
import { BusinessParamKeys } from '../../core/parameters/BusinessParamKeys';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { ProviderQuery } from '../../db/ProviderQuery';
import { MATERIALS, materialCodes, type PropertyChoice } from '../../goods/editor/goodsProperties';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { withPropertyNames } from '../../goods/editor/withPropertyNames';
import { GoodsApi } from '../../goods/GoodsApi';
import { LocalRequireSettingSvc, SettingKeys } from '../../settings/LocalRequireSettingSvc';
import { BatchImageUpload } from './BatchImageUpload';
import { type BatchNewPlan, BatchNewPlans } from './BatchNewPlans';
import { ScanBillForm } from './ScanBillForm';
import { ScanConflicts } from './ScanConflicts';
import { ScanGoodsEdits } from './ScanGoodsEdits';
import {
  type BoundGoods,
  type Conflict,
  preparedPreview,
  type ScanPreview,
  type StyleEdit,
  type StyleRecord,
  type SupplierProp,
} from './ScanPreview';
import { ScanPrices } from './ScanPrices';
import { ScanStash } from './ScanStash';
import { ScanStorageApi } from './ScanStorageApi';
import { ScanStyle } from './ScanStyle';
import { ScanSubmission, type SubmissionAttempt } from './ScanSubmission';
import { scanUiConfig } from './scanUiConfig';
import type { StashedMap } from './stashValue';
import { SUPPLIER_PROPS } from './supplierProps';

/** Names what the shop's own goods have: their class, brand, season. */
async function withGoodsNames(style: StyleRecord): Promise<StyleRecord> {
  const { localSpuDto } = style;
  return localSpuDto ? { ...style, localSpuDto: await withPropertyNames(localSpuDto) } : style;
}

/** What the list is made of: a supplier's bill, or a ticket that was read. */
export interface ScanResult {
  sn?: string;
  epid?: string | number;
  billid?: string | number;
  url?: string;
  from?: string;
  type?: string;
  id?: number;
  docId?: string;
  storageType?: StorageType;
}

/**
 * A supplier's bill on its way into stock. Edits are kept by style, and everything else follows from them:
 * a number that is typed changes its style and the sums.
 */
export class ScanStorageStoreV2 {
  readonly storageType: StorageType;

  scanPrewData?: ScanPreview = undefined;
  convertToOrder = false;
  hashkey = newHashKey();
  submissionAttempt?: SubmissionAttempt = undefined;

  readonly expendSPUs = observable.map<string, boolean>();
  readonly userCustomEditSPUs = observable.map<string, StyleEdit>({}, { deep: false });
  readonly newSpuDto = observable.map<string, Record<string, PropertyChoice>>({}, { deep: false });
  readonly commonSpuDto = observable.map<string, PropertyChoice>({}, { deep: false });
  readonly bindLocalSPUs = observable.map<string, BoundGoods>({}, { deep: false });
  readonly delSpuMap = observable.map<string, string[]>({}, { deep: false });
  readonly mergeSpuMap = observable.map<string, boolean>();
  readonly coverSpuMap = observable.map<string, boolean>();
  /** The goods editor has changed these goods already. */
  readonly forceCoverSpuMap = observable.map<string, boolean>();
  readonly useProviderBarCodeSPUMap = observable.map<string, boolean>();
  /** Which properties a style has from the supplier's goods. */
  readonly supplierProps = observable.map<string, readonly SupplierProp[]>({}, { deep: false });
  /** What a server said that refused the bill. */
  readonly conflictSPUs = observable.map<string, string>();
  readonly preConflictSPUCodes = observable.map<string, Conflict[]>({}, { deep: false });
  readonly commonProfit = observable.map<string, { key: string; profitPersent: number }>();
  readonly batchNewPlans = observable.map<string, BatchNewPlan>({}, { deep: false });

  provider?: { id: number; name: string } = undefined;
  providerHasUserEdit = false;
  proDate = DateUtl.currentDate();
  proDateHasUserEdit = false;
  isPublic = false;
  upstreamStateHasUserEdit = false;
  _favorMoney?: number = undefined;
  _otherCost?: number = undefined;
  spuGroups: { id: number; name: string }[] = [];
  currSpuGroupItem?: { id: number; name: string } = undefined;
  filterConflictSPUMode = false;

  readonly edits = new ScanGoodsEdits(this);
  readonly prices = new ScanPrices(this);
  readonly bill = new ScanBillForm(this);
  readonly conflicts = new ScanConflicts(this);
  readonly plans = new BatchNewPlans(this);
  readonly stash = new ScanStash(this);
  readonly submission = new ScanSubmission(this);
  readonly batchImageUpload = new BatchImageUpload((saved) => this.edits.saveBatchImages(saved));

  constructor(readonly scanResult: ScanResult) {
    this.storageType = scanResult.storageType ?? StorageType.SCAN;
    makeObservable(this, {
      scanPrewData: observableRef,
      submissionAttempt: observableRef,
      provider: observableRef,
      spuGroups: observableRef,
      currSpuGroupItem: observableRef,
      convertToOrder: observable,
      hashkey: observable,
      proDate: observable,
      providerHasUserEdit: observable,
      proDateHasUserEdit: observable,
      isPublic: observable,
      upstreamStateHasUserEdit: observable,
      _favorMoney: observable,
      _otherCost: observable,
      filterConflictSPUMode: observable,
      // Whoever acts on a style means the one that the list shows.
      styles: computed({ keepAlive: true }),
      leftStyles: computed,
      uiConfig: computed,
      dataSource: computed,
    });
  }

  // --- What there is

  get styles(): ScanStyle[] {
    return (this.scanPrewData?.details ?? []).map((record) => new ScanStyle(this, record));
  }

  /** Without those that were taken off. */
  get leftStyles(): ScanStyle[] {
    return this.styles.filter(({ isRemoved }) => !isRemoved);
  }

  get uiConfig() {
    return scanUiConfig(this.storageType);
  }

  /** What a ticket says may be misread; a supplier's own numbers are only changed by who wants to. */
  get enableScanEditNum() {
    return this.storageType === StorageType.AI || this.uiConfig.enableEditNum;
  }

  get navigationTitle() {
    if (this.storageType === StorageType.SCAN) return t('scanToStock');
    const isNew =
      stores.commonStore.businessParams[BusinessParamKeys.enable_pur_recognize_graph_v2];
    return t(isNew === '0' ? 'aiReceiptInStorage' : 'Read pictures into the library');
  }

  /** The rows of the list. A typed number changes none of them: each row reads its own. */
  get dataSource(): ScanRow[] {
    const shown = this.filterConflictSPUMode
      ? this.leftStyles.filter(({ messages }) => messages.length)
      : this.leftStyles;
    return shown.flatMap((style): ScanRow[] => {
      const { id } = style;
      const isOpen = this.expendSPUs.get(id);
      const rows = isOpen ? [...Array(style.rowCount).keys()] : [];
      return [
        { type: 'SPU', key: `SPU_${id}`, style },
        ...(isOpen ? [{ type: 'DETAILS' as const, key: `DETAILS_${id}`, style }] : []),
        ...rows.map((place) => ({ type: 'SKU' as const, key: `SKU_${id}_${place}`, style, place })),
        { type: 'FOOTERBAR', key: `FOOTERBAR_${id}`, style },
      ];
    });
  }

  /** A property of a style: its own, that of the whole bill, the supplier's, or what the shop's goods have. */
  propertyOf({ id, record, isStrictMatch }: ScanStyle, key: string): PropertyChoice | undefined {
    const taken = this.supplierProps.get(id)?.find((one) => one === key);
    const chosen =
      this.newSpuDto.get(id)?.[key] ??
      this.commonSpuDto.get(key) ??
      (taken && record.supplierProps?.[taken]);
    if (chosen) return chosen;
    // Other goods that only have the same code say nothing about new ones.
    if (record.localDresCode && !isStrictMatch) return undefined;
    const { spuExtraDto, spuProps } = record.localSpuDto ?? {};
    const showValue = spuExtraDto?.vxCaption?.[key];
    if (key in MATERIALS) {
      const value = materialCodes(MATERIALS[key], spuProps);
      return value ? { value, showValue } : undefined;
    }
    const value = spuExtraDto?.[key] as string | number;
    return Number(value) ? { value, showValue } : undefined;
  }

  /** A property of one style, or of all that have none of their own; without a choice it goes. */
  async updateProps(style: ScanStyle | undefined, key: string, choice?: PropertyChoice) {
    runInAction(() => {
      if (style) {
        const { [key]: _former, ...others } = this.newSpuDto.get(style.id) ?? {};
        const own = choice ? { ...others, [key]: choice } : others;
        if (Object.keys(own).length) this.newSpuDto.set(style.id, own);
        else this.newSpuDto.delete(style.id);
      } else if (choice) this.commonSpuDto.set(key, choice);
      else this.commonSpuDto.delete(key);
    });
    const concerned = style ? [style] : this.styles;
    await Promise.all(concerned.map((one) => this.prices.followProperty(one, key)));
  }

  /** Tells whether anything was changed while something was waited for. */
  snapshot() {
    return JSON.stringify([this.bill.genDetails(), this.provider?.id, this.proDate]);
  }

  // --- Loading

  /** The supplier's bill as it is now. */
  async readPreview() {
    const { storageType, scanResult, convertToOrder } = this;
    const { sn, epid, billid, url, from, type, id, docId } = scanResult;
    const isTicket = storageType === StorageType.AI;
    const query = {
      sn,
      targetUnitId: epid ?? '',
      billId: billid ?? '',
      url: url ?? '',
      from,
      type,
    };
    const load = convertToOrder
      ? ScanStorageApi.loadScanOrderPreData
      : ScanStorageApi.loadScanPreData;
    const { data } = await (isTicket
      ? id && (type ?? 'async') === 'async'
        ? ScanStorageApi.loadAIStoragePreData({ id })
        : ScanStorageApi.loadOrcStoragePreData({ docId })
      : load({ jsonParam: query }));
    const details = await Promise.all((data.details ?? []).map(withGoodsNames));
    return preparedPreview({ ...data, details }, convertToOrder);
  }

  async loadData() {
    const preview = await this.readPreview();
    const { compId } = preview;
    const provider = compId && (await ProviderQuery.getProviderWithID(compId));
    const mayName = stores.commonStore.hasGeneralPermission(Generals.provider);
    await LocalRequireSettingSvc.shared().load();
    runInAction(() => {
      this.scanPrewData = preview;
      if (provider && provider.flag === 1) this.provider = { id: provider.id, name: provider.name };
      // Who may not know the suppliers takes in for the one that the server names.
      else if (compId && !provider && !mayName) this.provider = { id: compId, name: '' };
      for (const { id } of this.styles) this.beginStyle(id);
      this.preConflictSPUCodes.clear();
      this.conflicts.noteFirst();
    });
  }

  /** What a style takes from the supplier before anybody has decided about it, as the device remembers it. */
  beginStyle(id: string) {
    const { settings } = LocalRequireSettingSvc.shared();
    if (this.storageType === StorageType.AI) this.expendSPUs.set(id, true);
    else {
      const taken = SUPPLIER_PROPS.filter(({ setting }) => settings.get(setting));
      this.supplierProps.set(
        id,
        taken.map(({ key }) => key),
      );
    }
    if (settings.get(SettingKeys.SCAN_STORAGE_USE_PROVIDER_BARCODE) ?? true) {
      this.useProviderBarCodeSPUMap.set(id, true);
    }
  }

  async loadSpuGroups() {
    const { data } = await GoodsApi.loadSpuGroups();
    runInAction(() => {
      this.spuGroups = data.rows ?? [];
    });
  }

  /** Goes on with a draft. */
  takeOver(
    values: Partial<ScanStorageStoreV2>,
    maps: [{ replace(entries: StashedMap): unknown }, StashedMap][],
  ) {
    runInAction(() => {
      Object.assign(this, values);
      for (const [map, entries] of maps) map.replace(entries);
    });
  }

  // --- What holds for the whole bill

  setConvertToOrder(isOrder: boolean) {
    runInAction(() => {
      this.convertToOrder = isOrder;
    });
  }

  /** How a question lets the user go on: what is only ordered isn't stored yet. */
  get goOnText(): TextKey {
    return this.convertToOrder ? 'continue' : 'scanStorageContinueStorage';
  }

  /** The wholesaler is known, and only who may change suppliers says that he is another one. */
  get keepsProvider() {
    const isKnown = this.provider && this.provider.id === Number(this.scanPrewData?.compId);
    return Boolean(isKnown) && !PermissionSvc.hasPermission(Features.provider.update);
  }

  async updateProvider(provider: { id: number; name: string }) {
    runInAction(() => {
      this.provider = provider;
      this.providerHasUserEdit = true;
    });
    this.edits.addActionTrack('修改供应商');
    await Promise.all([
      this.prices.followProvider(),
      // What it finds is marked in the list; it is asked again before the bill is stored.
      this.conflicts.precheck().catch(() => undefined),
    ]);
  }

  updateProDate(proDate: string) {
    runInAction(() => {
      this.proDate = proDate;
      this.proDateHasUserEdit = true;
    });
  }

  setFavorMoney(money: number) {
    if (money === this.bill.favorMoney) return;
    runInAction(() => {
      this._favorMoney = money;
    });
  }

  setOtherCost(money: number) {
    if (money === this.bill.otherCost) return;
    runInAction(() => {
      this._otherCost = money;
    });
  }

  setPublic(isPublic: boolean) {
    runInAction(() => {
      this.isPublic = isPublic;
    });
  }

  setSpuGroup(group: { id: number; name: string }) {
    runInAction(() => {
      this.currSpuGroupItem = group;
    });
  }

  toggleExpanded({ id }: ScanStyle) {
    runInAction(() => this.expendSPUs.set(id, !this.expendSPUs.get(id)));
  }

  /** Shows conflicts alone until none is left. */
  updateFilterConflictSPUMode(isOn = !this.filterConflictSPUMode) {
    runInAction(() => {
      this.filterConflictSPUMode = isOn;
    });
    if (!isOn) return;
    when(
      () => !this.conflicts.preConflictSPUs.length,
      () => this.updateFilterConflictSPUMode(false),
    );
  }
}

export interface ScanRow {
  type: 'SPU' | 'DETAILS' | 'SKU' | 'FOOTERBAR';
  key: string;
  style: ScanStyle;
  /** Of a colour and size: which of the style's rows. */
  place?: number;
}
