/*
 * Requests around a login, in the order they build on each other: the server's address, then the
 * unit, then the login itself. The two address lookups go to the configuration centre, as the
 * business server is only known from their answer; the others are built by operation.
 */
import type { LoginRecord } from './LoginRecord';
import { NetClient, type Params } from './NetClient';
import { operation, type Rows } from './operation';
import { sdnSvc } from './sdnSvc';

/**
 * Shared by the address lookups and the session check.
 */
const LOOKUP_TIMEOUT_MS = 5000;

/**
 * Read anew at each call; the 'confc' line must be set by then and end in a slash.
 */
const configurationCentre = () => `${sdnSvc.getCurrentUseLineByCode('confc')}api.do`;

/** Finding the server and the unit of an account, logging in and out. */
export const authApi = {
  fetchServerURL(params: Params) {
    const apiKey = 'vx-config-ugr-tenant-device-getServerURLByDevice';
    // Here the params lie beside apiKey, whereas the flash token lookup nests them under
    // jsonParam.
    return NetClient.postFullUrl(
      configurationCentre(),
      { apiKey, ...params },
      { timeout: LOOKUP_TIMEOUT_MS },
    );
  },

  getServerURLByFlashToken(params: Params) {
    const apiKey = 'vx-config-ugr-tenant-device-getServerURLByFlashToken';
    return NetClient.post(
      configurationCentre(),
      { apiKey, jsonParam: params },
      { timeout: LOOKUP_TIMEOUT_MS },
    );
  },

  fetchUnitId: operation<Rows<{ id: number; isDefault?: number }>>(
    'vx-config-ugr-unit-findDeviceUnit',
  ),
  sendVerifyCode: operation('vx-mdm-staff-sendCode'),
  loginWithPwd: operation<LoginRecord>('vx-mdm-rofa-loginByPassword'),
  loginWithCode: operation<LoginRecord>('vx-mdm-rofa-login'),
  loginMockToken: operation<LoginRecord>('vx-mdm-rofa-loginMockToken'),
  checkSession: operation<{ val?: boolean; sessionBean?: LoginRecord } | null>(
    'vx-mdm-session-valid',
    { timeout: LOOKUP_TIMEOUT_MS },
  ),
  logout: operation('vx-mdm-user-logout'),
  updatePwd: operation('vx-mdm-staff-updateRofaPassword'),
  checkPwd: operation('vx-mdm-staff-checkPassword'),
};
