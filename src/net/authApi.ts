import { NetClient, type Params } from './NetClient';
import { sdnSvc } from './sdnSvc';

const LOOKUP_TIMEOUT_MS = 5000;

const call =
  (apiKey: string, timeout?: number) =>
  (params: Params = {}) =>
    NetClient.post('/api.do', { apiKey, ...params }, { timeout });

const configurationCentre = () => `${sdnSvc.getCurrentUseLineByCode('confc')}api.do`;

/** Finding the server and the unit of an account, logging in and out. */
export const authApi = {
  fetchServerURL(params: Params) {
    const apiKey = 'vx-config-ugr-tenant-device-getServerURLByDevice';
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

  fetchUnitId: call('vx-config-ugr-unit-findDeviceUnit'),
  sendVerifyCode: call('vx-mdm-staff-sendCode'),
  loginWithPwd: call('vx-mdm-rofa-loginByPassword'),
  loginWithCode: call('vx-mdm-rofa-login'),
  loginMockToken: call('vx-mdm-rofa-loginMockToken'),
  checkSession: call('vx-mdm-session-valid', LOOKUP_TIMEOUT_MS),
  logout: call('vx-mdm-user-logout'),
  updatePwd: call('vx-mdm-staff-updateRofaPassword'),
  checkPwd: call('vx-mdm-staff-checkPassword'),
};
