/*
 * Fills the common store's maps of parameters, one request for each group. The exported loaders
 * pick a group and call `load`, which takes either the lazy way with all codes or, for given
 * codes, a direct request guarded by the session. Both end in `apply`, which writes the map and
 * the fields derived from it in one action. The ban on changing the discount money goes its own
 * way, because it is asked for each role separately.
 */
import { runInAction } from 'mobx';
import type { ServerResponse } from '../net/NetClient';
import { RequestSvc } from '../net/RequestSvc';
import { captureSession } from './captureSession';
import { lazyLoadRequest, sessionKey } from './lazyLoadRequest';
import { parameterCodes, parameterFields } from './parameters';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE } from './RoleParamKeys';
import { stores } from './stores';
import { TenantParamKeys } from './TenantParamKeys';
import { UserBizParamCodes } from './UserParamKeys';

type Values = Record<string, string>;

const user = () => stores.userStore.user;

/** The common store's maps of parameters: where each comes from and how its answer is kept. */
const GROUPS = {
  tenantParams: {
    cacheName: 'TenantFuncParams',
    title: '租户功能参数',
    codes: parameterCodes('tenant'),
    // The owner is read when the request is made, not when this table is built, since nobody need
    // be logged in by then.
    request: (codes: string) =>
      RequestSvc.loadTenantParams({ codes, ownerId: user()?.tenantId ?? '' }),
  },
  businessParams: {
    cacheName: 'UnitFuncParams',
    title: '系统功能参数',
    codes: parameterCodes('unit'),
    request: (codes: string) =>
      RequestSvc.loadFuncParams({ codes, ownerId: stores.commonStore.unitId }),
  },
  systemParam: {
    cacheName: 'ShopFuncParams',
    title: '门店功能参数',
    codes: parameterCodes('shop'),
    request: (codes: string) =>
      RequestSvc.loadShopFuncParams({ codes, ownerId: stores.commonStore.shopId }),
  },
  roleParams: {
    cacheName: 'RoleParams',
    title: '角色级别参数',
    codes: parameterCodes('role'),
    // All roles go into one request here, as the list joined by commas that the user record holds.
    request: (codes: string) =>
      RequestSvc.loadRoleParams({ codes, ownerId: user()?.roleIds ?? '' }),
  },
  userParams: {
    cacheName: 'UserFuncParams',
    title: '用户功能参数',
    codes: parameterCodes('user').filter((code) => !UserBizParamCodes.includes(code)),
    request: (codes: string) => RequestSvc.loadUserParams({ codes, ownerId: user()?.userId ?? '' }),
  },
  userBizParams: {
    cacheName: 'UserBizFuncParams',
    title: '用户(业务区)功能参数',
    codes: UserBizParamCodes,
    request: (codes: string) =>
      RequestSvc.loadUserParams({ codes, ownerId: user()?.userId ?? '' }, 'business'),
  },
};

type Group = keyof typeof GROUPS;

/**
 * An answer without data counts as an empty one: all the codes asked for become undefined, except
 * the one that closes collection, which keeps its value.
 */
function apply(group: Group, codes: string[], data: Values = {}) {
  const { commonStore } = stores;
  const { rofa_close_scan_pay: closeCode } = TenantParamKeys;
  // Any other value says nothing about collection, which then goes on as it was.
  const known = codes.filter((code) => code !== closeCode || /^[01]$/.test(data[code]));
  if (group === 'businessParams' && codes.includes('rofa_has_pzt') && !data.rofa_has_pzt) {
    kzlog('----参数同步【rofa_has_pzt】批量同步返回缺失');
  }
  runInAction(() => {
    // A code that is absent now is off, whatever it was before.
    for (const code of known) commonStore[group][code] = data[code];
    // Derived fields change in the same action as the map, so that observers never see one without
    // the other.
    Object.assign(commonStore, parameterFields(codes, data));
  });
}

/** Loads all codes of a group, from what was kept where possible, or the given ones anew. */
async function load(group: Group, given?: string[]) {
  const { cacheName, title, codes, request } = GROUPS[group];
  const applyAnswer = ({ data }: ServerResponse<Values>) => {
    apply(group, given ?? codes, data);
    kzlog(`${title}同步成功${JSON.stringify(data)}`);
  };
  // Only a full load goes through the cache. The key is that of the whole group, so an answer with
  // a few codes must not be kept under it.
  if (!given) {
    const key = sessionKey(cacheName, user());
    return lazyLoadRequest(() => request(codes.join()), key, applyAnswer);
  }
  const isSameSession = captureSession();
  const answer = await request(given.join());
  // The user or shop may have changed during the request; the answer then belongs to the former
  // session and is dropped.
  if (isSameSession()) applyAnswer(answer);
  return false;
}

export const loadTenantParams = (codes?: string[]) => load('tenantParams', codes);
export const loadFuncParams = () => load('businessParams');
export const loadShopParams = () => load('systemParam');
export const loadRoleParams = () => load('roleParams');
export const loadUserParams = (codes?: string[]) => load('userParams', codes);
export const loadUserBizParams = (codes?: string[]) => load('userBizParams', codes);

/** Reads one parameter again, whoever owns it. */
export async function loadFuncByCode(code: string) {
  // A code can stand in several groups and is then read for each of their owners; a code that
  // stands in none causes no request.
  const groups = (Object.keys(GROUPS) as Group[]).filter((name) =>
    GROUPS[name].codes.includes(code),
  );
  await Promise.all(groups.map((group) => load(group, [code])));
}

/** Whether one of the user's positions forbids changing the discount money; never rejects. */
export async function loadForbidModifyFavorMoneyParam() {
  const { commonStore } = stores;
  const code = FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE;
  // Empty parts are dropped, because splitting an empty string gives one empty id. "3,,7" leads to
  // two requests, for 3 and 7; without roles there are none, and the flag becomes false.
  const roleIds = (user()?.roleIds ?? '').split(',').filter(Boolean);
  const fetch = () =>
    Promise.all(roleIds.map((ownerId) => RequestSvc.loadRoleParams({ codes: code, ownerId })));
  const key = sessionKey('ForbidModifyFavorMoney', user());
  return lazyLoadRequest(fetch, key, (answers) => {
    runInAction(() => {
      // One position that forbids it is enough: answers of "0" and "1" give true.
      commonStore.roleForbidModifyFavorMoney = answers.some(({ data }) => data?.[code] === '1');
    });
  }).catch(() => false);
}
