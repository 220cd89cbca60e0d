import { AppConfig } from '../../core/AppConfig';
import { stores } from '../../core/stores';
import { sdnSvc } from '../../net/sdnSvc';

/** A session id that the gateway gave in place of the login's own, and the login for which it holds. */
let refreshed = { id: '', login: '' };

/** Empty where the business server answers itself. */
export const gatewayUrl = () => AppConfig.aiAssistantUrl.replace(/\/+$/, '');

export function connParams() {
  const { sessionId: own, user } = stores.userStore;
  const login = own || user?.sessionId || '';
  return {
    baseUrl: sdnSvc.getCurrentUseLineByCode('base') ?? '',
    // Whoever logs in next never speaks in the name of the one before.
    sessionId: refreshed.id && refreshed.login === login ? refreshed.id : login,
    sn: user?.uniCode ?? '',
    up: user?.mobile ?? '',
  };
}

export function hasConnParams() {
  const { baseUrl, sessionId } = connParams();
  return Boolean(baseUrl && sessionId);
}

export const toQuery = (params: Record<string, unknown>) =>
  Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
    .join('&');

export function applyRefreshedSessionId(id: string) {
  if (!id) return;
  clearRefreshedSessionId();
  refreshed = { id, login: connParams().sessionId };
}

export function clearRefreshedSessionId() {
  refreshed = { id: '', login: '' };
}

export const isValidConversationId = (id: string) => /^[A-Za-z0-9_-]{1,32}$/.test(id);

export const newConversationId = () =>
  ['c', Date.now().toString(36), Math.random().toString(36).slice(2, 8)].join('-');
