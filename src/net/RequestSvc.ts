import type { Json } from '../core/Json';
import { NetClient, type Params, type RequestOptions } from './NetClient';

interface RequestParams extends Params {
  apiKey: string;
}

interface ShowOrder {
  id: number;
  showOrder: number;
}

function startRequest<Data = Json>(params: RequestParams, options?: RequestOptions) {
  return NetClient.post<Data>('/api.do', params, options);
}

const loadParams = (owner: Params, params: Params) =>
  startRequest<Record<string, string>>({
    apiKey: 'vx-config-param-getParamVals',
    ...owner,
    ...params,
  });

const call =
  (apiKey: string) =>
  (params: Params = {}) =>
    startRequest({ apiKey, ...params });

/** Calls the business server. Failures reach the caller as they are, as `KZError`s. */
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
  saveSystemParam: call('vx-config-saveSystemParam'),
  enableSystemParam: call('vx-config-enable-dict'),
  disableSystemParam: call('vx-config-disable-dict'),

  syncUserFuncs: call('vx-config-syncUserFuncs'),
  syncGeneralFuncs: call('vx-config-syncGeneralFuncs'),
  syncImageServerUrl: call('vx-config-syncImageServerUrl'),
  loadVipRulesColor: call('vx-config-loadVipRulesColor'),
  loadMerchant: call('vx-mdm-merchant-get'),
  getSalesEndDateCount: call('vx-config-getSalesEndDateCount'),
  checkPurchaseShowVideo: call('vx-config-checkPurchaseShowVideo'),

  loadCurrFullReduction: call('vx-act-list'),
  loadFullReductionResult: call('vx-config-loadFullReductionResult'),
  loadReturnPrice: call('vx-config-loadReturnPrice'),

  checkHasPassword: call('vx-config-checkHasPassword'),
  updatePassword: call('vx-mdm-staff-updateRofaPassword'),
  updateMobile: call('vx-config-updateMobile'),
  cleanScore: call('vx-config-cleanScore'),

  loadElectronQRCode: call('vx-config-loadElectronQRCode'),
  unBindElectronTicket: call('vx-config-unBindElectronTicket'),
  loadCheckGoodsForOwe: call('vx-config-loadCheckGoodsForOwe'),
  loadCheckGoodsForRecord: call('vx-config-loadCheckGoodsForRecord'),
  loadCheckGoodsForOweDetail: call('vx-config-loadCheckGoodsForOweDetail'),
  getMerchantShopList: call('vx-config-getMerchantShopList'),
  saveMerchantUseShop: call('vx-config-saveMerchantUseShop'),
};

export function batchUpdateGoodsClassShowOrder(list: ShowOrder[]) {
  return startRequest({ apiKey: 'vx-config-batchUpdateGoodsClassShowOrder', jsonParam: list });
}

export function batchUpdateDictShowOrder(list: ShowOrder[]) {
  return startRequest({ apiKey: 'vx-config-batchUpdateDictShowOrder', jsonParam: list });
}
