import type { Activity, MatchedActivity } from '../core/Activity';
import type { Json } from '../core/Json';
import { NetClient, type Params, type RequestOptions, type ServerResponse } from './NetClient';
import { operation, type Rows } from './operation';

interface RequestParams extends Params {
  apiKey: string;
}

interface ShowOrder {
  id: number;
  showOrder: number;
}

/** What a save has made. */
export interface SavedRecord {
  val: number;
  billNo: string;
  ver: number;
  /** 1 for a key that has saved something, whatever the answer was. */
  isSaved?: number;
  /** Somebody has taken back since what was saved, or changed it: then `ver` is the newest. */
  isEnded?: number;
  isChanged?: number;
}

/** How a customer gets the ticket of a bill on his phone. */
export interface ElectronicTicket {
  /** What he scans with it. */
  qrCode?: string;
  /** Whose phone gets the tickets already. */
  ebUserShopId?: string;
  nickName?: string;
  avatar?: string;
}

/** Where pictures come from and go to. */
export interface ImageServer {
  val: string;
  docCenterUrl: string;
  docCenterUrls?: string[];
}

function startRequest<Data = Json>(params: RequestParams, options?: RequestOptions) {
  return NetClient.post<Data>('/api.do', params, options);
}

type ParamValues = ServerResponse<Record<string, string>>;

/** Questions that are asked at the same time about one owner are one. */
const asked = new Map<string, { codes: string[]; answer: Promise<ParamValues> }>();

function loadParams(owner: Params, { codes, ...params }: Params): Promise<ParamValues> {
  const fields = { ...owner, ...params };
  const key = JSON.stringify(fields);
  const others = asked.get(key);
  if (others) {
    others.codes.push(codes);
    return others.answer;
  }
  const all = [codes];
  const answer = Promise.resolve().then(() => {
    asked.delete(key);
    const unique = [...new Set(all.join().split(','))].join();
    return startRequest({ apiKey: 'vx-config-param-getParamVals', ...fields, codes: unique });
  });
  asked.set(key, { codes: all, answer });
  return answer;
}

/** Calls the business server. Failures reach the caller as they are, as `KZError`s. */
interface Offers extends Rows<Activity> {
  /** Names all offers that hold now, where the server does. */
  offers?: string;
}

export const RequestSvc = {
  startRequest,

  /** The same on another server. */
  startFullUrlRequest<Data = Json>(url: string, params: RequestParams) {
    return NetClient.postFullUrl<Data>(url, params);
  },

  // Parameters by owner; `codes` are joined by ",".
  loadSystemParam: (codes: string) =>
    loadParams({ ownerKind: '1', ownerId: '0', domainKind: 'system' }, { codes }),
  loadTenantParams: (params: Params, domainKind = 'business') =>
    loadParams({ ownerKind: '5', domainKind }, params),
  loadFuncParams: (params: Params) =>
    loadParams({ ownerKind: '7', domainKind: 'business' }, params),
  loadShopFuncParams: (params: Params) =>
    loadParams({ ownerKind: '9', domainKind: 'business' }, params),
  loadRoleParams: (params: Params) => loadParams({ ownerKind: '11', domainKind: 'role' }, params),
  loadUserParams: (params: Params, domainKind = 'personal') =>
    loadParams({ ownerKind: '13', domainKind }, params),
  saveSystemParam: operation('vx-config-saveSystemParam'),
  enableSystemParam: operation('vx-config-enable-dict'),
  disableSystemParam: operation('vx-config-disable-dict'),

  syncUserFuncs: operation<Rows<{ id: string }>>('vx-config-syncUserFuncs'),
  syncGeneralFuncs: operation<Rows<{ colAlias: string; mode: number | string }>>(
    'vx-config-syncGeneralFuncs',
  ),
  syncImageServerUrl: operation<ImageServer>('vx-config-syncImageServerUrl'),
  loadVipRulesColor: operation<Rows<{ color: string; darkColor: string }>>(
    'vx-config-loadVipRulesColor',
  ),
  loadMerchant: operation<{ flag?: number } | null>('vx-mdm-merchant-get'),
  getSalesEndDateCount: operation<{ val: number }>('vx-config-getSalesEndDateCount'),
  checkPurchaseShowVideo: operation('vx-config-checkPurchaseShowVideo'),

  loadCurrFullReduction: operation<Offers>('vx-act-list'),
  loadTimeLimitDiscounts: operation<Offers>('vx-act-timeLimitDiscountAct-list'),
  loadFullCountPrices: operation<Offers>('vx-act-fullCountPrice-list'),
  loadFullExempts: operation<Offers>('vx-act-fullExempt-list'),
  loadCommonActs: operation<Offers>('vx-act-commonAct-list'),
  loadFullReductionResult: operation<Rows<MatchedActivity>>('vx-config-loadFullReductionResult'),
  loadReturnPrice: operation<{ val?: number }>('vx-config-loadReturnPrice'),

  checkHasPassword: operation<{ hasPassword?: boolean }>('vx-config-checkHasPassword'),
  updatePassword: operation('vx-mdm-staff-updateRofaPassword'),
  updateMobile: operation('vx-config-updateMobile'),
  cleanScore: operation('vx-config-cleanScore'),
  /** The answer to whatever was saved under this key. */
  findSavedBill: operation<Partial<SavedRecord>>('vx-rofa-findSavedBill', { timeout: 8000 }),

  loadElectronQRCode: operation<ElectronicTicket>('vx-config-loadElectronQRCode'),
  unBindElectronTicket: operation('vx-config-unBindElectronTicket'),
  loadCheckGoodsForOwe: operation<Json>('vx-config-loadCheckGoodsForOwe'),
  loadCheckGoodsForRecord: operation<Json>('vx-config-loadCheckGoodsForRecord'),
  loadCheckGoodsForOweDetail: operation<Json>('vx-config-loadCheckGoodsForOweDetail'),
  getMerchantShopList: operation('vx-config-getMerchantShopList'),
  saveMerchantUseShop: operation('vx-config-saveMerchantUseShop'),
};

export function batchUpdateGoodsClassShowOrder(list: ShowOrder[]) {
  return startRequest({ apiKey: 'vx-config-batchUpdateGoodsClassShowOrder', jsonParam: list });
}

export function batchUpdateDictShowOrder(list: ShowOrder[]) {
  return startRequest({ apiKey: 'vx-config-batchUpdateDictShowOrder', jsonParam: list });
}
