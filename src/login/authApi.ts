import type { LoginRecord } from '../net/LoginRecord';
import { operation, type Rows } from '../net/operation';

const LOOKUP_TIMEOUT_MS = 5000;

/** The session of another shop, and where its server is. */
interface NewSession extends LoginRecord {
  clusterId?: number;
  urls?: string[];
}

/** Logging in and out. */
export const authApi = {
  fetchUnitId: operation<Rows<{ id: number; isDefault?: number }>>(
    'vx-config-ugr-unit-findDeviceUnit',
  ),
  sendVerifyCode: operation('vx-mdm-staff-sendCode'),
  loginWithPwd: operation<LoginRecord>('vx-mdm-rofa-loginByPassword'),
  loginWithCode: operation<LoginRecord>('vx-mdm-rofa-login'),
  loginMockToken: operation<LoginRecord>('vx-mdm-rofa-loginMockToken'),
  changeShop: operation<NewSession>('vx-mdm-rofa-change-unit'),
  checkSession: operation<{ val?: boolean; sessionBean?: LoginRecord } | null>(
    'vx-mdm-session-valid',
    { timeout: LOOKUP_TIMEOUT_MS },
  ),
  logout: operation('vx-mdm-user-logout'),
};
