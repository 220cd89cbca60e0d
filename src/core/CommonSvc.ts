import { operation, type Rows } from '../net/operation';
import type { Json } from './Json';
import { stores } from './stores';

interface Mall {
  sessionId: string;
  tenantId: number;
  clusterCode: string;
}

interface CouponPlans {
  billedCoupsPlan?: unknown;
  billRatioCoupPlan?: unknown;
  rechargeCoupsPlan?: unknown;
}

const printCode = operation<{ usingPzcode?: number; templateId?: number } | undefined>(
  'vx-printer-fetchPZCodeSetting',
);
const shopCard = operation<{ val?: number }>('vx-amkt-getShopCardId');
const isChainShop = operation<{ val?: boolean }>('vx-rofa-chain-shop-isChainShop');
const regions = operation<Rows<Json> & { ext?: { regionVer: string } }>('vx-config-region-export');
const specialGoods = operation<Rows<Json>>('vx-dres-speicalSpu-list');

const ofThisShop = () => ({ shopId: stores.commonStore.shopId });

/** What the whole application has to know of the shop. */
export const CommonSvc = {
  logInToMall: operation<Mall | undefined>('vx-ss-mall-trustLoginMall'),
  onlinePay: operation<Json>('vx-config-ugr-tenant-checkOnlinePayChannel'),
  printCode: (printBillType: number) => printCode({ ...ofThisShop(), printBillType }),
  usesChainScore: operation<{ val?: boolean }>('vx-rofa-chain-shop-useChainScore'),
  scoreRules: operation<Json>('vx-score-rule-scoreRule-getRuleToMeta'),
  shopCard: () => shopCard(ofThisShop()),
  isChainShop: () => isChainShop(ofThisShop()),
  couponPlans: operation<CouponPlans>('vx-rofa-findActOpenRecords'),
  goodUIConfig: operation<Json>('vx-dres-getGoodUIConfig'),
  /** None where `regionVer` is the newest version. */
  regions: (regionVer?: string) => regions({ regionVer }),
  botStatus: operation<{ flag?: string }>('vx-rofa-bot-status'),
  videoUploadSign: operation<{ val?: string }>('vx-rofa-getVideoUploadSign'),
  specialGoods: () => specialGoods({ pageSize: 0 }),
};
