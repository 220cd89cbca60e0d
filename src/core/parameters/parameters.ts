/*
 * Keeps the catalogue of parameters: which code belongs to which owner, and the text that holds
 * while nothing is saved. Values travel as text; a row with a field of its own also carries the
 * reader that turns this text into the value for the common store. The types of those fields are
 * derived from the same rows, so table and types change together. The remaining codes have only a
 * default text, sorted by owner. The functions below answer from both tables: fields for the
 * store, the default text of one code, or the list of codes to ask for. Everything is built once
 * while the module loads, so readers and row builders must stand above the table that uses them.
 */
import { BusinessParamKeys } from './BusinessParamKeys';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE, RoleParamKeys } from './RoleParamKeys';
import { SystemParamKeys } from './SystemParamKeys';
import { TenantParamKeys } from './TenantParamKeys';
import { UserBizParamKeys, UserParamKeys } from './UserParamKeys';

/** Who a parameter belongs to, as the server numbers it. */
export const ParameterOwner = {
  system: '1',
  tenant: '5',
  unit: '7',
  shop: '9',
  role: '11',
  user: '13',
} as const;

/**
 * Shares its name with the constant above. As a type it means the names ('shop'), while the
 * constant gives the server's numbers, so `ParameterOwner[owner]` turns 'shop' into '9' when
 * saving.
 */
export type ParameterOwner = keyof typeof ParameterOwner;

/**
 * The result is `unknown` so that readers with different results fit into one table; the exact
 * result type survives in the type argument `R` of each row.
 */
type Read = (text: string) => unknown;

/**
 * Without type arguments this stands for any row. With them a row keeps its literal field name and
 * its own reader type, from which `ParameterFields` is computed.
 */
interface Parameter<Field extends string = string, R extends Read = Read> {
  owner: ParameterOwner;
  /** The value that holds until one is saved. */
  standard: string;
  /** The field of the common store that follows it. */
  field: Field;
  /**
   * Receives either the saved text or `standard`, so it must cope with both. It already runs on
   * `standard` while the module loads, where an exception would stop the import.
   */
  read: R;
}

const text = (value: string) => value;
/**
 * Only the exact text '1' counts as on; '0', '2' or 'true' all give false.
 */
const isOn = (value: string) => value === '1';
/**
 * The cast narrows the type only; the conversion is plain `Number`, so '3' becomes 3.
 */
const roundMode = (value: string) => Number(value) as 0 | 1 | 2 | 3 | 4 | 5;
/**
 * Any text other than '1' means 'SKU', which makes it the result for the default '0'.
 */
const selectionMode = (value: string) => (value === '1' ? 'SPU' : 'SKU');
/**
 * Expects a JSON object; services without a reason are simply absent, so '{}' gives an object
 * without entries. Malformed JSON throws, and `parameterFields` passes the exception on to its
 * caller.
 */
const reasons = (
  value: string,
): Partial<
  Record<
    'sms' | 'bank' | 'messenger' | 'mall' | 'express' | 'partners' | 'reader' | 'manual',
    string
  >
> => JSON.parse(value);
/**
 * The counterpart of `isOn` for unexpected text: '2' is true here and false there. Swapping the
 * two readers changes the outcome for every text except '0' and '1'.
 */
const isNotOff = (value: string) => value !== '0';

/**
 * Takes the owner first, so that each row names only what differs. `Field extends string` makes
 * the compiler infer the literal 'priceScale' instead of `string`; without that the derived field
 * names would be lost.
 */
const of =
  (owner: ParameterOwner) =>
  <Field extends string, R extends Read>(
    field: Field,
    standard: string,
    read: R,
  ): Parameter<Field, R> => ({ owner, standard, field, read });

/**
 * One row builder for each owner that occurs in the table below; a row for a tenant or a role
 * would need a builder of its own.
 */
const system = of('system');
const unit = of('unit');
const shop = of('shop');
const user = of('user');

