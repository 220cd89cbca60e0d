import { AppConfig } from '../../core/AppConfig';
import { t } from '../../core/texts/i18n';

export const AI_TRY_ON_API_KEYS = {
  GET_CONFIG: 'vx-omc-aiFitting-seller-getConfig',
  GET_ENTRANCE_CONFIG: 'vx-omc-aiFitting-seller-getAiFittingEntranceConfig',
  GEN_SHARE_ID: 'vx-omc-aiFitting-seller-genShareId',
  RECORD_LIST: 'vx-rofa-aiTryOn-recordList',
  GET_ACCOUNT: 'vx-omc-aiFitting-seller-getAccount',
  GET_GOODS_LIST: 'vx-dres-spu-list',
} as const;

/** How many goods one share may have. */
export const MAX_SELECTION = 10;
export const PAGE_SIZE = 20;

export const RECORD_STATUS = {
  ALL: 'ALL',
  PURCHASED: 'PURCHASED',
  FITTING_ONLY: 'FITTING_ONLY',
} as const;

export type RecordStatus = keyof typeof RECORD_STATUS;

/** There once the guide has been seen. */
export const STORAGE_KEY_GUIDE_SEEN = 'AI_TRY_ON_GUIDE_SEEN';
/** Whether customers see what shared goods cost. */
export const STORAGE_KEY_SHOW_PRICE = 'AI_TRY_ON_SHOW_PRICE';
export const RECHARGE_PATH = 'aigc/#/recharge';
export const ENTRY_ICON_NAME = 'yingyong-AIchuanban';

const { account, picture, pageUrl, filmUrl, posterUrl } = AppConfig.tryOnMiniProgram;

/** The card that opens the fitting room. Customers read it, in the shop's language. */
export const SHARE = {
  TITLE: 'AI帮你试穿',
  get CARD_TITLE_TPL() {
    return t('tryOnCardTitle');
  },
  DESC: '',
  THUMB_URL: picture,
  WEBPAGE_URL: pageUrl,
  PATH_BASE: '/ai_fitting/pages/fitting_room/index',
  PLATFORM_WECHAT: 2,
  FALLBACK_USER_NAME: account,
};

export const GUIDE_VIDEO = { videoUrl: filmUrl, posterUrl, ratio: 0.5625 };
