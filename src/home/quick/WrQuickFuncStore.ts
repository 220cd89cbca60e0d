import { makeAutoObservable } from 'mobx';
import type { IconName } from '../../components/icons/IconFontSet';
import { type Gradient, GradientColors } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';

interface WrFuncItem {
  /** Not the number of a quick function. */
  id: number;
  text: string;
  iconName: IconName;
  iconBackgroundColor: Gradient;
}

const functions: [id: number, title: TextKey, iconName: IconName][] = [
  [1, 'Receive upstream distribution', 'kuaijiegongneng-liansuopuhuo'],
  [2, 'ChainAskGoodsScreen', 'kuaijiegongneng-liansuoyaohuo'],
  [4, 'Upstream inventory quick check', 'shangyoukucunkuaicha'],
  [6, 'Associate upstream', 'guanlianshangyou'],
  [7, 'wholesaleRetailSettings', 'pilingyewushezhi'],
];

/** What a shop can do with the wholesaler that it is linked to. */
export class WrQuickFuncStore {
  funcItems: WrFuncItem[] = [];

  constructor() {
    makeAutoObservable(this);
  }

  handleInitFuncItems() {
    this.funcItems = functions.map(([id, title, iconName]) => ({
      id,
      text: t(title),
      iconName,
      iconBackgroundColor: GradientColors.purple,
    }));
  }
}
