export default {
  appMarket: 'App market',
  centralArea: 'Configuration centre',
  clearFailedAdvice:
    ' could not be cleared. Please clear it by hand under [Settings > Clear cache].',
  encryptionFailed: 'Encryption failed. Please contact support.',
  mainBusiness: 'Main business',
  notConnected: 'No network connection. Please check your network settings.',
  print: 'Print',
  requestTimeOut: 'The request timed out. Please try again later.',
  serverFailed: 'Server error',
  serverRefused: 'That did not work. Please try again later.',
  syncFailedAdvice:
    ' could not be synchronised. Please synchronise by hand later under [Settings > Clear cache].',
  table_dres_shop_sku: 'Goods prices',
  table_dres_style: 'Goods',
  table_dres_style_class: 'Goods classes',
  table_dres_style_detail: 'Goods details',
  table_hr_staff: 'Staff',
  table_sc_dict: 'Dictionaries',
  table_sc_org_supp: 'Suppliers',
  table_sc_user_cust: 'Customers',
  uploadPic: 'Picture upload',
};
