/*
 * Holds the fixed shortcuts in three modules, each a title with items that name an icon, a route
 * and optional params. ShortcutScreen creates the store and hands the modules down to the cards
 * and rows.
 */
import type { IconFontProps } from '../../components/icons/IconFont';
import { t } from '../../core/texts/i18n';

export interface ShortcutItem {
  title: string;
  /**
   * Tied to the names that IconFont accepts, so a mistyped icon fails the type check.
   */
  icon: IconFontProps['name'];
  /**
   * A plain string: the compiler does not check that a screen of this name exists.
   */
  route: string;
  params?: object;
}

export interface ShortcutModule {
  title: string;
  items: ShortcutItem[];
}

/** The functions that are worth trying in a sample shop. */
export class ShortcutStore {
  /**
   * The titles are translated when the store is created and keep that language as long as it
   * lives.
   */
  readonly basicModule: ShortcutModule = {
    title: t('basicFunctions'),
    items: [
      { title: t('trySale'), icon: 'home-sale', route: 'SaleBillEditor' },
      { title: t('tryPurchase'), icon: 'home-purchase', route: 'PurchaseBillEditor' },
      { title: t('tryGoods'), icon: 'home-goods', route: 'GoodsIndexScreen' },
      { title: t('tryCustomers'), icon: 'home-customer', route: 'CustomerIndexV2Screen' },
    ],
  };

  readonly busModule: ShortcutModule = {
    title: t('businessFunctions'),
    items: [
      {
        title: t('tryNewGoods'),
        icon: 'shouye-xinzeng',
        route: 'GoodsEditScreen',
        params: { type: 'add' },
      },
      { title: t('tryStockCheck'), icon: 'statements', route: 'CheckPlanEditor' },
      { title: t('tryMemberCard'), icon: 'ic_vip_card', route: 'VIPCardIndexScreen' },
    ],
  };

  readonly analyzeModule: ShortcutModule = {
    title: t('analysisFunctions'),
    items: [
      { title: t('tryGoodsAnalysis'), icon: 'ic_analyze', route: 'GoodAnalyseScreen' },
      { title: t('tryStaffPerformance'), icon: 'ic_user', route: 'ClerkPerformanceScreen' },
    ],
  };
}
