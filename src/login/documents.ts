import { AppConfig } from '../core/AppConfig';

/** What the user accepts before the first login, and where help stands. */
export const documents = {
  privacyPolicy: `${AppConfig.commonWebDocUrl}ipad/wqPrivacy.html`,
  serviceAgreement: `${AppConfig.commonWebDocUrl}agreement/WqServiceAgreement.html`,
  helpCentre: `${AppConfig.commonWebDocUrl}quilloH5/qk-webview/prod/index.html#/helpCenter`,
};
