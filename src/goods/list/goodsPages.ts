import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';

const { goods, check, transferOut, transferIn, apply, purchase } = Features;

/** The pages of the goods screen in the order of its title menu; one of the rights opens a page. */
const PAGES = [
  { key: 'GoodsListPage', title: 'goodsList', rights: [goods.query, check.query] },
  { key: 'CheckPlanFragment', title: 'checkPlans', rights: [check.query] },
  { key: 'CheckBillsFragment', title: 'checkBills', rights: [check.query] },
  {
    key: 'TransfersTabScreen',
    title: 'transfers',
    rights: [transferOut.query, transferIn.query],
  },
  {
    key: 'ApplyGoodsIndexScreen',
    title: 'goodsRequests',
    rights: [apply.check, apply.receiveCheck],
  },
  {
    key: 'ChainTransfersTabScreen',
    title: 'chainTransfer',
    rights: [transferIn.chainTransferTab, transferIn.chainAskGoodsTab],
  },
  { key: 'SeasonalIn', title: 'seasonWarehouseIn', rights: [goods.modifyInv] },
  { key: 'SeasonalOut', title: 'seasonWarehouseOut', rights: [goods.modifyInv] },
  { key: 'WaitPutInStorageScreen', title: 'waitInStockNumTotal', rights: [purchase.query] },
] as const satisfies { key: string; title: TextKey; rights: string[] }[];

export type GoodsPageKey = (typeof PAGES)[number]['key'];

/** Those that the user may see: without any, nothing leads to the screen. */
export const goodsPages = () =>
  PAGES.filter(({ rights }) => rights.some((right) => PermissionSvc.hasPermission(right)));
