import type { IconName } from '../../components/icons/IconFontSet';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';

export interface QuickFuncItem {
  /** The number under which the server knows the function. */
  id: number;
  text: string;
  iconName: IconName;
  iconBackgroundColor: Gradient;
  /** One of the user's favourites. */
  selected: boolean;
  showOrder: number;
}

interface QuickFunc {
  id: number;
  title: TextKey;
  icon: IconName;
  color: Gradient;
  /** Without this right the user isn't offered the function. */
  right: string;
  onlyInChain?: boolean;
  /** Without them there is nothing to use. */
  needsTimesCards?: boolean;
  /** There is nobody else to send goods to. */
  needsOtherShop?: boolean;
}

const { sale, purchase, purchaseOrder, goods, customer, check, apply, timesCard, transferOut } =
  Features;
const { red, pink, green, blue, purple } = GradientColors;

const catalogue: QuickFunc[] = [
  { id: 1, title: 'quickSale', icon: 'shouye-maihuo', color: red, right: sale.add },
  {
    id: 33,
    title: 'quickSaleOrder',
    icon: 'kuaijiegongneng-dinghuo',
    color: red,
    right: sale.add,
  },
  { id: 2, title: 'quickPurchase', icon: 'shouye-jinhuo', color: green, right: purchase.add },
  {
    id: 34,
    title: 'quickPurchaseOrder',
    icon: 'kuaijiegongneng-jinhuodingdan',
    color: green,
    right: purchaseOrder.add,
  },
  {
    id: 6,
    title: 'quickScanStorage',
    icon: 'kuaijiegongneng-saomaruku',
    color: green,
    right: purchase.storage,
  },
  {
    id: 38,
    title: 'quickTicketStorage',
    icon: 'kuaijiegongneng-paizhaoruku',
    color: green,
    right: purchase.storage,
  },
  { id: 4, title: 'quickCustomer', icon: 'shouye-kehu', color: blue, right: customer.add },
  {
    id: 7,
    title: 'receiveMoney',
    icon: 'kuaijiegongneng-shoukuan',
    color: blue,
    right: customer.receiveMoney,
  },
  {
    id: 15,
    title: 'rechargeMoney',
    icon: 'kuaijiegongneng-chongzhi',
    color: blue,
    right: customer.chargeAdd,
  },
  {
    id: 36,
    title: 'quickTimesCard',
    icon: 'kuaijiegongneng-cika',
    color: blue,
    right: timesCard.timesCard,
    needsTimesCards: true,
  },
  { id: 3, title: 'quickGoods', icon: 'shouye-huopin', color: pink, right: goods.add },
  {
    id: 44,
    title: 'quickGoodsBatch',
    icon: 'kuaijiegongneng-piliangxinzeng',
    color: pink,
    right: goods.add,
  },
  { id: 8, title: 'quickCheck', icon: 'kuaijiegongneng-pandian', color: purple, right: check.add },
  {
    id: 35,
    title: 'quickApply',
    icon: 'kuaijiegongneng-liansuoyaohuo',
    color: purple,
    right: apply.add,
  },
  {
    id: 45,
    title: 'quickTransfer',
    icon: 'kuaijiegongneng-liansuopuhuo',
    color: purple,
    right: transferOut.add,
    needsOtherShop: true,
  },
  {
    id: 37,
    title: 'quickChainStorage',
    icon: 'kuaijiegongneng-liansuopuhuo',
    color: purple,
    right: purchase.chainSaleGoods,
    onlyInChain: true,
  },
];

/** The functions that the user may use here. */
export function offeredQuickFuncs() {
  const { commonStore, shopManageStore } = stores;
  const isInChain = commonStore.tenantParams.enable_chain === '1';
  return catalogue.filter(
    ({ right, onlyInChain, needsTimesCards, needsOtherShop }) =>
      commonStore.hasPermission(right) &&
      (isInChain || !onlyInChain) &&
      (commonStore.hasTimesCards || !needsTimesCards) &&
      (shopManageStore.hasMultipleShop || !needsOtherShop),
  );
}

/** The same as new records. */
export const quickFuncItems = (): QuickFuncItem[] =>
  offeredQuickFuncs().map(({ id, title, icon, color }) => ({
    id,
    text: t(title),
    iconName: icon,
    iconBackgroundColor: color,
    selected: false,
    showOrder: 0,
  }));
