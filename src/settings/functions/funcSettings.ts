import type { ParameterCode } from '../../core/parameters/parameters';
import type { TextKey } from '../../core/texts/i18n';
import type { SettingModule, SettingScope } from '../SettingScope';

export interface FuncSetting {
  code: ParameterCode;
  scope: SettingScope;
  module: SettingModule;
  title: TextKey;
  keywords: TextKey;
  /** Without this service nobody could do what it asks for. */
  needs?: 'sms';
}

type Row = [
  code: ParameterCode,
  scope: SettingScope,
  title: TextKey,
  keywords: TextKey,
  needs?: 'sms',
];

const rows = (module: SettingModule, settings: Row[]): FuncSetting[] =>
  settings.map(([code, scope, title, keywords, needs]) => ({
    module,
    code,
    scope,
    title,
    keywords,
    needs,
  }));

/** The switches of the business that have no page of their own. */
export const funcSettings: FuncSetting[] = [
  ...rows('goods', [
    ['enable_multiple_stdprice', 'shop', 'funcMultiplePrices', 'funcMultiplePricesWords'],
    ['price_by_sku', 'unit', 'funcPriceBySku', 'funcPriceBySkuWords'],
    ['search_goods_with_barcode', 'unit', 'funcSearchBarcode', 'funcSearchBarcodeWords'],
    ['invinout_checknum', 'shop', 'funcCheckStock', 'funcStockWords'],
    ['inv_check_allownegative', 'unit', 'funcNegativeStock', 'funcStockWords'],
  ]),
  ...rows('bill', [
    ['sales_use_lastsaleprice', 'shop', 'funcLastPrice', 'funcLastPriceWords'],
    ['sales_bill_allow_balance', 'unit', 'funcAllowDebt', 'funcAllowDebtWords'],
    ['stored_pay_first', 'shop', 'funcStoredFirst', 'storedGiftWords'],
    ['sales_pay_stored_value_need_verify', 'shop', 'funcStoredCode', 'funcStoredCodeWords', 'sms'],
    ['achie_avg_model', 'shop', 'funcSharedSale', 'funcSharedSaleWords'],
    ['sales_secondsale_check', 'shop', 'funcSecondSale', 'funcSecondSaleWords'],
    ['sales_check_backnum', 'shop', 'funcCheckReturns', 'returnDeadlineWords'],
    ['rofa_sales_pend_bill_notify', 'unit', 'funcPendingNotice', 'funcPendingNoticeWords'],
  ]),
  ...rows('custAndProvider', [
    ['name_allow_repeat', 'unit', 'funcSameName', 'funcSameNameWords'],
    ['rofa_times_card_enabled', 'unit', 'funcTimesCard', 'funcTimesCardWords'],
  ]),
  ...rows('other', [
    ['rofa_auth_without_mobile', 'unit', 'funcLoginWithoutPhone', 'funcLoginWithoutPhoneWords'],
    ['show_logistics', 'shop', 'funcLogistics', 'funcLogisticsWords'],
  ]),
  {
    code: 'sc_qrImportShowPay',
    scope: 'shop',
    module: 'other',
    title: 'funcPayScannedGoods',
    keywords: 'funcPayScannedGoodsWords',
  },
];
