import { defineRoutes } from '../navigation/defineRoutes';

const party = async () => ({
  default: (await import('./page/CustomerDetailScreen')).CustomerDetailScreen,
});

const payRecords = async () => ({
  default: (await import('./payRecords/CustomerPayRecordsScreen')).CustomerPayRecordsScreen,
});

const payRecord = async () => ({
  default: (await import('./payRecords/PayRecordsDetailV3Screen')).PayRecordsDetailV3Screen,
});

export default defineRoutes({
  RechargeV2Screen: { role: 'plain_editor', load: () => import('./pay/RechargeV2Screen') },
  FixedRechargeSelectionScreen: {
    role: 'plain_editor',
    load: () => import('./pay/FixedRechargeSelectionScreen'),
  },
  RechageSuccessV2Screen: {
    role: 'business_detail',
    load: async () => ({
      default: (await import('./pay/RechargeSuccessV2Screen')).RechargeSuccessV2Screen,
    }),
  },
  CollectionV2Screen: { role: 'plain_editor', load: () => import('./pay/CollectionV2Screen') },
  CollectionSuccessV2Screen: {
    role: 'business_detail',
    load: () => import('./pay/CollectionSuccessV2Screen'),
  },
  CustomerPayScreen: { role: 'plain_editor', load: () => import('./pay/CustomerPayScreen') },
  CustomerPayRecordsScreen: { role: 'business_list', load: payRecords },
  CustomerBalanceDetailScreen: { role: 'business_list', load: payRecords },
  PayRecordsDetailV3Screen: { role: 'business_detail', load: payRecord },
  PayRecordsDetailScreen2: { role: 'business_detail', load: payRecord },
  RechargeInfoScreen: {
    role: 'business_list',
    load: () => import('./rechargeRule/RechargeInfoScreen'),
  },
  RechargeEditScreen: {
    role: 'plain_editor',
    load: () => import('./rechargeRule/RechargeEditScreen'),
  },
  BalanceNoteScreen: {
    role: 'business_detail',
    load: () => import('./account/BalanceNoteScreen'),
  },
  CustomerScoreScreen: {
    role: 'business_detail',
    load: () => import('./account/CustomerScoreScreen'),
  },
  CustomerBatchEditPropsScreen: {
    load: () => import('./batch/CustomerBatchEditPropsScreen'),
  },
  CustomerSelection: { load: () => import('./picker/CustomerSelectionScreen') },

  ScoreIndexScreen: { role: 'business_list', load: () => import('./points/ScoreIndexScreen') },
  ScoreEditScreen: { role: 'plain_editor', load: () => import('./points/ScoreEditScreen') },
  ScoreClearSettingsScreen: { load: () => import('./points/ScoreClearSettingsScreen') },
  ScoreExpireScreen: { load: () => import('./points/ScoreExpireScreen') },
  ScoreDeductionEditScreen: {
    role: 'plain_editor',
    load: () => import('./points/ScoreDeductionEditScreen'),
  },
  VipRulesScreen: { role: 'business_list', load: () => import('./levels/VipRulesScreen') },
  VipRulesSettingScreen: {
    role: 'plain_editor',
    load: () => import('./levels/VipRulesSettingScreen'),
  },
  CustomerIndexV2Screen: {
    role: 'business_list',
    load: () => import('./index/CustomerIndexV2Screen'),
  },
  AddressBookImportScreen: {
    role: 'plain_editor',
    load: () => import('./contacts/AddressBookImportScreen'),
  },
  CustomerIndexScreen: { role: 'business_list', load: () => import('./older/CustomerIndexScreen') },
  CustomerDetailScreen: { role: 'business_detail', load: party },
  CustomerDetailsScreen: {
    role: 'business_detail',
    load: () => import('./older/CustomerDetailsScreen'),
  },
  CustomerDetailsV2Screen: {
    role: 'business_detail',
    load: () => import('./file/CustomerDetailsV2Screen'),
  },
  CustomerEditV2Screen: {
    role: 'plain_editor',
    load: () => import('./edit/CustomerEditV2Screen'),
  },
  CustomerProfileForSaasScreen: {
    role: 'business_detail',
    load: () => import('./portrait/CustomerProfileForSaasScreen'),
  },
  CustomerProfileScreen: {
    role: 'business_detail',
    load: () => import('./portrait/CustomerProfileScreen'),
  },
  CustomerPropsSelectionScreen: { load: () => import('./edit/CustomerPropsSelectionScreen') },
  CustomerMoreScreen: { load: () => import('./page/CustomerMoreScreen') },
  ProviderPriceRateEditScreen: { load: () => import('./page/ProviderPriceRateEditScreen') },

  ChooseCustomerLabel: { load: () => import('./labels/ChooseLabelScreen') },
  CustomerLabelListScreen: {
    role: 'business_list',
    load: () => import('./labels/CustomerLabelListScreen'),
  },
  EditCustomerLabelScreen: {
    role: 'business_detail',
    load: () => import('./labels/EditCustomerLabelScreen'),
  },
  CustomerLabelAddCustomerScrenn: {
    load: async () => ({
      default: (await import('./labels/CustomerLabelAddCustomerScreen'))
        .CustomerLabelAddCustomerScreen,
    }),
  },
  CustomerChangeLogScreen: {
    role: 'business_detail',
    load: () => import('./changes/CustomerChangeLogScreen'),
  },

  ChangeBindVipScreen: { load: () => import('./card/ChangeBindVipScreen') },
  CustomerAddressBookScreen: {
    role: 'business_detail',
    load: () => import('./addresses/CustomerAddressBookScreen'),
  },
  CustomerAddressEditScreen: {
    role: 'plain_editor',
    load: () => import('./addresses/CustomerAddressEditScreen'),
  },
  FamilyListScreen: {
    role: 'business_detail',
    load: () => import('./family/FamilyListScreen'),
  },
  FamilyMemberEditScreen: {
    role: 'plain_editor',
    load: () => import('./family/FamilyMemberEditScreen'),
  },
  FollowUpListScreen: {
    role: 'business_detail',
    load: () => import('./followUps/FollowUpListScreen'),
  },
  FollowUpEditScreen: {
    role: 'plain_editor',
    load: () => import('./followUps/FollowUpEditScreen'),
  },

  TimesCardListScreen: {
    role: 'business_list',
    load: () => import('./timesCards/TimesCardListScreen'),
  },
  TimesCardEditScreen: {
    role: 'plain_editor',
    load: () => import('./timesCards/TimesCardEditScreen'),
  },
  TimesCardOpenScreen: {
    role: 'plain_editor',
    load: () => import('./timesCards/TimesCardOpenScreen'),
  },
  TimesCardOpenDetailScreen: {
    role: 'business_detail',
    load: () => import('./timesCards/TimesCardOpenDetailScreen'),
  },
  CusomerTimesCardScreen: {
    role: 'business_list',
    load: async () => ({
      default: (await import('./timesCards/CustomerTimesCardScreen')).CustomerTimesCardScreen,
    }),
  },
  UseTimesCardScreen: {
    role: 'plain_editor',
    load: () => import('./timesCards/UseTimesCardScreen'),
  },
  HoldTimesCardCustScreen: {
    role: 'business_list',
    load: () => import('./timesCards/HoldTimesCardCustScreen'),
  },
  TimesCardUseDetailScreen: {
    role: 'business_list',
    load: () => import('./timesCards/TimesCardUseDetailScreen'),
  },

  SVIPRankListScreen: {
    role: 'business_list',
    load: () => import('./paidRanks/SVIPRankListScreen'),
  },
  SVIPRankEditScreen: {
    role: 'plain_editor',
    load: () => import('./paidRanks/SVIPRankEditScreen'),
  },
  SVIPRankOpenRecordScreen: {
    role: 'business_list',
    load: () => import('./paidRanks/SVIPRankOpenRecordScreen'),
  },
  SVIPOpenScreen: { role: 'plain_editor', load: () => import('./paidRanks/SVIPOpenScreen') },
  SVIPCustListScreen: {
    role: 'business_list',
    load: () => import('./paidRanks/SVIPCustListScreen'),
  },
  SVIPOpenSuccessScreen: {
    role: 'business_detail',
    load: () => import('./paidRanks/SVIPOpenSuccessScreen'),
  },
  SVIPRankDetailsScreen: {
    role: 'business_detail',
    load: () => import('./paidRanks/SVIPRankDetailsScreen'),
  },
  SVIPRankOpenRecordDetailScreen: {
    role: 'business_detail',
    load: () => import('./paidRanks/SVIPRankOpenRecordDetailScreen'),
  },

  VIPCardIndexScreen: {
    role: 'business_detail',
    load: () => import('./memberCard/VIPCardIndexScreen'),
  },
  CardListScreen: { role: 'business_list', load: () => import('./memberCard/CardListScreen') },
  AddNewCardScreen: { role: 'plain_editor', load: () => import('./memberCard/AddNewCardScreen') },
  VipCardSettingScreen: {
    role: 'plain_editor',
    load: () => import('./memberCard/VipCardSettingScreen'),
  },
  VIPCardIntroduceScreen: { load: () => import('./memberCard/VIPCardIntroduceScreen') },
  MerchantsCertificationScreen: {
    role: 'plain_editor',
    load: () => import('./memberCard/MerchantsCertificationScreen'),
  },
  UnbindVipCardCustomerScreen: {
    role: 'business_list',
    load: () => import('./memberCard/UnbindVipCardCustomerScreen'),
  },

  CustomerOperationsScreen: {
    role: 'business_list',
    load: () => import('./operations/CustomerOperationsScreen'),
  },
  CustomerOpeDetailScreen: {
    role: 'business_detail',
    load: () => import('./operations/CustomerOpeDetailScreen'),
  },
  CustomCrowdEditScreen: {
    role: 'plain_editor',
    load: () => import('./operations/CustomCrowdEditScreen'),
  },
  IssueCouponsScreen: {
    role: 'plain_editor',
    load: () => import('./operations/IssueCouponsScreen'),
  },
});
