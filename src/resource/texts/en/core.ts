export default {
  notConnected: 'No network connection. Please check your network settings.',
  requestTimeOut: 'The request timed out. Please try again later.',
  serverFailed: 'Server error',
  serverRefused: 'That did not work. Please try again later.',
  table_dres_style: 'Goods',
  table_dres_style_detail: 'Goods details',
  table_dres_shop_sku: 'Goods prices',
  table_dres_style_class: 'Goods classes',
  table_sc_dict: 'Dictionaries',
  table_sc_user_cust: 'Customers',
  table_sc_org_supp: 'Suppliers',
  table_hr_staff: 'Staff',
  syncFailedAdvice:
    " couldn't be synchronised. Please synchronise later under [System settings -> Clear cache]",
  clearFailedAdvice: " couldn't be cleared. Please clear under [System settings -> Clear cache]",
};
