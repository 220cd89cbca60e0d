import { canChooseScrollToTop } from '../../core/setupScrollViewScrollToTopHook';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { bluetoothPhone } from '../../platform/bluetoothPhone';
import { systemNotices } from '../../platform/systemNotices';
import type { LocalField } from './LocalSettingStore';

export interface LocalRow {
  field: LocalField;
  title: TextKey;
  /** Under which the statistics know it. */
  usage?: string;
  isShown?: () => boolean;
  /** It has a meaning only while this one is on. */
  needs?: LocalField;
  /** What the device has to allow before it can be on. */
  allow?: () => Promise<boolean>;
}

export interface LocalSection {
  title: TextKey;
  rows: LocalRow[];
  isShown?: () => boolean;
  docId?: string;
  /** What stands under its switches. */
  more?: 'hours' | 'dateRange';
}

/** The preferences in their order on the page. */
export const localSections: LocalSection[] = [
  {
    title: 'detailDefaultIntoPage',
    rows: [
      {
        field: 'goodsEnterStatics',
        title: 'pressGoodsDefaultIntoStat',
        usage: '货品统计',
      },
      { field: 'customerEnterStatics', title: 'pressCusDefaultIntoStat', usage: '客户统计' },
    ],
  },
  {
    title: 'salePageSet',
    rows: [
      { field: 'salePageGoods', title: 'saleOpensGoods' },
      { field: 'salePageLines', title: 'saleChangesLines', usage: '销售页面' },
      {
        field: 'jumpDetailWhenSearchOne',
        title: 'openOnlyGoodsFound',
        // Where colours and sizes are ticked in the list itself, there is nothing to open.
        isShown: () => stores.commonStore.goodsSelectionMode === 'SPU',
      },
      { field: 'autoFocusWhereSearchGoods', title: 'focusGoodsSearch' },
      { field: 'useNumericWhereSearchGoods', title: 'numbersForGoodsSearch' },
      { field: 'onlinePlayMusic', title: 'speakOnlinePayment' },
    ],
  },
  {
    title: 'goods',
    rows: [
      {
        field: 'hideAddGoodsMethodGuide',
        title: 'Hide the new product method selection',
        usage: '隐藏新增货品方式选择',
      },
      {
        field: 'goodsListShowBrandName',
        title: 'goodsListShowBrandName',
        usage: '货品列表展示品牌名称',
      },
      {
        field: 'rememberGoodsStatInvPresentationMode',
        title: 'rememberGoodsStatInvPresentationMode',
        usage: '记住货品统计库存上次展示方式',
      },
    ],
  },
  {
    title: 'backHomeSet',
    rows: [
      { field: 'enableBackHome', title: 'longPressLeftTopBackHome', usage: '首页' },
      {
        field: 'askWhenBackHome',
        title: 'keyPageBackNeedSecondConfirm',
        usage: '首页询问',
        needs: 'enableBackHome',
      },
    ],
  },
  {
    title: 'providerSelHistory',
    rows: [{ field: 'suppHistory', title: 'recordLatelySelProvider', usage: '供应商' }],
  },
  {
    title: 'alertRemindSet',
    docId: 'reminders',
    rows: [{ field: 'alert', title: 'openAutoAlertRemind', usage: '弹窗' }],
    more: 'hours',
  },
  {
    title: 'systemNotices',
    isShown: () => systemNotices.isAvailable,
    rows: [
      { field: 'systemNotices', title: 'showSystemNotices', allow: () => systemNotices.ask() },
    ],
  },
  {
    title: 'remindSet',
    rows: [
      { field: 'goodsInitStockRemind', title: 'addGoodsNotInputInitStockTip', usage: '库存提醒' },
    ],
  },
  {
    title: 'scanVoiceRemind',
    rows: [{ field: 'allowSound', title: 'openScanVoiceRemind', usage: '语音' }],
  },
  {
    title: 'keySenseSyncData',
    rows: [{ field: 'forceSync', title: 'keySenseSyncData', usage: '同步' }],
  },
  { title: 'defTimeIntervalForSideslipFilter', rows: [], more: 'dateRange' },
  {
    title: 'multiShopSetting',
    isShown: () => stores.commonStore.shops.length > 1,
    rows: [
      { field: 'shopMultiShopBill', title: 'defaultViewMultiShopBill' },
      {
        field: 'diaryShopMultiSelectable',
        title: 'diaryTakesSeveralShops',
      },
    ],
  },
  { title: 'sharePdf', rows: [{ field: 'sharePDFByLocal', title: 'bySysShare' }] },
  {
    title: 'printSet',
    rows: [
      // Over Low Energy a printer confirms each piece by itself.
      {
        field: 'printCheckPack',
        title: 'printDataCheck',
        isShown: () => Boolean(bluetoothPhone.radio),
      },
      { field: 'hidePrinterSignGuide', title: 'hidePrinterSignGuide' },
    ],
  },
  {
    title: 'other',
    rows: [
      { field: 'categoryMultipleChoice', title: 'multiselect_category', usage: '多选分类' },
      {
        field: 'scrollsToTop',
        title: 'allow_scroll_to_top_by_status_bar',
        isShown: canChooseScrollToTop,
      },
    ],
  },
];
