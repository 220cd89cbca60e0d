import { insert, type Rec, records, update } from '../records/record';
import { refuse, type Session } from './session';

type Unit = Pick<Session, 'unitId'>;

/** All shops of a unit send their text messages from one account. */
export const smsAccountOf = (session: Unit): Rec<'smsAccount'> | undefined =>
  records('smsAccount', {}, session as Session)[0];

export const smsBalance = (session: Unit): number => smsAccountOf(session)?.balance ?? 0;

/** Adds messages, or takes them with a number below 0, and notes why. */
export function changeSmsBalance(num: number, reason: string, session: Session) {
  const account = smsAccountOf(session) ?? insert('smsAccount', { balance: 0, gift: 0 }, session);
  const balance = account.balance + num;
  if (balance < 0) refuse('短信余额不足');
  update('smsAccount', account.id, { balance }, session);
  insert('smsChange', { num, balance, reason }, session);
  return balance;
}
