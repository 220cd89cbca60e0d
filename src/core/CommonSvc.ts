import { operation, type Rows } from '../net/operation';
import { loadScoreRules } from './loadScoreRules';
import { stores } from './stores';

interface Mall {
  sessionId: string;
  tenantId: number;
  clusterCode: string;
}

/** What became of the shop's wish to collect online. */
export interface OnlinePayState {
  val?: boolean;
  /** The bank. */
  type: string;
  flag?: number;
  enableWalletFunc?: boolean;
}

/** Where pictures come from and go to. */
export interface ImageServer {
  val: string;
  docCenterUrl: string;
  docCenterUrls?: string[];
}

export interface Currency {
  abbr: string;
  name: string;
  /** As it stands behind an amount. */
  unit: string;
  symbol: string;
  /** The most that is change. */
  small?: number;
}

/** Goods that aren't goods: points, wiped-off change, other costs. */
export interface SpecialGoods {
  id: number;
  code: string;
  negative: number;
  scoreCount?: number;
}

/** Which properties of goods the shop's editor shows. */
export interface GoodUIConfig {
  selfView?: { id?: number; tds?: string };
}

interface CouponPlans {
  billedCoupsPlan?: unknown;
  billRatioCoupPlan?: unknown;
  rechargeCoupsPlan?: unknown;
}

interface GoodsCodeSetting {
  usingPzcode?: number;
  templateId?: number;
  makesTemplates?: number;
}

const printCode = operation<GoodsCodeSetting | undefined>('vx-printer-fetchPZCodeSetting');
const shopCard = operation<{ val?: number }>('vx-amkt-getShopCardId');
const isChainShop = operation<{ val?: boolean }>('vx-rofa-chain-shop-isChainShop');
const regions = operation<Rows<unknown> & { ext?: { regionVer: string } }>(
  'vx-config-region-export',
);
const specialGoods = operation<Rows<SpecialGoods>>('vx-dres-speicalSpu-list');

/** The type that labels of goods have among the shop's papers. */
const LABELS = 8;

const ofThisShop = () => ({ shopId: stores.commonStore.shopId });

/** What the whole application has to know of the shop. */
export const CommonSvc = {
  logInToMall: operation<Mall | undefined>('vx-ss-mall-trustLoginMall'),
  onlinePay: operation<OnlinePayState | undefined>('vx-config-ugr-tenant-checkOnlinePayChannel'),
  printCode: () => printCode({ ...ofThisShop(), printBillType: LABELS }),
  usesChainScore: operation<{ val?: boolean }>('vx-rofa-chain-shop-useChainScore'),
  scoreRules: loadScoreRules,
  shopCard: () => shopCard(ofThisShop()),
  isChainShop: () => isChainShop(ofThisShop()),
  couponPlans: operation<CouponPlans>('vx-rofa-findActOpenRecords'),
  goodUIConfig: operation<GoodUIConfig | undefined>('vx-dres-getGoodUIConfig'),
  /** None where `regionVer` is the newest version. */
  regions: (regionVer?: string) => regions({ regionVer }),
  merchant: operation<{ flag?: number } | null>('vx-mdm-merchant-get'),
  /** The currency in which the unit reckons. */
  currency: operation<Currency>('vx-config-currency-get'),
  imageServer: operation<ImageServer>('vx-config-syncImageServerUrl'),
  levelColors: operation<Rows<{ color: string; darkColor: string }>>('vx-config-loadVipRulesColor'),
  /** How many goods have come to the end of their time on sale. */
  saleEndCount: operation<{ val: number }>('vx-config-getSalesEndDateCount'),
  botStatus: operation<{ flag?: string }>('vx-rofa-bot-status'),
  videoUploadSign: operation<{ val?: string }>('vx-rofa-getVideoUploadSign'),
  specialGoods: () => specialGoods({ pageSize: 0 }),
};
