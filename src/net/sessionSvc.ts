import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import {
  captureDuoSessionOwner,
  DUO_STALE_SESSION_RESULT,
  invalidateDuoSessionOwner,
  isDuoSessionOwnerValid,
} from '../duo/DuoSessionOwner';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { crashReport } from '../platform/crashReport';
import { authApi } from './authApi';
import type { KZError } from './KZError';
import type { Line } from './LineSwitcher';
import type { LoginRecord } from './LoginRecord';
import { NetErrorType } from './NetErrorType';
import { sdnSvc } from './sdnSvc';

type ServerUrl = string | { domainUrl?: string; ipUrl?: string };

interface ServerLookup {
  urls?: ServerUrl[];
  clusterId?: number;
  proAuthType?: string | number;
}

export interface ServerLines {
  urls: Line[];
  clusterId: number;
}

const BUSINESS_DOMAIN = 'qtr';
const PRODUCT_TYPE = '8';

const toServerUrl = (url: ServerUrl) => (typeof url === 'string' ? { domainUrl: url } : url);

export function formatBusinessServerUrls(urls: unknown): Line[] {
  if (!Array.isArray(urls)) return [];
  return urls
    .map(toServerUrl)
    .flatMap(({ domainUrl, ipUrl }) => (domainUrl ? sdnSvc.formatGroupUrl(domainUrl, ipUrl) : []));
}

export async function resolveBusinessServerURL(
  { urls, clusterId = 0, proAuthType }: ServerLookup = {},
  account: string,
  traceId?: string,
): Promise<ServerLines> {
  const lines = formatBusinessServerUrls(urls);
  if (!lines.length) {
    kzlog(String(traceId));
    crashReport.captureMessage(`获取业务地址失败[${account}]`, {
      tags: { type: 'fetch-server' },
      fingerprint: ['fetch-server'],
    });
    throw new Error(t('noServerValid'));
  }
  kzconsole.log(`基础业务服务器地址获取成功:${lines[0].domain}`);
  stores.commonStore.setIsSaas(String(proAuthType) === '1');
  return { urls: lines, clusterId };
}

/** Where the account's business server answers. */
export async function fetchBusinessServerURL(account: string) {
  const { data, globalId } = await authApi.fetchServerURL({
    bdomainCode: BUSINESS_DOMAIN,
    deviceNo: account,
  });
  return resolveBusinessServerURL(data, account, globalId);
}

/** The same for a one-tap login, which also tells the account. */
export async function getServerURLByFlashToken(flashToken: string) {
  const { data, globalId } = await authApi.getServerURLByFlashToken({
    flashToken,
    bdomainCode: BUSINESS_DOMAIN,
    productType: PRODUCT_TYPE,
  });
  const { mockToken, deviceNo } = data ?? {};
  const lines = await resolveBusinessServerURL(data, deviceNo, globalId);
  return { ...lines, account: deviceNo as string, mockToken: mockToken as string };
}

export async function fetchUnitID(account: string): Promise<number> {
  const { data } = await authApi.fetchUnitId({ bdomainCode: BUSINESS_DOMAIN, deviceNo: account });
  const units = data?.rows ?? [];
  if (!units.length) throw new Error(t('noShopValid'));
  const { id } = units.find(({ isDefault }) => isDefault === 1) ?? units[0];
  kzconsole.log(`单元ID获取成功:${id}`);
  return id;
}

/** `force` ends the session that the account has on another device. */
export function loginWithPwd(account: string, password: string, unitId: number, force = false) {
  return authApi.loginWithPwd({ mobile: account, password, unitId, force: force || undefined });
}

export function loginWithCode(account: string, verifyCode: string, unitId: number, force = false) {
  return authApi.loginWithCode({ mobile: account, verifyCode, unitId, force: force || undefined });
}

export async function checkLoginPwd(password: string) {
  await authApi.checkPwd({ password });
}

export async function updateLoginPwd(oldPassword: string, newPassword: string) {
  await authApi.updatePwd({ oldPassword, newPassword });
}

/** Whose session the server no longer knows is logged out as well. */
export async function userLogout() {
  try {
    await authApi.logout();
  } catch (error) {
    if ((error as KZError).type !== NetErrorType.BusinessError) throw error;
    const { data } = await authApi.checkSession();
    if (data?.val) throw error;
  }
}

/** The login record of the session that the last start left; rejects without a value when it ended. */
export async function checkSession(): Promise<LoginRecord> {
  const owner = isDuoNavigatorCapableAtLaunch ? captureDuoSessionOwner(stores) : undefined;
  const assertNotOvertaken = () => {
    if (owner !== undefined && !isDuoSessionOwnerValid(owner, stores)) {
      throw DUO_STALE_SESSION_RESULT;
    }
  };
  const { data } = await authApi.checkSession().finally(assertNotOvertaken);
  if (data?.val && data.sessionBean) return data.sessionBean;
  if (owner) invalidateDuoSessionOwner(owner, stores);
  return Promise.reject();
}
