import { BillType } from '../../../bill/BillType';
import { hasMakerPages } from '../../../core/market/hasMakerPages';
import { Features } from '../../../core/rights/Features';
import { isFreeAccount } from '../../../core/rights/isFreeAccount';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { PartyPageMode } from '../../../customer/PartyPageMode';
import { partyPage } from '../../../customer/partyPage';
import { TargetType } from '../../../customer/TargetType';
import { openSmsMarketing } from '../../../marketing/smsMarketing';
import { frontNavigation } from '../../../navigation/frontNavigation';
import { ShareSvc } from '../../../platform/ShareSvc';
import type { ChainReport } from '../../../statistics/diary/chainReports';
import { freeMenu, type MenuTarget, menuTargets } from '../../drawer/menuTargets';
import { addGoods, ifChainAllows } from './addGoods';
import type { FunctionItem } from './FunctionItem';
import { functionsOfPages } from './functionsOfPages';
import { openFullReductionRecords } from './openFullReductionRecords';
import { openMall } from './openMall';
import { openMultiplePoints } from './openMultiplePoints';
import { openPlatformBinding } from './openPlatformBinding';
import { scanToStorage } from './scanToStorage';

const { sale, purchase, goods, customer, provider, check, apply, timesCard } = Features;
const { appMarket, manyIntegral, score, diary, homePage, touchStickers } = Features;

const fromMenu = ({ title, screen, params, right, isOffered }: MenuTarget): FunctionItem => ({
  title,
  customHide: () => isOffered?.() === false,
  targetScreen: screen,
  params: params?.(),
  permissionCode: right,
});

/** A new customer or supplier. */
const newParty = (targetType: TargetType) => ({
  targetScreen: 'CustomerDetailScreen',
  params: { targetType, dwxxSubType: PartyPageMode.add },
});

const isOpenToUser = ({ customHide, permissionCode }: FunctionItem) =>
  !customHide?.() && (!permissionCode || PermissionSvc.hasPermission(permissionCode));

/**
 * Everything that the user can find, in the order in which it is listed. Where several ways lead to the same
 * function, the first one open to him stands for the others: it is also called as they are.
 */
export function getFunctionItems(chainReports: readonly ChainReport[] = []): FunctionItem[] {
  const all = isFreeAccount()
    ? freeMenu.map(([, target]) => fromMenu(target))
    : [...mainFunctions(), ...functionsOfPages(chainReports)];
  const items = all.filter(isOpenToUser);
  const isSame = (other: FunctionItem, { title }: FunctionItem) =>
    other.title === title || other.alsoCalled?.includes(title);
  return items.filter((item, index) => items.findIndex((other) => isSame(other, item)) === index);
}

async function chooseStockCheck() {
  const { addCheckBill } = await import('../../../stock/check/addCheckBill');
  addCheckBill(frontNavigation);
}

