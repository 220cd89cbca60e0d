import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import {
  captureDuoSessionOwner,
  DUO_STALE_SESSION_RESULT,
  invalidateDuoSessionOwner,
  isDuoSessionOwnerValid,
} from '../duo/DuoSessionOwner';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import type { KZError } from '../net/KZError';
import type { LoginRecord } from '../net/LoginRecord';
import { NetErrorType } from '../net/NetErrorType';
import { authApi } from './authApi';
import { BUSINESS_DOMAIN } from './businessServer';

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
