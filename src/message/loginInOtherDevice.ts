import { DateUtl } from '../core/numbers/DateUtl';
import { stores } from '../core/stores';
import { leaveEndedSession } from '../login/leaveEndedSession';
import type { PushMessage } from './pushMessageCenter';

/** The account went on elsewhere, which ended this session. */
export function loginInOtherDevice(messages: PushMessage[]) {
  const { text = '', data } = messages.at(-1)?.msgBean?.body ?? {};
  const { user } = stores.userStore;
  if (!data || !user || data.newSessionId === user.sessionId) return;
  if (DateUtl.isBefore(user.loginTime, data.newLoginTime)) leaveEndedSession(text);
}
