import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { NetClient, type Params } from '../../net/NetClient';
import { operation, type Rows } from '../../net/operation';
import { sdnSvc } from '../../net/sdnSvc';

/** What a card shows its holder in WeChat; each 1 or 0. */
export interface CardSetting {
  showScoreFlow: number;
  showBalFlow: number;
  showConsRecord: number;
  showBal: number;
  showScore: number;
}

/** A membership card of the shop, or a background that every shop can take for one. */
export interface CardTemplate {
  id?: number;
  ver?: number;
  /** 0 for what every shop can take. */
  unitId?: number;
  /** The picture of a built-in background. */
  docId?: string;
  modelId?: number;
  modelDocId?: string;
  logoDocId?: string;
  shopName?: string;
  /** The WeChat application that the card has for itself. */
  appId?: string;
  subMchAuditFlag?: number;
  wxAuditFlag?: number;
  setting?: CardSetting;
  vxDocCaptions?: Record<string, { org?: string[] }[] | undefined>;
}

export interface WechatApp {
  appId: string;
  name: string;
}

/** The shop's application to WeChat as a merchant. */
export interface MerchantRecord {
  cardId?: number;
  operatorDocId?: string;
  agreementDocId?: string;
  protocolDocId?: string;
  primaryCategoryId?: number;
  secondaryCategoryId?: number;
  vxEntName?: string;
  vxBizLicenceNo?: string;
  vxWechatOfficialAccounts?: string;
  vxAppId?: string;
  auditFlag?: number;
  rem?: string;
  remImgs?: string[];
}

export interface MerchantCategory {
  primary_category_id: number;
  category_name: string;
  secondary_category?: { secondary_category_id: number; category_name: string }[];
}

/** The app market has a server of its own, which knows people by a token in place of the session. */
const market =
  <Reply>(apiKey: string) =>
  async (params: Params = {}) => {
    const mktToken = await AppMarketConfig.loadMarkToken();
    const line = sdnSvc.getCurrentUseLineByCode('amkt') ?? '';
    const form = { apiKey, mktToken, sessionId: '', ...params };
    return NetClient.post<Reply>(`${line}api.do`, form);
  };

export const memberCardApi = {
  fetchDefaultCardTemplate: market<CardTemplate | undefined>('vx-amkt-fetchDefaultCardTemplate'),
  fetchCardTemplate: market<Rows<CardTemplate>>('vx-amkt-fetchCardTemplate'),
  saveTemplate: market<{ val: number }>('vx-amkt-saveTemplate'),
  editCardTemplate: market<{ val: number }>('vx-amkt-editCardTemplate'),
  changeCard: market('vx-amkt-changeCard'),
  loadCardList: market<Rows<CardTemplate>>('vx-amkt-loadCardList'),
  getShareType: market<{ val?: number }>('vx-amkt-getShareType'),
  fetchVIPCardShareURL: market<{ val?: string }>('vx-amkt-fetchVIPCardShareURL'),
  loadVipCardConnWxRelList: market<Rows<WechatApp>>('vx-amkt-loadVipCardConnWxRelList'),
  commitCardToWX: market('vx-amkt-commitCardToWX'),
  /** Of the shop, not of the market. */
  saveVipCardParams: operation('vx-amkt-saveVipCardParams'),
  fetchUnbindCustomer: market<Rows<unknown>>('vx-amkt-fetchUnbindCustomer'),
  merchant: market<MerchantRecord>('vx-amkt-subMerchant-get'),
  saveMerchant: market('vx-amkt-subMerchant-save'),
  merchantCategories: market<Rows<MerchantCategory>>('vx-amkt-subMerchant-categories'),
};
