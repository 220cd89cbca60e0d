import { AccountsUseType } from '../../bill/AccountsUseType';
import type { IconName } from '../../components/icons/IconFontSet';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import type { EventName } from '../../core/usage/EventName';
import { partyPage } from '../../customer/partyPage';
import { TargetType } from '../../customer/TargetType';

/** A screen that the shop's menu opens. */
export interface MenuTarget {
  /** A text key. */
  title: TextKey;
  screen: string;
  params?: () => Record<string, unknown>;
  /** Tells the screen what lay beneath it. */
  keepsTrail?: boolean;
  /** The function that the user must be granted, and the text key of what he is told without it. */
  right?: string;
  refusal?: TextKey;
  /** Whether the shop has the function, and the user something to do with it. */
  isOffered?: () => boolean;
  event?: keyof typeof EventName;
}

/** The staff screens work on this store. */
const staffManagerStore = () => ({ store: stores.staffStore });

/** Its money comes from online payment. */
export const hasWallet = () => {
  const { tenantParams, onlinePay } = stores.commonStore;
  return tenantParams.rofa_close_scan_pay !== '1' || onlinePay.isOpen;
};

export const menuTargets = {
  switchShop: {
    title: 'switchShop',
    screen: 'ShopChangeScreen',
    event: 'UA_QUICK_CHANGE_SHOP',
  },
  shopManage: {
    title: 'shopManage',
    screen: 'ShopDetailScreen',
    params: () => ({ shopId: stores.commonStore.shopId, store: stores }),
    keepsTrail: true,
    event: 'UA_SHOP_EDIT',
  },
  chain: {
    title: 'chains',
    screen: 'ChainSetListScreen',
    isOffered: () =>
      stores.userStore.isBoss() && stores.commonStore.tenantParams.enable_chain === '1',
  },
  onlineShop: {
    title: 'onlineShop',
    screen: 'VShopScreen',
    isOffered: () => stores.commonStore.canOpenMall,
    event: 'UA_VSHOP_EDIT',
  },
  goodsSetting: {
    title: 'goodsSetting',
    screen: 'GoodsSettingScreen',
    event: 'UA_GOODS_PROPERTY_EDIT',
  },
  accounts: {
    title: 'moneyAccounts',
    screen: 'MyAccountScreen',
    params: () => ({
      shopId: stores.commonStore.shopId,
      accountsUseType: AccountsUseType.VIEW_DETAIL,
    }),
    right: Features.accounts.query,
    refusal: 'noCheckAccountPre',
    event: 'UA_ACCOUNT_EDIT',
  },
  incomeExpenses: {
    title: 'incomeExpenses',
    screen: 'IncomeExpensesScreen',
    right: Features.inExp.inExp,
    refusal: 'noCheckIncomeExpensesPre',
  },
  suppliers: {
    title: 'suppliers',
    get screen() {
      return partyPage();
    },
    params: () => ({ kind: TargetType.supplier }),
    right: Features.provider.query,
    refusal: 'noPermissionForThis',
  },
  supplierTickets: {
    title: 'supplierTickets',
    screen: 'ETicketScreen',
    right: Features.purchase.query,
    refusal: 'noPermissionForThis',
  },
  getGoods: {
    title: 'getGoodsTitle',
    screen: 'GetGoodsScreenV3',
    right: Features.purchase.query,
    refusal: 'noPermissionForThis',
  },
  fullReduction: { title: 'fullReductionRecords', screen: 'FullReductionRecordScreen' },
  staff: {
    title: 'staffManage',
    screen: 'StaffManageScreen',
    params: staffManagerStore,
    right: Features.staff.query,
    refusal: 'noCheckStaffPre',
    event: 'UA_STAFF_EDIT',
  },
  position: {
    title: 'positionManage',
    screen: 'PositionManageScreen',
    params: () => ({ mode: 'manage' }),
    right: Features.position.query,
    refusal: 'noCheckPositionPre',
    event: 'UA_POSITION_EDIT',
  },
  staffAuth: {
    title: 'loginAuthorization',
    screen: 'AuthorizationManageScreen',
    params: staffManagerStore,
    event: 'UA_STAFF_EDIT',
  },
  goodsOfWholesalers: { title: 'viewGoods', screen: 'SupplierListScreenV3' },
  goodsPictures: { title: 'onceDownloadImg', screen: 'OneKeyDownloadListScreenV3' },
  supplierAccounts: { title: 'supplierAccounts', screen: 'SupplierAccountScreenV3' },
  checkGoods: { title: 'checkGoods', screen: 'GetGoodsCheckGoodsScreen' },
  setting: { title: 'setting', screen: 'SettingScreen' },
} satisfies Record<string, MenuTarget>;

/** Who only buys from wholesalers has no till: his menu leads where his home does. */
export const freeMenu: [IconName, MenuTarget][] = [
  ['nahuo-kankuan-biaoti', menuTargets.goodsOfWholesalers],
  ['xiangce', menuTargets.goodsPictures],
  ['guanlianshangyou', menuTargets.supplierAccounts],
  ['nahuo-chahuo-biaoti', menuTargets.checkGoods],
  ['shouye-jinhuo', menuTargets.getGoods],
  ['statements', menuTargets.incomeExpenses],
];
