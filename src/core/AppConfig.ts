import { defaultServerUrl } from '../platform/defaultServerUrl';

// The bundler puts the values in, and needs each name written out.
const serverUrl = (process.env.EXPO_PUBLIC_SERVER_URL || defaultServerUrl).replace(/\/+$/, '');
const webUrl = (process.env.EXPO_PUBLIC_WEB_URL || `${serverUrl}/web`).replace(/\/+$/, '');

const addresses = (joined: string | undefined, standard: string) =>
  joined ? joined.split(',') : [standard];

/** Settings of the build: read anywhere, changed nowhere. */
export const AppConfig = {
  /** The first server: configuration centre, app market and, until the login, business server. */
  serverUrl,
  IS_PRODUCT_ENV: process.env.EXPO_PUBLIC_TEST_ENV !== '1',
  commonWebDocUrl: `${webUrl}/`,
  commonWebImgUrl: `${webUrl}/img/`,
  amktweb: `${webUrl}/amkt`,
  mop: `${webUrl}/mop/`,
  getGoH5Config: `${webUrl}/wallet?`,
  /** The page on which the papers of each printer are laid out; without it the shop's own pages do that. */
  printWebUrl: process.env.EXPO_PUBLIC_PRINT_WEB_URL || '',
  aiAssistantUrl: process.env.EXPO_PUBLIC_AI_URL || '',
  analyticsUrl: process.env.EXPO_PUBLIC_ANALYTICS_URL || `${serverUrl}/md.do`,
  /** The application's page in the iOS store. */
  appStoreUrl: process.env.EXPO_PUBLIC_APP_STORE_URL || '',
  /** The maker's own account, with which whoever shows the application logs in on any device. */
  demoAccount: process.env.EXPO_PUBLIC_DEMO_ACCOUNT || '',
  GTE_APPID: process.env.EXPO_PUBLIC_ONE_TAP_LOGIN_ID || '',
  codePushKey: process.env.EXPO_PUBLIC_CODE_UPDATE_KEY || '',
  loganConfig: {
    maxFileBytes: 2 * 1024 * 1024,
    keptDays: 7,
    uploadUrl: process.env.EXPO_PUBLIC_LOG_URL || `${serverUrl}/log.do`,
  },
  /** The gateway's public RSA keys, as PEM or its Base64 part. */
  gatewayKey: process.env.EXPO_PUBLIC_GATEWAY_KEY || '',
  gatewayTestKey: process.env.EXPO_PUBLIC_GATEWAY_TEST_KEY || '',
  /** Whole addresses, the best line first. */
  printCentreUrls: addresses(process.env.EXPO_PUBLIC_PRINT_URLS, `${serverUrl}/print/api.do`),
  oaUrls: addresses(process.env.EXPO_PUBLIC_OA_URLS, `${serverUrl}/mycrm/callInterface.do`),
  /** Where addresses are searched for, and the key that this service wants. */
  mapServiceUrl: process.env.EXPO_PUBLIC_MAP_URL || serverUrl,
  mapServiceKey: process.env.EXPO_PUBLIC_MAP_KEY || '',
  /** The outside contact centre's web chat, and under what id it knows this application. */
  contactCentre: {
    url: process.env.EXPO_PUBLIC_CONTACT_CENTRE_URL || '',
    accessId: process.env.EXPO_PUBLIC_CONTACT_CENTRE_ID || '',
  },
  crashReportDsn: process.env.EXPO_PUBLIC_CRASH_REPORT_URL || '',
  /** The help document on full reductions. */
  fullReductionDocId: process.env.EXPO_PUBLIC_FULL_REDUCTION_DOC || '',
  /** The help documents on activities, and on customers who bring others. */
  activityDocId: process.env.EXPO_PUBLIC_ACTIVITY_DOC || '',
  referralDocId: process.env.EXPO_PUBLIC_REFERRAL_DOC || '',
  /** The help document on cloud scanners that are offline. */
  offlineScannerDocId: process.env.EXPO_PUBLIC_OFFLINE_SCANNER_DOC || 'scannerOffline',
  /** Films on cloud scanners, each with the picture that stands there until it runs. */
  scannerFilms: {
    guide: {
      url: process.env.EXPO_PUBLIC_SCANNER_FILM || `${webUrl}/helpCenter/scanner.mp4`,
      posterUrl: process.env.EXPO_PUBLIC_SCANNER_POSTER || `${webUrl}/helpCenter/scanner.jpg`,
    },
    setup: {
      url: process.env.EXPO_PUBLIC_SCANNER_SETUP_FILM || `${webUrl}/helpCenter/scannerSetup.mp4`,
      posterUrl:
        process.env.EXPO_PUBLIC_SCANNER_SETUP_POSTER || `${webUrl}/helpCenter/scannerSetup.jpg`,
    },
  },
  /** The help document on paid ranks. */
  paidRankDocId: process.env.EXPO_PUBLIC_PAID_RANK_DOC || 'paidRank',
  /** The help document on coupons and cash back of a bill that is changed. */
  couponsStayDocId: process.env.EXPO_PUBLIC_COUPONS_STAY_DOC || 'couponsStay',
  /** The help document on multiple points. */
  multiPointsDocId: process.env.EXPO_PUBLIC_MULTI_POINTS_DOC || '',
  /** The maker's mall: its account at the mini programs, and whose goods it shows. */
  mallMiniProgram: {
    userName: process.env.EXPO_PUBLIC_MALL_ACCOUNT || '',
    tenantId: process.env.EXPO_PUBLIC_MALL_TENANT || '',
    sellerId: process.env.EXPO_PUBLIC_MALL_SELLER || '',
    /** Touch stickers are sold there. */
    stickerSpuId: process.env.EXPO_PUBLIC_MALL_STICKER || '',
  },
  /** Where customers claim coupons: its account, and the picture on the card that opens it. */
  couponMiniProgram: {
    account: process.env.EXPO_PUBLIC_COUPON_ACCOUNT || '',
    picture: process.env.EXPO_PUBLIC_COUPON_PICTURE || `${webUrl}/img/coupon.png`,
  },
  /** Where customers try goods on: its account, the card that opens it, its web page, and a film on it. */
  tryOnMiniProgram: {
    account: process.env.EXPO_PUBLIC_TRY_ON_ACCOUNT || '',
    picture: process.env.EXPO_PUBLIC_TRY_ON_PICTURE || `${webUrl}/img/tryOn.png`,
    pageUrl: process.env.EXPO_PUBLIC_TRY_ON_PAGE || `${webUrl}/aiFitting`,
    filmUrl: process.env.EXPO_PUBLIC_TRY_ON_FILM || '',
    posterUrl: process.env.EXPO_PUBLIC_TRY_ON_POSTER || '',
  },
  /** The account of the mini program that puts cloud printers and scanners onto a network. */
  setupMiniProgram: process.env.EXPO_PUBLIC_SETUP_ACCOUNT || '',
  /** How printers of the two families are joined whose model says no password of its own. */
  printerHotspotPasswords: {
    vx: process.env.EXPO_PUBLIC_VX_HOTSPOT_PASSWORD || '73516482',
    jw: process.env.EXPO_PUBLIC_JW_HOTSPOT_PASSWORD || '90817263',
  } as Record<string, string>,
  /** The help document on a newer version, in place of the one that the server names. */
  upgradeDocId: process.env.EXPO_PUBLIC_UPGRADE_DOC || '',
  /** Parts of the addresses under which suppliers' bills are found: such a code on a photo opens the bill. */
  billLinkHosts: (process.env.EXPO_PUBLIC_BILL_LINK_HOSTS || '').split(',').filter(Boolean),
  /** What the code says under which the customer service is added as a contact. */
  customerServiceCode: process.env.EXPO_PUBLIC_SERVICE_CODE || '',
  /** The help document on touch stickers. */
  stickerDocId: process.env.EXPO_PUBLIC_STICKER_DOC || 'touchSticker',
  /** The help document on coupons. */
  couponDocId: process.env.EXPO_PUBLIC_COUPON_DOC || '',
  /** Where web pages send the user to pay. */
  alipayMiniProgramId: process.env.EXPO_PUBLIC_ALIPAY_MINI_PROGRAM || '',
};

export const IS_INTERNAL_VERSION = process.env.EXPO_PUBLIC_INTERNAL === '1';

export const CodePushKey = {
  iOSStaging: process.env.EXPO_PUBLIC_CODE_UPDATE_KEY_IOS_STAGING || '',
  androidStaging: process.env.EXPO_PUBLIC_CODE_UPDATE_KEY_ANDROID_STAGING || '',
};
