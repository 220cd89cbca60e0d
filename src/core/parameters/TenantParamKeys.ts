/** Codes of the tenant's parameters, as `commonStore.tenantParams` holds them. */
export const TenantParamKeys = {
  enable_cloud_scan_gun: 'enable_cloud_scan_gun',
  enable_chain: 'enable_chain',
  rofa_tenlo_enabled: 'rofa_tenlo_enabled',
  rofa_ticket_ui_v3: 'rofa_ticket_ui_v3',
  rofa_spu_list_show_data: 'rofa_spu_list_show_data',
  rofa_balance_inc_order_rest_money: 'rofa_balance_inc_order_rest_money',
  rofa_cloud_scan_gun_shop_isolation: 'rofa_cloud_scan_gun_shop_isolation',
  rofa_cloud_scan_gun_privacy: 'rofa_cloud_scan_gun_privacy',
  rofa_close_scan_pay: 'rofa_close_scan_pay',
} as const;
