import { makeAutoObservable, runInAction } from 'mobx';
import {
  LOCAL_STANDARDS,
  LocalEventKeys,
  LocalSettings,
} from '../../core/parameters/LocalSettings';
import { OperationSounds } from '../../devices/OperationSounds';
import { ClipboardPermissionSvc } from './ClipboardPermissionSvc';

type Key = keyof typeof LocalEventKeys;

interface Kept {
  key: Key;
  /** What readers take as on. */
  on: string | number;
  /** What no reader takes as on. */
  off: string | number;
  /** "Back to default" leaves it as it is. */
  stays?: boolean;
}

const plain = (key: Key, stays = false): Kept => ({ key, on: '1', off: '0', stays });
const two = (key: Key): Kept => ({ key, on: 2, off: 0 });

/** The switches that lie in the device's settings. */
const KEPT = {
  goodsEnterStatics: plain('GOODS_DETAIL_ENTRY'),
  customerEnterStatics: plain('CUSTOMER_DETAIL_ENTRY'),
  salePageGoods: { key: 'SALE_JUMP_PAGE', on: 'goods', off: '' },
  salePageLines: { key: 'SALE_PAGE', on: 'lines', off: '' },
  jumpDetailWhenSearchOne: plain('JUMP_DETAIL_WHEN_SEARCH_ONE'),
  autoFocusWhereSearchGoods: two('AUTO_FOCUS_WHERE_SEARCH_GOODS'),
  useNumericWhereSearchGoods: two('USE_NUMERIC_WHERE_SEARCH_GOODS'),
  onlinePlayMusic: plain('ONLINE_PLAY_MUSIC'),
  hideAddGoodsMethodGuide: plain('hideAddGoodsMethodGuide'),
  goodsListShowBrandName: plain('goodsListShowBrandName'),
  rememberGoodsStatInvPresentationMode: plain('rememberGoodsStatInvPresentationMode', true),
  enableBackHome: two('ENABLE_BACK_HOME'),
  askWhenBackHome: two('ASK_BEFORE_BACK_HOME'),
  suppHistory: plain('SUPP_HISTORY'),
  alert: plain('AUTO_REMIND'),
  goodsInitStockRemind: plain('GOODS_INIT_STOCK_REMIND', true),
  systemNotices: plain('SYSTEM_NOTICES', true),
  forceSync: plain('FORCE_SYNC'),
  shopMultiShopBill: plain('SHOW_MULTI_SHOP_BILL', true),
  diaryShopMultiSelectable: plain('DIARY_SHOP_MULTI_SELECTABLE', true),
  // Any text but an empty one is on.
  sharePDFByLocal: { key: 'SHARE_PDF_BY_LOCAL', on: '1', off: '', stays: true },
  printCheckPack: plain('PRINT_CHECK_PACK', true),
  hidePrinterSignGuide: plain('HIDE_PRINTER_SIGN_GUIDE', true),
  categoryMultipleChoice: plain('categoryMultipleChoice', true),
  scrollsToTop: plain('scrollsToTop', true),
} satisfies Record<string, Kept>;

type KeptField = keyof typeof KEPT;
export type LocalField = KeptField | 'allowSound' | 'clipPermission';

const entries = Object.entries(KEPT) as [KeptField, Kept][];

type Range = [start: number, end: number];

const WHOLE_DAY: Range = [0, 23];

/** The preferences of this device, as the page shows them until they are saved. */
export class LocalSettingStore {
  isLoaded = false;
  values = {} as Record<LocalField, boolean>;
  /** Between which hours reminders may open. */
  range: Range = WHOLE_DAY;
  filterDefaultDateRange = '0-0';
  private stored = '';
  /** The user has said whether the clipboard may be read. */
  private hasClipAnswer = false;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  async load() {
    const [allowSound, clip] = await Promise.all([
      OperationSounds.checkAllowSound(),
      ClipboardPermissionSvc.getPermission(),
      LocalSettings.refreshSetting(),
    ]);
    const { getLocalSettingByKeyAsync } = LocalSettings;
    const { REMIND_HOURS, FILTER_DEFAULT_DATE_RANGE } = LocalEventKeys;
    const kept = entries.map(([field, { key, on }]) => [
      field,
      String(getLocalSettingByKeyAsync(LocalEventKeys[key])) === String(on),
    ]);
    runInAction(() => {
      this.values = { ...Object.fromEntries(kept), allowSound, clipPermission: clip === 'granted' };
      this.hasClipAnswer = clip !== '';
      this.range = getLocalSettingByKeyAsync(REMIND_HOURS);
      this.filterDefaultDateRange = getLocalSettingByKeyAsync(FILTER_DEFAULT_DATE_RANGE);
      this.stored = this.shown;
      this.isLoaded = true;
    });
  }

  private get shown() {
    return JSON.stringify([this.values, this.range, this.filterDefaultDateRange]);
  }

  get hasChanges() {
    return this.isLoaded && this.shown !== this.stored;
  }

  set(field: LocalField, isOn: boolean) {
    this.values[field] = isOn;
    if (field === 'alert') this.range = WHOLE_DAY;
  }

  setDateRange(range: string) {
    this.filterDefaultDateRange = range;
  }

  setHour(end: 0 | 1, hour: number) {
    this.range = this.range.with(end, hour) as Range;
  }

  /** Preferences without a default that everybody shares stay. */
  backToDefault() {
    for (const [field, { key, on, stays }] of entries) {
      const standard = LOCAL_STANDARDS[LocalEventKeys[key]];
      if (!stays) this.values[field] = standard === on;
    }
    Object.assign(this.values, { allowSound: true, clipPermission: true });
    this.range = WHOLE_DAY;
    this.filterDefaultDateRange = '0-0';
  }

  async save() {
    const { values, range, filterDefaultDateRange, shown } = this;
    const write = (key: Key, value: unknown) =>
      LocalSettings.setLocalSettingByKey(LocalEventKeys[key], value);
    await Promise.all([
      ...entries.map(([field, { key, on, off }]) => write(key, values[field] ? on : off)),
      write('REMIND_HOURS', [...range]),
      write('FILTER_DEFAULT_DATE_RANGE', filterDefaultDateRange),
      OperationSounds.setAllowSound(values.allowSound),
      // Whoever wasn't asked yet and changes something else hasn't refused.
      (this.hasClipAnswer || values.clipPermission) &&
        ClipboardPermissionSvc.savePermission(values.clipPermission),
    ]);
    runInAction(() => {
      this.hasClipAnswer ||= values.clipPermission;
      this.stored = shown;
    });
  }
}
