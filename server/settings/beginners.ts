import { UserBizParamKeys } from '../../src/core/parameters/UserParamKeys';
import { param } from '../core/params';
import type { Session } from '../core/people/session';
import { isThereAny, records } from '../core/records/record';

/** The record from which on a user learns the till: what his shop had before has taught him nothing. */
export function learnsSince(session: Session): number | undefined {
  const code = UserBizParamKeys.rofa_need_beginner_task;
  const [asked] = records('param', { owner: 'user', ownerId: session.userId, code }, session);
  return asked?.id;
}

/** Whether somebody learns the till and hasn't sold anything yet. */
export function isBeforeFirstSale(session: Session) {
  const code = UserBizParamKeys.rofa_need_beginner_task;
  if (param('user', session.userId, code) !== '1') return false;
  return !isThereAny('sale', { flag: 1, idGt: learnsSince(session), salesNumGt: 0 }, session);
}