/** Parameters by code that have a field of their own in the common store. */
export const FIELD_PARAMETERS = {
  rofa_bill_detail_max_count: system('maxCountOfBillCommitDetails', '1000', Number),

  sales_verify_overshop: unit('salesVerifyOvershop', '0', isNotOff),
  sales_client_score_share: unit('salesClientScoreShare', '0', isNotOff),
  client_search_diffby_shop: unit('clientSearchDiffbyShop', '0', isNotOff),
  mall_open: unit('canOpenMall', '1', isNotOff),
  enable_new_small_price_mode: unit('mallNewPriceMode', '1', isNotOff),
  show_pzcode: unit('showPzcode', '1', isNotOff),
  search_goods_with_barcode: unit('searchGoodsWithBarcode', '0', isOn),
  vip_card_limit_free: unit('vipCardLimitFree', '0', isOn),
  enable_act_full_reduce: unit('enableFullReduction', '0', isOn),
  rofa_auth_without_mobile: unit('enableAuthWithoutMobile', '0', isOn),
  display_app_market: unit('displayAppMarket', '1', isOn),
  dres_spec_names: unit('specNames', '', text),
  enable_province_proxy: unit('enableProvinceProxy', '0', isOn),

  price_scale: shop('priceScale', '2', Number),
  default_stdprice: shop('defaultPriceType', '1', text),
  enable_multiple_stdprice: shop('enableMultiplePrice', '1', isOn),
  sales_use_lastsaleprice: shop('enableLastPrice', '0', isOn),
  merge_color_and_size: shop('goodsSelectionMode', '0', selectionMode),
  rofa_inv_warning_mode: shop('rofaInvWarningMode', '1', text),
  sales_print_sizehead: shop('salesPrintSizehead', '0', text),
  show_mall_inv_num: shop('showMallInvNum', '0', isOn),
  sales_discount_mode: shop('discountMode', '0', text),
  full_reduction_model: shop('fullReductionModel', '1', Number),
  rofa_return_price_mode: shop('minusPreferentialMoney', '0', isOn),
  sales_roundoff_mode: shop('salesRoundoffMode', '0', roundMode),
  sales_price_roundoff_mode: shop('salesPriceRoundoffMode', '0', roundMode),
  sales_detail_roundoff_mode: shop('salesDetailRoundoffMode', '0', roundMode),
  sales_secondsale_check: shop('salesSecondsaleCheck', '0', isOn),
  sales_check_backnum: shop('salesCheckBackNum', '0', isOn),
  sales_backmat_secondsale_allowinput: shop('salesBackmatSecondsaleAllowinput', '1', isOn),
  sales_backmat_expiredays_allowinput: shop('salesBackMatExpireDaysAllowInput', '1', isOn),
  sales_show_hisrec_bycolorsize: shop('salesShowHisrecByColorSize', '1', isOn),
  sales_bill_show_discount: shop('billShowDiscount', '1', isOn),
  achie_avg_model: shop('enableKPIAverage', '0', isOn),
  stored_pay_first: shop('storedPayFirst', '0', isOn),
  invinout_checknum: shop('invinoutChecknum', '0', isOn),
  movesumprice: shop('moveSumPrice', '0', text),
  auto_fill_sales_deliver: shop('autoFillSalesDeliver', '1', isOn),
  show_logistics: shop('showLogistics', '1', isOn),
  rofa_security_code: shop('securityCode', '', text),
  // Where customers find the pages of the server; only our own says so.
  visitor_url: shop('visitorUrl', '', text),
  // Which services nobody answers for behind the server, and what the shop can do instead.
  unreached_services: shop('unreached', '{}', reasons),
  electronic_receipts_enabled: shop('enableElectronTicket', '0', isOn),
  rofa_dres_sales_warning_days: shop('salesWarningDays', '0', Number),
  usescore: shop('useScore', '1', isOn),
  scan_storage_order_enable_to_pay: shop('scanStorageOrderEnableToPay', '1', isOn),
  enable_pc_print: shop('enablePCPrint', '0', isOn),

  rofa_special_account: user('isSpecialAccount', '0', isOn),
};

type FieldParameter = (typeof FIELD_PARAMETERS)[keyof typeof FIELD_PARAMETERS];

