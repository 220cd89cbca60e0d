import { GradientColors } from '../../components/theme/ThemeKit';
import type { ParameterCode } from '../../core/parameters/parameters';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import type { TextKey } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import { openSmsMarketingPortal } from '../smsMarketing';
import type { MarketingAppItem } from '../tiles/AppItem';

export type MarketingCard = 'activities' | 'customers';

interface MarketingTile extends Omit<MarketingAppItem, 'title'> {
  title: TextKey;
  card: MarketingCard;
  /** Who has none of them doesn't see the tile. */
  right: string | string[];
  /** Without its page there is no tile. */
  screen?: string;
  open?: () => unknown;
  /** The function of the shop that has to be on. */
  param?: ParameterCode;
}

const openMemberCard = async () => {
  const { onOpenVIPCard } = await import('../../customer/memberCard/onOpenVIPCard');
  await onOpenVIPCard(navigationRef);
};

const { blue, green, purple, pink, yellow } = GradientColors;
const { customer, coupons, referralRewards, timeLimitD, fullReduction } = Features;

/** The functions of the marketing page, in the order of their cards. A title is a text's key. */
const marketingTiles: MarketingTile[] = [
  {
    card: 'activities',
    title: 'timeLimitDiscount',
    screen: 'TLDiscountActRecordScreen',
    iconName: 'zengzhiyingyong-xianshizhekou',
    iconBackgroundColor: pink,
    right: Object.values(timeLimitD),
  },
  {
    card: 'activities',
    title: 'flashSale',
    screen: 'SecondKillListScreen',
    iconName: 'yingxiao-yingyong-biaoti',
    iconBackgroundColor: green,
    right: Object.values(timeLimitD),
  },
  {
    card: 'activities',
    title: 'fullReductionRecords',
    screen: 'FullReductionRecordScreen',
    iconName: 'youhuiquanfafang-xiaofeisongquan',
    iconBackgroundColor: purple,
    right: Object.values(fullReduction),
  },
  {
    card: 'activities',
    title: 'countPriceActivity',
    screen: 'CountLimitRecordScreen',
    iconName: 'kuaijiegongneng-cika',
    iconBackgroundColor: blue,
    right: Object.values(Features.countLimitAct),
  },
  {
    card: 'activities',
    title: 'buyXFreeY',
    screen: 'BuyXFreeYRecordScreen',
    iconName: 'zengzhiyingyong-tuijianyouli',
    iconBackgroundColor: green,
    right: Object.values(Features.buyXFreeYAct),
  },
  {
    card: 'activities',
    title: 'nthPieceActivity',
    screen: 'CommonActRecordScreen',
    iconName: 'kuaijiegongneng-piliangxinzeng',
    iconBackgroundColor: purple,
    right: Object.values(fullReduction),
  },
  {
    card: 'customers',
    title: 'coupons',
    screen: 'CouponsListScreen',
    iconName: 'youhuiquandaoqikehu-youhuiquandaoqitongzhi',
    iconBackgroundColor: pink,
    right: [coupons.grant, coupons.add, coupons.stop],
  },
  {
    card: 'customers',
    title: 'pointsRules',
    screen: 'ScoreIndexScreen',
    iconName: 'yingyong-duobeijifen',
    iconBackgroundColor: yellow,
    right: Features.score.edit,
  },
  {
    card: 'customers',
    title: 'vipLevels',
    screen: 'VipRulesScreen',
    iconName: 'ic_vip_card',
    iconBackgroundColor: blue,
    right: customer.query,
  },
  {
    card: 'customers',
    title: 'vipCard',
    open: openMemberCard,
    iconName: 'ic_vip_card',
    iconBackgroundColor: purple,
    right: Features.appMarket.vipCard,
  },
  {
    card: 'customers',
    title: 'timesCards',
    screen: 'TimesCardListScreen',
    param: 'rofa_times_card_enabled',
    iconName: 'kuaijiegongneng-cika',
    iconBackgroundColor: green,
    right: Features.timesCard.timesCard,
  },
  {
    card: 'customers',
    title: 'referralReward',
    screen: 'ReferralRewardsScreen',
    iconName: 'zengzhiyingyong-tuijianyouli',
    iconBackgroundColor: pink,
    right: Object.values(referralRewards),
  },
  {
    card: 'customers',
    title: 'rebates',
    screen: 'RebateRulesScreen',
    iconName: 'kuaijiegongneng-shoukuan',
    iconBackgroundColor: purple,
    right: coupons.rules,
  },
  {
    card: 'customers',
    title: 'storedValueRules',
    screen: 'RechargeInfoScreen',
    iconName: 'ic_pay',
    iconBackgroundColor: blue,
    right: Features.funcSetting.setting,
  },
  {
    card: 'customers',
    title: 'smsMarketing',
    open: openSmsMarketingPortal,
    iconName: 'yingyong-duanxin',
    iconBackgroundColor: green,
    right: Features.appMarket.sms,
  },
];

/** Those of functions that the shop has, and the user may use. */
export const offeredTiles = () =>
  marketingTiles
    .filter(({ right }) => [right].flat().some(PermissionSvc.hasPermission))
    .filter(({ param }) => !param || stores.commonStore.businessParams[param] === '1');
