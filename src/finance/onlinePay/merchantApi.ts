import { operation, type Rows } from '../../net/operation';
import type { FlagCode } from './FlagCode';

export interface SubMchData {
  ownerName?: string;
  ownerPhone?: string;
  ownerIdCard?: string;
  /** The last day of validity, as YYYYMMDD. */
  ownerIdCardValid?: string;
  ownerIdCardFront?: string;
  ownerIdCardBack?: string;
  shopAppearDoc?: string;
  shopInsideDoc?: string;
  subMchAddress?: string;
  provCode?: string;
  cityCode?: string;
  areaCode?: string;
  addrDetail?: string;
  bankDocId?: string;
  bankAccountNo?: string;
  bankName?: string;
}

export interface MerchantRecord {
  id?: number;
  /** A value of `EPayApplyStatus`. */
  flag?: number;
  /** The steps that are done, one bit each. */
  stepCapability?: number;
  subMchData?: SubMchData;
  reason?: string;
}

/** What a page of the merchant service asks for in its address. */
export interface PageParams {
  /** Missing until the shop has a merchant. */
  merchantId?: string;
  mockToken: string;
  bizId: string;
  callbackUrl: string;
  bizLine: string;
}

export interface MerchantRow {
  id: number;
  merchantId: string;
  name: string;
  state: FlagCode;
  reason: string;
  shopNames: string[];
}

/** The merchants through whom the shop collects online. */
export const merchantApi = {
  list: operation<Rows<MerchantRow>>('vx-mdm-merchant-list'),
  listShops: operation('vx-config-getMerchantShopList'),
  saveShops: operation('vx-config-saveMerchantUseShop'),
  fetchPageParams: operation<PageParams>('vx-mdm-merchant-genH5Params'),
  identifyIDCard: operation<{ validDate?: string; id?: string; name?: string } | null>(
    'vx-mdm-idCardDetect',
  ),
  identifyBankCard: operation<{ cardNo?: string; cardBank?: string } | null>(
    'vx-mdm-bankCardDetect',
  ),
  saveMerchant: operation('vx-mdm-merchant-save'),
  getMerchant: operation<MerchantRecord>('vx-mdm-merchant-get'),
  submitMerchant: operation('vx-mdm-merchant-commit'),
  requestSMS: operation<{ bossPhone: string }>('vx-mdm-merchant-sendVerifyCode'),
  getPayAgreementUrl: operation<{ val?: string }>('vx-mdm-merchant-getPayAgreementUrl'),
};
