import type { IconFontProps } from './IconFont';

const RED = '#e5452f';
const GRAY = '#8a9099';

/** Named icons of bills and lists, to spread into `IconFont`. */
export const IconConfigs = {
  filter: { name: 'ic_filter', size: 18 },
  search: { name: 'ic_search', size: 18, color: GRAY },
  tips: { name: 'ic_tips', size: 16, color: GRAY },
  menuMore: { name: 'gengduo', size: 22 },
  more: { name: 'gengduo', size: 20 },
  change: { name: 'ic_switch', size: 18 },
  delete: { name: 'ic_delete', size: 20, color: RED },
  drag: { name: 'ic_drag', size: 18, color: GRAY },
  bind: { name: 'ic_bind', size: 18 },
  analyze: { name: 'ic_analyze', size: 20 },
  export: { name: 'ic_export', size: 20 },
  goodsReplenish: { name: 'ic_replenish', size: 20, color: GRAY },
  vipCard: { name: 'ic_vip_card', size: 20 },
  billEditRed: { name: 'danju-bianji', size: 20, color: RED },
  billInvalidRed: { name: 'ic_invalid', size: 20, color: RED },
  billInvalid: { name: 'ic_invalid', size: 20 },
  billEnd: { name: 'ic_end', size: 20 },
  bag: { name: 'home-sale', size: 20 },
  billShare: { name: 'ic_share', size: 20 },
  printRed: { name: 'danju-dayin', size: 20, color: RED },
  print: { name: 'danju-dayin', size: 20 },
  rollback: { name: 'ic_rollback', size: 20 },
  copyRed: { name: 'fuzhi', size: 20, color: RED },
  copy: { name: 'fuzhi', size: 20 },
  copyAsTransfer: { name: 'ic_transfer', size: 20 },
  delivery: { name: 'ic_delivery', size: 20 },
  goPaying: { name: 'ic_pay', size: 20 },
  staff: { name: 'ic_user', size: 20 },
  modifyRecord: { name: 'ic_modify_record', size: 20 },
  stopUsed: { name: 'ic_stopped', size: 56, color: GRAY },
  statusInvalid: { name: 'ic_invalid', size: 56, color: RED },
  statusInvalidGray: { name: 'ic_invalid', size: 56, color: GRAY },
  statusUsed: { name: 'ic_end', size: 56, color: GRAY },
  statusPast: { name: 'ic_time', size: 56, color: GRAY },
} satisfies Record<string, IconFontProps>;
