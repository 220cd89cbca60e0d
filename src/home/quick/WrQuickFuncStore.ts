import { makeAutoObservable } from 'mobx';
import type { IconName } from '../../components/icons/IconFontSet';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { type TextKey, t } from '../../core/texts/i18n';

interface WrFuncItem {
  /** Not the number of a quick function. */
  id: number;
  text: string;
  iconName: IconName;
  iconBackgroundColor: Gradient;
}

export const wrFunctions: [id: number, title: TextKey, iconName: IconName][] = [
  [1, 'Receive upstream distribution', 'kuaijiegongneng-liansuopuhuo'],
  [2, 'ChainAskGoodsScreen', 'kuaijiegongneng-liansuoyaohuo'],
  [4, 'Upstream inventory quick check', 'shangyoukucunkuaicha'],
  [6, 'Associate upstream', 'guanlianshangyou'],
  [7, 'wholesaleRetailSettings', 'pilingyewushezhi'],
];

/** Where each of them is done, and who may. */
export const wrTargets: Record<number, { screen: string; right: string; params?: object }> = {
  1: {
    screen: 'ChainGoodsStockInScreen',
    right: Features.purchase.chainSaleGoods,
    params: { isWr: true },
  },
  2: { screen: 'ChainAskGoodsScreen', right: Features.apply.add },
  4: { screen: 'WrInventoryQuickcheckScreen', right: Features.goods.checkInv },
  6: { screen: 'WrAssociateUpstreamScreen', right: Features.funcSetting.setting },
  7: { screen: 'WrSettingScreen', right: Features.funcSetting.setting },
};

/** What a shop can do with the wholesaler that it is linked to. */
export class WrQuickFuncStore {
  funcItems: WrFuncItem[] = [];

  constructor() {
    makeAutoObservable(this);
  }

  handleInitFuncItems() {
    this.funcItems = wrFunctions.map(([id, title, iconName]) => ({
      id,
      text: t(title),
      iconName,
      iconBackgroundColor: GradientColors.purple,
    }));
  }
}
