import { EPayBankType } from '../../src/core/onlinePay/ePayStates';
import { push } from '../core/background/push';
import { reaches } from '../core/outside';
import type { Session } from '../core/people/session';
import { saveSetting, settingOf } from '../core/records/record';
import { merchantsOf, payeeCard } from './payee';

type BankType = (typeof EPayBankType)[keyof typeof EPayBankType] | '';

/** The bank through which a unit takes online payments, if any. Older units all had one. */
export const payChannelOf = (session: Session): BankType =>
  settingOf('payChannel', session).type ?? EPayBankType.CITIC;

/** From now on customers can pay by scan; every device of the unit hears it. */
export function openPayChannel(type: BankType, session: Session) {
  if (!payChannelOf(session)) saveSetting('payChannel')({ type }, session);
  tellPayChange(session);
}

/**
 * Whether a shop takes online payments: what it takes has to go to somebody's card. Units that had a bank
 * before anybody applied here go on with that one.
 */
export function takesOnlinePay(session: Session) {
  const { type } = settingOf('payChannel', session);
  const isFormer = type === undefined && !merchantsOf(session).length;
  return (
    reaches('bank', session) &&
    Boolean(payChannelOf(session)) &&
    (isFormer || Boolean(payeeCard(session.shopId, session)))
  );
}

export function tellPayChange({ unitId }: Session) {
  queueMicrotask(() => push({ type: 'KZMessageEPaymentResult' }, { unitId }));
}
