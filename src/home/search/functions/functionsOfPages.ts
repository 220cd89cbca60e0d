import { offeredAiFunctions } from '../../../ai/aiFunctions';
import { mayOrder, openWhatToOrder } from '../../../ai/operations/whatToOrder';
import { BillSubType } from '../../../bill/BillSubType';
import { hasMakerPages } from '../../../core/market/hasMakerPages';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import type { TextKey } from '../../../core/texts/i18n';
import { goodsPages } from '../../../goods/list/goodsPages';
import { offeredTiles } from '../../../marketing/home/marketingTiles';
import { frontNavigation } from '../../../navigation/frontNavigation';
import type { ChainReport } from '../../../statistics/diary/chainReports';
import { reports } from '../../../statistics/diary/useReportEntries';
import { hasWallet, menuTargets } from '../../drawer/menuTargets';
import { SideMenu } from '../../drawer/SideMenu';
import { offeredQuickFuncs } from '../../quick/quickFuncItems';
import { wrFunctions, wrTargets } from '../../quick/WrQuickFuncStore';
import type { FunctionItem } from './FunctionItem';

const { sale, purchase } = Features;

async function startQuickFunc(id: number) {
  const { createItemHandler } = await import('../../quick/createItemHandler');
  createItemHandler({ navigation: frontNavigation, closeMenu: async () => undefined })[id]();
}

/** What shopkeepers call it, where its name doesn't say so. */
const WORDS: Partial<Record<TextKey, TextKey[]>> = {
  receiveMoney: ['debtWords'],
  rechargeMoney: ['rechargeWords'],
  coupons: ['giftCardWords'],
  storedValueRules: ['giftCardWords'],
  vipLevels: ['loyaltyWords'],
  vipCard: ['loyaltyWords'],
  staffPerformance: ['commissionWords'],
  transfers: ['moveWords'],
};

const quickFunctions = (): FunctionItem[] =>
  offeredQuickFuncs().map(({ id, title }) => ({
    title,
    alsoCalled: WORDS[title],
    customNavigate: () => startQuickFunc(id),
  }));

const ofMenu = (): FunctionItem[] => {
  const menu = new SideMenu(frontNavigation);
  const { supplierTickets, getGoods } = menuTargets;
  return [
    ...[supplierTickets, getGoods].map((target) => ({
      title: target.title,
      permissionCode: target.right,
      customNavigate: () => menu.open(target),
    })),
    {
      title: 'wallet',
      customHide: () => !hasWallet(),
      customNavigate: () => menu.onItemWalletClick(),
    },
    {
      title: 'campCourse',
      customHide: () => !hasMakerPages(),
      customNavigate: () => menu.onCampBookingClick(),
    },
    { title: 'helpCentre', customNavigate: () => menu.onItemCustomerClick() },
    { title: 'onlineService', customNavigate: () => menu.onCustomerServiceClick() },
  ];
};

const ofAiCentre = (): FunctionItem[] =>
  stores.commonStore.isSpecialAccount
    ? []
    : [
        { title: 'aiCentre', targetScreen: 'AICenterScreen' },
        ...offeredAiFunctions().map(({ title, screen, params }) => ({
          title,
          alsoCalled: ['aiCentre' as const],
          targetScreen: screen,
          params,
        })),
      ];

const withWholesaler = (): FunctionItem[] =>
  wrFunctions.map(([id, title]) => {
    const { screen, right, params } = wrTargets[id];
    return {
      title,
      customHide: () => !stores.wrCommonStore?.isWrConnected,
      permissionCode: right,
      targetScreen: screen,
      params,
    };
  });

const ofGoods = (): FunctionItem[] =>
  goodsPages().map(({ key, title }) => ({
    title,
    alsoCalled: WORDS[title],
    ...(key === 'ChainTransfersTabScreen'
      ? { targetScreen: key }
      : { targetScreen: 'GoodsIndexScreen', params: { initTabMode: key } }),
  }));

/** What other pages offer by a tile or a row: whatever is new there is found here too. */
export const functionsOfPages = (chainReports: readonly ChainReport[]): FunctionItem[] => [
  ...quickFunctions(),
  {
    // Goods come back from the bill with which they were sold.
    title: 'refundGoods',
    alsoCalled: ['returnWords'],
    permissionCode: sale.query,
    targetScreen: 'BillHistoryScreen',
    params: { store: stores.saleBillHistoryStore },
  },
  {
    title: 'replenishSuggestions',
    customHide: () => !mayOrder(),
    customNavigate: openWhatToOrder,
  },
  {
    title: 'newbieTask_createPurBackBill',
    alsoCalled: ['sendBackWords'],
    permissionCode: purchase.add,
    targetScreen: 'PurchaseBillEditor',
    params: { billSubType: BillSubType.PURCHASE_RETURN },
  },
  {
    title: 'batchAdjustPrice',
    alsoCalled: ['priceWords'],
    permissionCode: Features.goods.batchAdjustPrice,
    targetScreen: 'GoodsBatchOptionsScreen',
    params: { first: 'batchAdjustPrice' },
  },
  {
    title: 'BillHistoryScreen',
    alsoCalled: ['billWords'],
    permissionCode: sale.query,
    targetScreen: 'BillHistoryScreen',
    params: { store: stores.saleBillHistoryStore },
  },
  ...ofMenu(),
  ...ofAiCentre(),
  ...withWholesaler(),
  ...ofGoods(),
  ...reports(frontNavigation).map(({ text, right, open }) => ({
    title: text,
    alsoCalled: ['reportWords' as const, ...(WORDS[text] ?? [])],
    permissionCode: right,
    customNavigate: open,
  })),
  ...chainReports.map(({ text, screen }) => ({ title: text, targetScreen: screen })),
  ...offeredTiles().map(({ title, card, screen, open }) => ({
    title,
    alsoCalled: card === 'activities' ? ['offerWords' as const] : WORDS[title],
    targetScreen: screen,
    customNavigate: open,
  })),
];
