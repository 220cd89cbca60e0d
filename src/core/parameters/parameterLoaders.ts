/*
 * Connects the groups of parameters with the session and the cache. A full load hands its answer
 * to `applyParameters`, perhaps first a kept one and then a fresh one. Given codes are asked for
 * directly and go through `changeParameters`, which also updates the kept answer. Rights and the
 * ban on changing the discount money use the same lazy loading under keys of their own.
 */
import { runInAction } from 'mobx';
import { captureSession } from '../loading/captureSession';
import { lazyLoadRequest, sessionKey } from '../loading/lazyLoadRequest';
import { RightsSvc } from '../rights/RightsSvc';
import { stores } from '../stores';
import { ParameterSvc } from './ParameterSvc';
import {
  applyParameters,
  askParameters,
  changeParameters,
  groupKey,
  groupsWith,
  PARAMETER_GROUPS,
  type ParameterGroup,
  type ParameterValues,
} from './parameterGroups';
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE } from './RoleParamKeys';

const user = () => stores.userStore.user;

/** Loads all codes of a group, from what was kept where possible, or the given ones anew. */
async function load(group: ParameterGroup, given?: string[]) {
  const { title, codes } = PARAMETER_GROUPS[group];
  const log = (values: ParameterValues) => kzlog(`${title}同步成功${JSON.stringify(values)}`);
  if (!given) {
    const fetch = async () => (await askParameters(group, codes)).answer;
    return lazyLoadRequest(fetch, groupKey(group), ({ data }) => {
      applyParameters(group, codes, data);
      log(data);
    });
  }
  // Captured before the request; compared afterwards, it shows whether the answer still belongs to
  // whoever is logged in.
  const isSameSession = captureSession();
  const { answer, askedAt } = await askParameters(group, given);
  if (!isSameSession()) return false;
  log(answer.data);
  // Narrowed to the given codes, as a merged request may bring others. A code missing from the
  // answer stays in as undefined and is thereby switched off.
  const values = Object.fromEntries(given.map((code) => [code, answer.data[code]]));
  // The change is dated by its question, not by its arrival. If a code was changed at 5 and this
  // question was asked at 3, the code keeps 5 as its time.
  await changeParameters(group, values, askedAt);
  return false;
}

export const loadTenantParams = (codes?: string[]) => load('tenantParams', codes);
export const loadFuncParams = () => load('businessParams');
export const loadShopParams = () => load('systemParam');
export const loadRoleParams = () => load('roleParams');
export const loadUserParams = (codes?: string[]) => load('userParams', codes);
export const loadUserBizParams = (codes?: string[]) => load('userBizParams', codes);

/** Reads parameters again, whoever owns them. */
export async function reloadParameters(codes: readonly string[]) {
  const owned = new Map<ParameterGroup, string[]>();
  for (const code of codes) {
    // A code in two groups is listed under both. Collecting the codes first means one request for
    // each group, not one for each code.
    for (const group of groupsWith(code)) owned.set(group, [...(owned.get(group) ?? []), code]);
  }
  await Promise.all([...owned].map(([group, own]) => load(group, own)));
}

export const loadFuncByCode = (code: string) => reloadParameters([code]);

/** All by which the shop works out its bills, as the server has it now. */
export const renewBillParameters = () =>
  Promise.all(
    (['businessParams', 'systemParam'] as const).map((group) =>
      load(group, [...PARAMETER_GROUPS[group].codes]),
    ),
  );

/** What the user's positions allow him to do. */
export function loadFunctions() {
  const fetch = () => RightsSvc.features({ productType: 8, termCap: 12 });
  return lazyLoadRequest(fetch, sessionKey('syncUserFuncs', user()), ({ data }) => {
    runInAction(() => {
      // An answer without rows clears the features, so that none remain from before.
      stores.commonStore.features = data.rows ?? [];
    });
  });
}

/** Whether one of the user's positions forbids changing the discount money; never rejects. */
export async function loadForbidModifyFavorMoneyParam() {
  const { commonStore } = stores;
  const code = FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE;
  // Without roles the list is empty, no request is made, and the flag becomes false.
  const roleIds = (user()?.roleIds ?? '').split(',').filter(Boolean);
  const fetch = () =>
    Promise.all(roleIds.map((ownerId) => ParameterSvc.ofRole({ codes: code, ownerId })));
  const key = sessionKey('ForbidModifyFavorMoney', user());
  return lazyLoadRequest(fetch, key, (answers) => {
    runInAction(() => {
      commonStore.roleForbidModifyFavorMoney = answers.some(({ data }) => data?.[code] === '1');
    });
  }).catch(() => false);
}
