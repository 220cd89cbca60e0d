import { operation } from '../net/operation';
import { appVersion } from '../platform/appVersion';

/** Where the suppliers' platform is for this user, and his session there. */
export interface PlatformSession {
  slbUrl?: string;
  sessionId?: string;
}

const trustLogin = operation<PlatformSession | undefined>('vx-rofa-eb-trustLogin');

export const PlatformSvc = {
  logIn: () => trustLogin({ productCode: 'ticketQk', productVersion: appVersion }),
};
