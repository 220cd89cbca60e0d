import type { LoginRecord } from '../net/LoginRecord';
import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';

const LOOKUP_TIMEOUT_MS = 5000;

/** The session of another shop, and where its server is. */
interface NewSession extends LoginRecord {
  clusterId?: number;
  urls?: string[];
}

/** The first one to log in shows by his device where the shop stands. */
const login = (apiKey: string) => (params: Params) =>
  operation<LoginRecord>(apiKey)({
    ...params,
    timeZone: Intl.DateTimeFormat().resolvedOptions().timeZone,
    deviceTime: Date.now(),
  });

/** Logging in and out. */
export const authApi = {
  fetchUnitId: operation<Rows<{ id: number; isDefault?: number }>>(
    'vx-config-ugr-unit-findDeviceUnit',
  ),
  /** A server that sends no messages notes where the code is. */
  sendVerifyCode: operation<{ note?: string }>('vx-mdm-staff-sendCode'),
  loginWithPwd: login('vx-mdm-rofa-loginByPassword'),
  loginWithCode: login('vx-mdm-rofa-login'),
  loginMockToken: login('vx-mdm-rofa-loginMockToken'),
  changeShop: operation<NewSession>('vx-mdm-rofa-change-unit'),
  checkSession: operation<{ val?: boolean; sessionBean?: LoginRecord } | null>(
    'vx-mdm-session-valid',
    { timeout: LOOKUP_TIMEOUT_MS },
  ),
  logout: operation('vx-mdm-user-logout'),
};