/** Those fields with their types. */
export type ParameterFields = {
  /**
   * Renames each row to its field and takes the type from its reader: `price_scale` becomes
   * `priceScale: number`, `merge_color_and_size` becomes `goodsSelectionMode: 'SPU' | 'SKU'`.
   * Field names must be unique, because two rows with one field would collapse into one entry.
   */
  [P in FieldParameter as P['field']]: ReturnType<P['read']>;
};

/**
 * The union of a table's values, where `keyof` would give its names.
 */
type MemberOf<Table> = Table[keyof Table];

/** What a shop, its unit, its tenant or a user can set. A position's are saved with the position. */
export type ParameterCode =
  | Exclude<keyof typeof FIELD_PARAMETERS, 'rofa_bill_detail_max_count'>
  | MemberOf<typeof TenantParamKeys>
  | MemberOf<typeof BusinessParamKeys>
  | MemberOf<typeof SystemParamKeys>
  | MemberOf<typeof UserParamKeys>
  | MemberOf<typeof UserBizParamKeys>;

/** The fields that follow these codes, from what the server knows of them. */
export function parameterFields(
  codes: readonly string[],
  values: Record<string, string | undefined> = {},
) {
  // Widened so that any string can be looked up; a code without a row gives undefined.
  const table: Record<string, Parameter | undefined> = FIELD_PARAMETERS;
  // Holds fields for the given codes only, so assigning the result to the store leaves its other
  // fields alone.
  return Object.fromEntries(
    codes.flatMap((code) => {
      const parameter = table[code];
      // An empty array vanishes in `flatMap`, so callers may mix in codes without a field, as
      // `loadSystemParams` does with 'rofa_enable_search_history'.
      if (!parameter) return [];
      // With `||` an empty saved text also falls back to the default, while '0' is a non-empty
      // string and stays: for `price_scale`, '' reads '2' and gives 2, but '0' gives 0. The outer
      // brackets are needed because `flatMap` removes one level and must leave the pair whole.
      return [[parameter.field, parameter.read(values[code] || parameter.standard)]];
    }),
  ) as Partial<ParameterFields>;
}

/**
 * Every field with its default already read, for example `priceScale: 2` and `canOpenMall: true`.
 */
export const standardFields = Object.fromEntries(
  Object.values<Parameter>(FIELD_PARAMETERS).map(({ field, standard, read }) => [
    field,
    read(standard),
  ]),
) as ParameterFields;

