import { runInAction } from 'mobx';
import type { ServerResponse } from '../../net/NetClient';
import { AppStorage } from '../AppStorage';
import { captureSession } from '../loading/captureSession';
import { sessionKey } from '../loading/lazyLoadRequest';
import { stores } from '../stores';
import { type Asked, ParameterSvc } from './ParameterSvc';
import { parameterCodes, parameterFields } from './parameters';
import { TenantParamKeys } from './TenantParamKeys';
import { UserBizParamCodes } from './UserParamKeys';

export type ParameterValues = Record<string, string | undefined>;

const user = () => stores.userStore.user;

/** The common store's maps of parameters: who owns them, and how their answer is kept. */
export const PARAMETER_GROUPS = {
  tenantParams: {
    cacheName: 'TenantFuncParams',
    title: '租户功能参数',
    codes: parameterCodes('tenant'),
    owner: 'tenant',
    ownerId: () => user()?.tenantId ?? '',
    domainKind: 'business',
    request: (params: Asked) => ParameterSvc.ofTenant(params),
  },
  businessParams: {
    cacheName: 'UnitFuncParams',
    title: '系统功能参数',
    codes: parameterCodes('unit'),
    owner: 'unit',
    ownerId: () => stores.commonStore.unitId,
    domainKind: 'business',
    request: (params: Asked) => ParameterSvc.ofUnit(params),
  },
  systemParam: {
    cacheName: 'ShopFuncParams',
    title: '门店功能参数',
    codes: parameterCodes('shop'),
    owner: 'shop',
    ownerId: () => stores.commonStore.shopId,
    domainKind: 'business',
    request: (params: Asked) => ParameterSvc.ofShop(params),
  },
  roleParams: {
    cacheName: 'RoleParams',
    title: '角色级别参数',
    codes: parameterCodes('role'),
    owner: 'role',
    ownerId: () => user()?.roleIds ?? '',
    domainKind: 'role',
    request: (params: Asked) => ParameterSvc.ofRole(params),
  },
  userParams: {
    cacheName: 'UserFuncParams',
    title: '用户功能参数',
    codes: parameterCodes('user').filter((code) => !UserBizParamCodes.includes(code)),
    owner: 'user',
    ownerId: () => user()?.userId ?? '',
    domainKind: 'personal',
    request: (params: Asked) => ParameterSvc.ofUser(params),
  },
  userBizParams: {
    cacheName: 'UserBizFuncParams',
    title: '用户(业务区)功能参数',
    codes: UserBizParamCodes,
    owner: 'user',
    ownerId: () => user()?.userId ?? '',
    domainKind: 'business',
    request: (params: Asked) => ParameterSvc.ofUser(params, 'business'),
  },
} as const;

export type ParameterGroup = keyof typeof PARAMETER_GROUPS;

/** The maps that hold a code: two of them for the few that a unit and its shops can set. */
export const groupsWith = (code: string) =>
  (Object.keys(PARAMETER_GROUPS) as ParameterGroup[]).filter((group) =>
    PARAMETER_GROUPS[group].codes.includes(code),
  );

export const groupKey = (group: ParameterGroup) =>
  sessionKey(PARAMETER_GROUPS[group].cacheName, user());

export function applyParameters(
  group: ParameterGroup,
  codes: readonly string[],
  values: ParameterValues,
) {
  const { commonStore } = stores;
  const { rofa_close_scan_pay: closeCode } = TenantParamKeys;
  // Any other value says nothing about collection, which then goes on as it was.
  const known = codes.filter((code) => code !== closeCode || /^[01]$/.test(values[code] ?? ''));
  if (group === 'businessParams' && codes.includes('rofa_has_pzt') && !values.rofa_has_pzt) {
    kzlog('----参数同步【rofa_has_pzt】批量同步返回缺失');
  }
  runInAction(() => {
    // A code that is absent now is off, whatever it was before.
    for (const code of known) commonStore[group][code] = values[code];
    Object.assign(commonStore, parameterFields(codes, values));
  });
}

/** Counts questions and changes, since an answer must not undo what changed after its question. */
let clock = 0;
const changedAt = new Map<string, number>();

/** The server's values, save those that have become newer here meanwhile. */
export async function askParameters(group: ParameterGroup, codes: readonly string[]) {
  const { request, ownerId } = PARAMETER_GROUPS[group];
  const askedAt = ++clock;
  const answer: ServerResponse<ParameterValues> = await request({
    codes: codes.join(),
    ownerId: ownerId(),
  });
  const values = { ...answer.data };
  for (const code of codes) {
    if ((changedAt.get(code) ?? 0) > askedAt) values[code] = stores.commonStore[group][code];
  }
  return { answer: { ...answer, data: values }, askedAt };
}

/** Single values that hold from now on, also for the next start, which begins with the kept answer. */
export async function changeParameters(
  group: ParameterGroup,
  values: ParameterValues,
  at = ++clock,
) {
  const codes = Object.keys(values);
  for (const code of codes) changedAt.set(code, Math.max(at, changedAt.get(code) ?? 0));
  applyParameters(group, codes, values);
  const isSameSession = captureSession();
  const key = groupKey(group);
  const kept = await AppStorage.load({ key }).catch(() => undefined);
  if (!kept || !isSameSession()) return;
  const answer = { ...kept, data: stores.commonStore[group] };
  await AppStorage.save({ key, data: answer }).catch((error) => kzlog(`${key}: ${error.message}`));
}
