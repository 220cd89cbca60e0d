import { defineRoutes } from '../navigation/defineRoutes';

export default defineRoutes({
  MarketingHomeScreen: { place: 'tab', load: () => import('./home/MarketingHomeScreen') },
  MultiIntegralScreen: {
    role: 'business_list',
    load: () => import('./multiPoints/MultiIntegralScreen'),
  },
  AddMultiIntagralScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/AddMultiIntegralScreen'),
  },
  MultiIntegralDetailsScreen: {
    role: 'business_detail',
    load: () => import('./multiPoints/MultiIntegralDetailsScreen'),
  },
  AutoMultiPointsSettingsScreen: {
    role: 'business_detail',
    load: () => import('./multiPoints/AutoMultiPointsSettingsScreen'),
  },
  AutoIssueBirthPointsScreen: {
    role: 'business_list',
    load: () => import('./multiPoints/AutoIssueBirthPointsScreen'),
  },
  EditBirthdayPointsScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/EditAutoIssueBirPointRuleScreen'),
  },
  EditLoyaltyDayPointsScreen: {
    role: 'plain_editor',
    load: () => import('./multiPoints/EditLoyaltyDayPointsScreen'),
  },
  FullReductionRecordScreen: {
    role: 'business_list',
    load: () => import('./activities/FullReductionRecordScreen'),
  },
  FullReductionEditor: {
    role: 'business_detail',
    load: () => import('./activities/FullReductionEditor'),
  },
  CountLimitRecordScreen: {
    role: 'business_list',
    load: () => import('./activities/CountLimitRecordScreen'),
  },
  CountLimitActEditScreen: {
    role: 'business_detail',
    load: () => import('./activities/CountLimitActEditScreen'),
  },
  BuyXFreeYRecordScreen: {
    role: 'business_list',
    load: () => import('./activities/BuyXFreeYRecordScreen'),
  },
  BuyXFreeYActEditScreen: {
    role: 'business_detail',
    load: () => import('./activities/BuyXFreeYActEditScreen'),
  },
  CommonActRecordScreen: {
    role: 'business_list',
    load: () => import('./activities/CommonActRecordScreen'),
  },
  CommonActEditScreen: {
    role: 'business_detail',
    load: () => import('./activities/CommonActEditScreen'),
  },
  TLDiscountActRecordScreen: {
    role: 'business_list',
    load: () => import('./discounts/TLDiscountActRecordScreen'),
  },
  TLDiscountActEditor: {
    role: 'business_detail',
    load: () => import('./discounts/TLDiscountActEditor'),
  },
  TLDiscountActGoodsEditor: { load: () => import('./discounts/TLDiscountActGoodsEditor') },
  RebateRulesScreen: { role: 'business_list', load: () => import('./rebates/RebateRulesScreen') },
  RebateByProportionScreen: {
    role: 'plain_editor',
    load: () => import('./rebates/RebateByProportionScreen'),
  },
  RebateByLadderScreen: {
    role: 'plain_editor',
    load: () => import('./rebates/RebateByLadderScreen'),
  },
  RebateStatisticsScreen: {
    role: 'business_list',
    load: () => import('./rebates/RebateStatisticsScreen'),
  },
  ReferralRewardsScreen: {
    role: 'business_list',
    load: () => import('./referral/ReferralRewardsScreen'),
  },
  RewardSettingsScreen: {
    role: 'plain_editor',
    load: () => import('./referral/RewardSettingsScreen'),
  },
  RewardRecordsScreen: {
    role: 'business_list',
    load: () => import('./referral/RewardRecordsScreen'),
  },
  ReferrerRankingScreen: {
    role: 'business_list',
    load: () => import('./referral/ReferrerRankingScreen'),
  },
  SecondKillListScreen: {
    role: 'business_list',
    load: () => import('./flashSales/SecondKillListScreen'),
  },
  SecondKillEditScreen: {
    role: 'plain_editor',
    load: () => import('./flashSales/SecondKillEditScreen'),
  },
  SecondKillDetailsScreen: {
    role: 'business_detail',
    load: () => import('./flashSales/SecondKillDetailsScreen'),
  },
  CouponsChooseVipScreen: { load: () => import('./coupons/giving/CouponsChooseVipScreen') },
  CouponsAutoGrantScreen: {
    role: 'business_list',
    load: () => import('./coupons/plans/CouponsAutoGrantScreen'),
  },
  ConsumerRuleScreen: {
    role: 'business_list',
    load: () => import('./coupons/plans/ConsumerRuleScreen'),
  },
  ConsumerToSendCoupons: {
    role: 'plain_editor',
    load: () => import('./coupons/plans/ConsumerToSendCoupons'),
  },
  ConsumeRatioScreen: {
    role: 'plain_editor',
    load: () => import('./coupons/plans/ConsumeRatioScreen'),
  },
  BirthdayToSendCoupons: {
    role: 'plain_editor',
    load: () => import('./coupons/plans/BirthdayToSendCoupons'),
  },
  VipMemberToSendCoupons: {
    role: 'plain_editor',
    load: () => import('./coupons/plans/VipMemberToSendCoupons'),
  },
  NewUserToSendCoupons: {
    role: 'plain_editor',
    load: () => import('./coupons/plans/NewUserToSendCoupons'),
  },
  CouponsAnalyzeScreen: {
    role: 'business_list',
    load: () => import('./coupons/analysis/CouponsAnalyzeScreen'),
  },
  CouponsCustAnalyzeScreen: {
    role: 'business_list',
    load: () => import('./coupons/analysis/CouponsCustAnalyzeScreen'),
  },
  IssuanceRecordScreen: {
    role: 'business_list',
    load: () => import('./coupons/issued/IssuanceRecordScreen'),
  },
  SendCoupsScreen: { load: () => import('./coupons/giving/SendCoupsScreen') },
  CustomerCouponsScreen: {
    role: 'business_detail',
    load: () => import('./coupons/held/CustomerCouponsScreen'),
  },
  CoupleCouponScreen: {
    role: 'business_detail',
    load: () => import('./coupons/held/CoupleCouponScreen'),
  },
  CoupleCouponScreenV2: {
    role: 'native_fullscreen',
    isModal: true,
    load: () => import('./coupons/held/CoupleCouponScreenV2'),
  },
  RechageGiftCouponDetailsScreen: {
    load: async () => ({
      default: (await import('./coupons/held/RechargeGiftCouponDetailsScreen'))
        .RechargeGiftCouponDetailsScreen,
    }),
  },
  CouponsListScreen: {
    role: 'business_list',
    load: () => import('./coupons/CouponsListScreen'),
  },
  CouponsDetails: { role: 'business_detail', load: () => import('./coupons/CouponsDetails') },
  CouponsEditorScreen: {
    role: 'plain_editor',
    load: () => import('./coupons/CouponsEditorScreen'),
  },
  CommonSelectCouponsScreen: {
    load: () => import('./coupons/choosing/CommonSelectCouponsScreen'),
  },
  ShareFRScreen: { load: () => import('./activities/ShareFRScreen') },
  ActGoodsListScreen: { load: () => import('./activities/ActGoodsListScreen') },
});