/** Values of the other parameters that hold until one is saved; without one here a code is absent. */
const STANDARDS: { [Owner in ParameterOwner]: Record<string, string> } = {
  system: {
    rofa_printer_alias_map: '{}',
    rofa_scan_qrcode_analyze_strategy: '[]',
    rofa_hot_search: '[]',
    rofa_attendance_version: 'h5',
    rofa_cloud_device_net_config_models: '',
    rofa_enable_search_history: '1',
    rofa_third_party_server_url: '{}',
    et_mini_program_gh_id: '',
    scrollsToTopDisableVersion: '',
  },
  tenant: {
    enable_cloud_scan_gun: '1',
    enable_chain: '0',
    rofa_tenlo_enabled: '0',
    rofa_ticket_ui_v3: '0',
    rofa_spu_list_show_data: '0',
    rofa_balance_inc_order_rest_money: '0',
    rofa_cloud_scan_gun_shop_isolation: '0',
    rofa_cloud_scan_gun_privacy: '0',
    rofa_close_scan_pay: '0',
    rofa_spu_name_length: '50',
    enable_new_pay_service_v2: '0',
  },
  unit: {
    sale_bill_score_mode: '{"mode":"0","scoreGrades":[]}',
    custRank_count: '5',
    supp_search_diffby_shop: '0',
    rofa_coupon_owner_mode: '1',
    rofa_has_pzt: '0',
    print_printMode: '2',
    rofa_times_card_enabled: '1',
    performance_inc_store_value_cost: '0',
    performance_inc_gift_pay: '0',
    performance_inc_groupon_favor: '1',
    performance_inc_score_deduction: '0',
    seller_achieve_stat_full_bill: '0',
    unsalable_warning_days: '30',
    name_allow_repeat: '1',
    rofa_sales_pend_bill_notify: '0',
    sales_bill_allow_balance: '1',
    enable_create_spu_from_gbcode: '0',
    rofa_barcode_mode: '1',
    price_by_sku: '0',
    recharge_allin_give_account: '0',
    enable_pur_recognize_graph_v2: '1',
    inv_check_allownegative: '0',
    rofa_enable_image_search_spu: '0',
    enable_doc_origin_upload: '0',
    inv_move_price_view_by_price_auth: '0',
    buy_sum_avg_inc_gift: '1',
    rofa_rounding_score: '0',
    ai_recognize_graph_retail_price: '0',
    enable_vip_card: '0',
    rofa_enable_achieve_goal: '0',
    seller_daily_report: '{"flag":0,"roleIds":[]}',
  },
  shop: {
    support_multi_mode_simultaneous_print: '0',
    rofa_enable_verification: '0',
    sc_barcode_trim_digit: '',
    rofa_online_pay_first: '0',
    use_multi_merchant: '0',
    favor_money_ceil: '0',
    rofa_sales_auto_favor_config: '',
    init_price_from_supp_purprice: '0',
    init_price_from_spu_class_price_rule: '0',
    enable_profit_margin_calculator: '0',
    sc_qrImportShowPay: '1',
    // The label template decides, until somebody says it here.
    rofa_barcode_print_count_by_stock_num: '-1',
    rofa_barcode_print_not_blank: '0',
    enable_ai_img_gen_txt: '0',
    show_chain_stock: '0',
    discount_for_guest: '1',
    unified_sales_discount: '1',
    recharge_rule_fixed_money: '0',
    multi_score_act_mode: '0',
    sales_backmat_expiredays: '0',
    sales_back_expiredays_level: '1',
    expiredays_sales_prodate: '0',
    order_deposit_account: '',
    batch_add_goods_ui_config: '',
  },
  role: {
    only_show_own_sales: '0',
    modify_sale_bill_ower: '1',
    modify_sale_bill_ower_on_edit: '1',
    modify_select_customer: '0',
    modify_sale_bill_prodate_enable: '1',
    permit_modifying_bill_pro_date: '1',
    enable_hide_bill_storage: '0',
    rofa_spu_list_stat_all_shop: '0',
    search_prodate_his: '',
    [FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE]: '0',
  },
  user: {
    rofa_new_cust_front: '1',
    print_userPrintMode: '',
    sales_is_record_pre_owner: '0',
    enable_counselor_floating_window: '1',
    rofa_need_beginner_task: '0',
    // Until somebody chooses one, the device's holds.
    user_language: '',
  },
};

/** What the server answers for a parameter that nobody has saved, or nothing. */
export function standardValue(owner: ParameterOwner, code: string): string | undefined {
  const own = (FIELD_PARAMETERS as Record<string, Parameter>)[code];
  // The default comes back as text, not run through its reader: 'shop' with 'price_scale' gives
  // '2'. A row of another owner doesn't count, so 'user' with the same code looks in that user's
  // table and gives undefined. An empty text, as for 'user_language', is a real answer and differs
  // from undefined.
  return own?.owner === owner ? own.standard : STANDARDS[owner][code];
}

/**
 * Typed as plain objects because `Object.values` reads key tables and arrays alike; the inner
 * array adds a single code. The system's list is empty, so its codes come from the rows with a
 * field alone.
 */
const KEYS: { [Owner in ParameterOwner]: object[] } = {
  system: [],
  tenant: [TenantParamKeys],
  // When points are cleared is named among the shop's parameters, but holds for the whole unit.
  unit: [BusinessParamKeys, [SystemParamKeys.score_auto_clear_config]],
  shop: [SystemParamKeys],
  role: [RoleParamKeys],
  user: [UserParamKeys, UserBizParamKeys],
};

/** All codes that the application reads from an owner. */
export function parameterCodes(owner: ParameterOwner): string[] {
  const withField = Object.entries(FIELD_PARAMETERS)
    .filter(([, parameter]) => parameter.owner === owner)
    .map(([code]) => code);
  // The set drops codes named both in a key table and in a row, keeping the first position. A new
  // row in `FIELD_PARAMETERS` is therefore asked for even if no key table names it.
  return [...new Set([...KEYS[owner].flatMap((keys) => Object.values(keys)), ...withField])];
}
