/** Codes of the parameters of a position, as `commonStore.roleParams` holds them. */
export const RoleParamKeys = {
  ONLY_SHOW_OWN_SALES: 'only_show_own_sales',
  MODIFY_SALE_BILL_OWNER: 'modify_sale_bill_ower',
  MODIFY_SALE_BILL_OWNER_ON_EDIT: 'modify_sale_bill_ower_on_edit',
  MODIFY_SELECT_CUSTOMER: 'modify_select_customer',
  MODIFY_SALE_BILL_PRODATE_ENABLE: 'modify_sale_bill_prodate_enable',
  PERMIT_MODIFYING_BILL_PRO_DATE: 'permit_modifying_bill_pro_date',
  /** The lowest discount that staff may give, as a fraction. */
  SALES_MIN_DISCOUNT: 'sales_min_discount',
  ENABLE_HIDE_BILL_STORAGE: 'enable_hide_bill_storage',
  rofa_spu_list_stat_all_shop: 'rofa_spu_list_stat_all_shop',
  search_prodate_his: 'search_prodate_his',
} as const;

export const RoleParamCodes: string[] = Object.values(RoleParamKeys);

/** "1" forbids a position to change the discount money of a bill. */
export const FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE = 'forbid_modify_favor_money';
