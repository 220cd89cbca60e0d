/*
 * Keeps the device's settings twice: in storage, where they outlast the app, and in a map in
 * memory, which can be read without waiting. `refreshSetting` copies storage into memory and has
 * to run before the quick getter knows what was set in earlier runs; until then it gives the
 * standards. Setting a value writes memory first and storage second.
 */
import { numbersLeadToLetters } from '../../platform/numberKeyboard';
import { AppStorage } from '../AppStorage';

/** Settings that hold on this device only. */
export const LocalEventKeys = {
  SHOW_MULTI_SHOP_BILL: 'showMutilShopBill',
  FILTER_DEFAULT_DATE_RANGE: 'filterDefaultDateRange',
  categoryMultipleChoice: 'categoryMultipleChoice',
  DIARY_SHOP_MULTI_SELECTABLE: 'diaryShopMutilSelectable',
  hideAddGoodsMethodGuide: 'hideAddGoodsMethodGuide',
  GOODS_INIT_STOCK_REMIND: 'goodsInitStockRemind',
  goodsListShowBrandName: 'goodsListShowBrandName',
  GOODS_DETAIL_ENTRY: 'goodsDetailEntry',
  SALE_JUMP_PAGE: 'saleJumpPage',
  SALE_PAGE: 'salePage',
  AUTO_FOCUS_WHERE_SEARCH_GOODS: 'autoFocusWhereSearchGoods',
  USE_NUMERIC_WHERE_SEARCH_GOODS: 'useNumericWhereSearchGoods',
  ENABLE_BACK_HOME: 'enableBackHome',
  ASK_BEFORE_BACK_HOME: 'askBeforeBackHome',
  rememberGoodsStatInvPresentationMode: 'rememberGoodsStatInvPresentationMode',
  goodsStatInvPresentationMode: 'goodsStatInvPresentationMode',
  ONLINE_PLAY_MUSIC: 'onlinePlayMusic',
  SHARE_PDF_BY_LOCAL: 'sharePdfByLocal',
  SUPP_HISTORY: 'suppHistory',
  scrollsToTop: 'scrollsToTop',
  FORCE_SYNC: 'forceSync',
  CUSTOMER_DETAIL_ENTRY: 'customerDetailEntry',
  JUMP_DETAIL_WHEN_SEARCH_ONE: 'jumpDetailWhenSearchOne',
  AUTO_REMIND: 'autoRemind',
  REMIND_HOURS: 'remindHours',
  SYSTEM_NOTICES: 'systemNotices',
  PRINT_CHECK_PACK: 'printCheckPack',
  HIDE_PRINTER_SIGN_GUIDE: 'hidePrinterSignGuide',
  KV_KEY_CLASS_INCLUDE_SUB_LEVEL: 'classIncludeSubLevel',
} as const;

export const defaultSetting = {
  purchaseOnlyShowCurrSuppGoods: 'purchaseOnlyShowCurrSuppGoods',
  pickGoodsByPicture: 'pickGoodsByPicture',
} as const;

/**
 * `refreshSetting` goes through this list, so a setting that is missing here is never read into
 * memory.
 */
const KEYS = [...Object.values(LocalEventKeys), ...Object.values(defaultSetting)];

/**
 * The type is made of the stored names, not of the members' names: `remindHours` is a key,
 * `REMIND_HOURS` isn't.
 */
export type LocalSettingKey = (typeof KEYS)[number];

/** Those that are no simple choice. */
interface LocalRanges {
  remindHours: [start: number, end: number];
  /** How many days a list goes back from today, such as "0-6". */
  filterDefaultDateRange: string;
}

/**
 * Only the settings in `LocalRanges` have a known type; the others are unknown, and the reader has
 * to check or convert them.
 */
type LocalValue<Key> = Key extends keyof LocalRanges ? LocalRanges[Key] : unknown;

/** What holds until the user sets something else. */
export const LOCAL_STANDARDS: { [Key in LocalSettingKey]?: unknown } = {
  customerDetailEntry: '1',
  autoFocusWhereSearchGoods: 2,
  // Elsewhere it has no letters, and most goods are searched for by name.
  useNumericWhereSearchGoods: numbersLeadToLetters ? 2 : 0,
  onlinePlayMusic: '1',
  enableBackHome: 2,
  askBeforeBackHome: 2,
  autoRemind: '1',
  remindHours: [0, 23],
  printCheckPack: '1',
  filterDefaultDateRange: '0-0',
  classIncludeSubLevel: '1',
};

/**
 * Part of what lies on the device: with another prefix, or another spelling of a key, earlier
 * settings would no longer be found.
 */
const storageKey = (key: LocalSettingKey) => `localSetting-${key}`;

const current = new Map<LocalSettingKey, unknown>();

export const LocalSettings = {
  /** From memory, so that lists can read it while they draw. */
  getLocalSettingByKeyAsync<Key extends LocalSettingKey>(key: Key) {
    // Only null and undefined give way to the standard. A stored 0 or empty string is a choice and
    // stays, so 0 for `enableBackHome` isn't turned into 2.
    return (current.get(key) ?? LOCAL_STANDARDS[key]) as LocalValue<Key>;
  },

  // Reads storage itself, past the memory. A key that can't be loaded gives its standard instead
  // of an error.
  getLocalSettingByKey(key: LocalSettingKey): Promise<unknown> {
    return AppStorage.load({ key: storageKey(key) })
      .catch(() => undefined)
      .then((stored) => stored ?? LOCAL_STANDARDS[key]);
  },

  async setLocalSettingByKey(key: LocalSettingKey, value: unknown) {
    // Memory comes first, so that readers see the value at once and a refresh that is under way
    // notices the change. If saving fails, the caller gets the error, but memory keeps the new
    // value.
    current.set(key, value);
    await AppStorage.save({ key: storageKey(key), data: value });
  },

  async refreshSetting() {
    const before = new Map(current);
    await Promise.all(
      KEYS.map(async (key) => {
        const stored = await LocalSettings.getLocalSettingByKey(key);
        // If a setting was 2 at the start and the user chose 0 during the loading, 0 differs from
        // 2 and the stored value, which may be older, is left out.
        const wasSetMeanwhile = current.get(key) !== before.get(key);
        if (!wasSetMeanwhile) current.set(key, stored);
      }),
    );
  },
};
