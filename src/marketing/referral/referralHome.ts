import type { IconName } from '../../components/icons/IconFontSet';
import { GradientColors } from '../../components/theme/ThemeKit';
import { Features } from '../../core/rights/Features';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';

const { rewardSettings, rewardRecords, referrerRanking } = Features.referralRewards;

export const ReferralRewardsFuncList = () => [
  {
    title: t('rewardSettings'),
    iconName: 'ic_settings' as IconName,
    iconBackgroundColor: GradientColors.green,
    screenName: 'RewardSettingsScreen',
    permission: rewardSettings,
  },
  {
    title: t('rewardRecords'),
    iconName: 'danju-xiaopiao' as IconName,
    iconBackgroundColor: GradientColors.blue,
    screenName: 'RewardRecordsScreen',
    permission: rewardRecords,
  },
  {
    title: t('referrerRanking'),
    iconName: 'zengzhiyingyong-tuijianyouli' as IconName,
    iconBackgroundColor: GradientColors.purple,
    screenName: 'ReferrerRankingScreen',
    permission: referrerRanking,
  },
];

const FIGURES: [title: TextKey | '', figure: string, text?: typeof moneyText][] = [
  ['referrerCount', 'referrerNum'],
  ['referredCount', 'custNum'],
  // Fills the first row of three.
  ['', ''],
  ['issuedBonus', 'giftMoneyIssued', moneyText],
  ['issuedPoints', 'scoreIssued'],
  ['issuedCoupons', 'couponIssued'],
  ['pendingBonus', 'giftMoneyToBeIssued', moneyText],
  ['pendingPoints', 'scoreToBeIssued'],
  ['pendingCoupons', 'couponToBeIssued'],
];

export const ReferralRewardsDataList = () =>
  FIGURES.map(([title, key, text = String]) => ({ title: title && t(title), key, text }));
