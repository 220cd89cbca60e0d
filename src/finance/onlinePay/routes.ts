import { defineRoutes } from '../../navigation/defineRoutes';

export default defineRoutes({
  HasBusinessLicenseScreen: { load: () => import('./HasBusinessLicenseScreen') },
  OnlinePayApplyScreen: { load: () => import('./OnlinePayApplyScreen') },
  HasThreeBusinessLicenseScreen: { load: () => import('./HasThreeBusinessLicenseScreen') },
  OnlinePayCredentialUploadScreen: { load: () => import('./OnlinePayCredentialUploadScreen') },
  BusinessLicenseTipScreen: { load: () => import('./BusinessLicenseTipScreen') },
  BankSettingScreen: { load: () => import('./BankSettingScreen') },
  BankWebsiteSelectionScreen: { load: () => import('./BankWebsiteSelectionScreen') },

  EPaymentApplyScreen: { load: () => import('./EPaymentApplyScreen') },
  EPaymentStepsScreen: { load: () => import('./EPaymentStepsScreen') },
  EPaymentIDCardScreen: { load: () => import('./EPaymentIDCardScreen') },
  EPaymentShopScreen: { load: () => import('./EPaymentShopScreen') },
  EPaymentAddressScreen: { load: () => import('./EPaymentAddressScreen') },
  EPaymentBankScreen: { load: () => import('./EPaymentBankScreen') },
  MerchantManageScreen: { role: 'business_list', load: () => import('./MerchantManageScreen') },
  MerchantShopScreen: { role: 'business_detail', load: () => import('./MerchantShopScreen') },
});