function mainFunctions(): FunctionItem[] {
  const isNewCustomer = stores.commonStore.userParams.rofa_new_cust_front === '1';
  const { switchShop, shopManage, chain, onlineShop, goodsSetting, accounts, incomeExpenses } =
    menuTargets;
  const { staff, position, staffAuth, setting } = menuTargets;
  return [
    {
      title: 'addSale',
      alsoCalled: ['quickSale', 'sellWords'],
      permissionCode: sale.add,
      targetScreen: 'SaleBillEditor',
      params: { saleTrackingMode: 'new', saleTrackingEntry: 'shortcut' },
    },
    {
      title: 'suspendedList',
      alsoCalled: ['suspendWords'],
      permissionCode: sale.add,
      targetScreen: 'BillPendingScreen',
      params: { billType: BillType.SALE },
    },
    {
      title: 'quickSaleOrder',
      alsoCalled: ['orderWords'],
      permissionCode: sale.add,
      targetScreen: 'SaleBillEditor',
      params: { isOrder: true },
    },
    {
      title: 'addPurchase',
      alsoCalled: ['quickPurchase', 'aPurchase'],
      permissionCode: purchase.add,
      targetScreen: 'PurchaseBillEditor',
      params: {},
    },
    {
      title: 'scanStorage',
      alsoCalled: ['quickScanStorage'],
      permissionCode: purchase.storage,
      customNavigate: scanToStorage,
    },
    {
      title: 'goodsList',
      alsoCalled: ['stockWords'],
      permissionCode: goods.query,
      targetScreen: 'GoodsIndexScreen',
    },
    {
      title: 'addNewGoods',
      alsoCalled: ['quickGoods', 'newGoodsWords'],
      permissionCode: goods.add,
      customNavigate: ifChainAllows(addGoods),
    },
    {
      title: 'batchAddGoods',
      alsoCalled: ['quickGoodsBatch'],
      permissionCode: goods.add,
      targetScreen: 'BatchAddGoodsScreen',
      customNavigate: ifChainAllows(({ navigate }) => navigate('BatchAddGoodsScreen')),
    },
    {
      title: 'customerList',
      alsoCalled: ['customers', 'customerWords'],
      permissionCode: customer.query,
      targetScreen: partyPage(),
    },
    {
      title: 'addCustomer',
      alsoCalled: ['quickCustomer', 'newMemberWords'],
      permissionCode: customer.add,
      ...(isNewCustomer
        ? { targetScreen: 'CustomerEditV2Screen', params: {} }
        : newParty(TargetType.customer)),
    },
    { ...fromMenu(accounts), alsoCalled: ['cashWords'] },
    { ...fromMenu(menuTargets.suppliers), alsoCalled: ['supplierWords'] },
    { title: 'addProvider', permissionCode: provider.add, ...newParty(TargetType.supplier) },
    {
      title: 'customerOperations',
      permissionCode: customer.operations,
      targetScreen: 'CustomerOperationsScreen',
    },
    {
      title: 'useTimesCard',
      alsoCalled: ['quickTimesCard'],
      customHide: () => !stores.commonStore.hasTimesCards,
      permissionCode: timesCard.timesCard,
      targetScreen: 'UseTimesCardScreen',
      params: { enableEdit: true },
    },
    {
      title: 'addStockCheck',
      alsoCalled: ['quickCheck', 'quickCheckBill', 'checkWords'],
      permissionCode: check.add,
      customNavigate: chooseStockCheck,
    },
    {
      title: 'stockChanges',
      permissionCode: homePage.goodsSum,
      targetScreen: 'GoodsInvRecordScreen',
    },
    {
      title: 'askForGoods',
      alsoCalled: ['quickApply'],
      permissionCode: apply.add,
      targetScreen: 'ApplyGooodsEditor',
      params: {},
    },
    {
      title: 'businessDiary',
      alsoCalled: ['reportWords'],
      permissionCode: diary.sale,
      targetScreen: 'DiaryScreen',
    },
    {
      title: 'goodsAnalysis',
      alsoCalled: ['sellerWords'],
      permissionCode: diary.goodsAnalyze,
      targetScreen: 'GoodAnalyseScreen',
    },
    { title: 'fullReductionRecords', customNavigate: openFullReductionRecords },
    {
      title: 'pointsRules',
      alsoCalled: ['loyaltyWords'],
      permissionCode: score.edit,
      targetScreen: 'ScoreIndexScreen',
    },
    {
      title: 'multiplePoints',
      alsoCalled: ['doublePointsWords'],
      permissionCode: manyIntegral.add,
      customNavigate: openMultiplePoints,
    },
    { title: 'smsMarketing', permissionCode: appMarket.sms, customNavigate: openSmsMarketing },
    {
      title: 'Platform binding',
      permissionCode: appMarket.platformAuth,
      customHide: () => !hasMakerPages(),
      customNavigate: openPlatformBinding,
    },
    {
      title: 'mallMiniProgram',
      customHide: () => !stores.commonStore.canOpenMall || !ShareSvc.reachesOthers,
      customNavigate: openMall,
    },
    { title: 'touchStickers', permissionCode: touchStickers.query, targetScreen: 'PastersScreen' },
    {
      title: 'labelPrinting',
      alsoCalled: ['labelWords'],
      permissionCode: goods.query,
      targetScreen: 'TagPrintScreen',
    },
    { title: 'messageCentre', targetScreen: 'MessageCenterScreen' },
    { title: 'quickFunctions', targetScreen: 'QuickFuncListScreen' },
    fromMenu(switchShop),
    { ...fromMenu(shopManage), alsoCalled: ['shopWords'] },
    ...[chain, onlineShop, goodsSetting].map(fromMenu),
    { ...fromMenu(incomeExpenses), alsoCalled: ['expenseWords'] },
    { ...fromMenu(staff), alsoCalled: ['staffWords'] },
    ...[position, staffAuth, setting].map(fromMenu),
  ];
}
