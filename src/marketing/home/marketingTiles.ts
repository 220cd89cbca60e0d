import { GradientColors } from '../../components/theme/ThemeKit';
import { Features } from '../../core/Features';
import type { TextKey } from '../../core/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { openSmsMarketingPortal } from '../smsMarketing';
import type { MarketingAppItem } from '../tiles/AppItem';

interface MarketingTile extends Omit<MarketingAppItem, 'title'> {
  title: TextKey;
  /** Who has none of them doesn't see the tile. */
  right: string | string[];
  open: () => unknown;
}

/** The functions of the marketing page, in their order. A title is a text's key. */
export const marketingTiles: MarketingTile[] = [
  {
    title: 'vipLevels',
    iconName: 'ic_vip_card',
    iconBackgroundColor: GradientColors.blue,
    right: Features.customer.query,
    open: () => navigationRef.navigate('VipRulesScreen'),
  },
  {
    title: 'storedValueRules',
    iconName: 'ic_pay',
    iconBackgroundColor: GradientColors.orange,
    right: Features.funcSetting.setting,
    open: () => navigationRef.navigate('RechargeInfoScreen'),
  },
  {
    title: 'smsMarketing',
    iconName: 'yingyong-duanxin',
    iconBackgroundColor: GradientColors.blue,
    right: Features.appMarket.sms,
    open: openSmsMarketingPortal,
  },
  {
    title: 'coupons',
    iconName: 'youhuiquandaoqikehu-youhuiquandaoqitongzhi',
    iconBackgroundColor: GradientColors.orange,
    right: [Features.coupons.grant, Features.coupons.add, Features.coupons.stop],
    open: () => navigationRef.navigate('CouponsListScreen'),
  },
  {
    title: 'fullReductionRecords',
    iconName: 'youhuiquanfafang-xiaofeisongquan',
    iconBackgroundColor: GradientColors.orange,
    right: Object.values(Features.fullReduction),
    open: () => navigationRef.navigate('FullReductionRecordScreen'),
  },
  {
    title: 'countPriceActivity',
    iconName: 'kuaijiegongneng-cika',
    iconBackgroundColor: GradientColors.blue,
    right: Object.values(Features.countLimitAct),
    open: () => navigationRef.navigate('CountLimitRecordScreen'),
  },
  {
    title: 'buyXFreeY',
    iconName: 'zengzhiyingyong-tuijianyouli',
    iconBackgroundColor: GradientColors.orange,
    right: Object.values(Features.buyXFreeYAct),
    open: () => navigationRef.navigate('BuyXFreeYRecordScreen'),
  },
  {
    title: 'nthPieceActivity',
    iconName: 'zengzhiyingyong-xianshizhekou',
    iconBackgroundColor: GradientColors.blue,
    right: Object.values(Features.fullReduction),
    open: () => navigationRef.navigate('CommonActRecordScreen'),
  },
];
