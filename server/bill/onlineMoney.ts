import { randomUUID } from 'node:crypto';
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { isGivenBack, isOnline, isPaidOnline, ONLINE } from '../../src/bill/payment/onlineWays';
import type { SaleFormPayWay } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { checkSecurityCode } from '../core/people/securityCode';
import { refuse, type Session } from '../core/people/session';
import { total } from '../core/records/ledger';
import { isSameSave, type Keyed } from '../core/records/once';
import { dateText, find, insert, records, roundMoney, update } from '../core/records/record';
import { visitorAddress } from '../core/visitorAddress';

/** The `payFlag` of online money that went back, in lists, their filters and their sums. */
export const LISTED_AS_REFUNDED = -2;

const ONLINE_CHANNELS: unknown[] = [
  AccountsTypes.ONLINE_PAY,
  AccountsTypes.ONLINE_PAY_MS,
  AccountsTypes.MALL,
];

const comesOnline = (accountId: unknown, session: Session) =>
  ONLINE_CHANNELS.includes(find('account', accountId, session)?.chanId);

/** How a way pays, its account says: only online money is waited for, and all else has been paid. */
export function withChannel(way: SaleFormPayWay, session: Session): SaleFormPayWay {
  const isLate = comesOnline(way.accountId, session);
  const payFlag = isLate && way.money > 0 ? way.payFlag : 1;
  const tallyType = isLate ? ONLINE : 1;
  return way.payFlag === payFlag && way.tallyType === tallyType
    ? way
    : { ...way, payFlag, tallyType };
}

/**
 * What customers pay online is there when it has come, not because a form says so: it enters as unpaid,
 * but for what the saved bill already had. What went back to them stays noted.
 */
export function withoutClaims(
  payways: SaleFormPayWay[],
  saved: Bill | undefined,
  session: Session,
): SaleFormPayWay[] {
  const online = saved?.form.payways.filter(isOnline) ?? [];
  const known = online.filter((way) => !isGivenBack(way));
  const ways = payways
    .filter((way) => !isGivenBack(way))
    .map((way) => {
      const isMeant = isOnline(way) || comesOnline(way.accountId, session);
      if (!isMeant || !(Number(way.money) > 0)) return way;
      const place = known.findIndex(
        ({ accountId, money }) =>
          Number(accountId) === Number(way.accountId) && Number(money) === Number(way.money),
      );
      const [former] = place < 0 ? [] : known.splice(place, 1);
      const payFlag = former?.payFlag ?? Math.min(0, Number(way.payFlag) || 0);
      return { ...way, tallyType: ONLINE, payFlag };
    });
  // No edit sends it back to the customer's phone.
  const kept = known.find(({ payFlag, money }) => Number(payFlag) === 1 && Number(money) > 0);
  if (kept) refuse(`已扫码收款${kept.money}元，不能改为其他金额或方式，请退货或作废`);
  return [...ways, ...online.filter(isGivenBack)];
}

interface Refund {
  accountId: number;
  missing: number;
  billId: number;
  billKind: string;
}

/** Ends a request that gives back more online money than there is; it is done after a top-up. */
export class WaitsForTopUp extends Error {
  constructor(readonly refund: Refund) {
    super(`在线支付账户余额不足，还差${refund.missing}元`);
  }
}

/** What came in online goes back by itself, as soon as its bill is cancelled. */
export const goesBackByItself = ({ form: { payways } }: Bill) =>
  payways.some((way) => isPaidOnline(way) && Number(way.money) > 0);

/** Whoever gives back what came in online has to know the shop's code. */
export function checkGivingBack(bill: Bill, form: Fields<'securityCode'>, session: Session) {
  if (goesBackByItself(bill)) checkSecurityCode(form, session);
}

/** To be asked when a bill has given online money back: its account can't owe any. */
export function checkOnlineAccounts(billKind: string, bill: Pick<Bill, 'id' | 'form'>) {
  const ways = bill.form.payways.filter(isOnline);
  for (const accountId of new Set(ways.map((way) => Number(way.accountId)))) {
    const missing = roundMoney(-total('account', accountId));
    if (missing > 0) throw new WaitsForTopUp({ accountId, missing, billId: bill.id, billKind });
  }
}

/** Keeps the request until the money is there, and answers where to pay it. */
export function awaitTopUp(
  { refund, message }: WaitsForTopUp,
  {
    apiKey,
    form: { securityCode: _code, ...form },
  }: { apiKey: string; form: Keyed & Fields<'securityCode'> },
  session: Session,
) {
  const request = { apiKey, form };
  const asked = { refund, request, isBoss: session.isBoss, askedOn: dateText() };
  // Asked for again, it is still one refund: an older code leads to the same page.
  const open = records('topUp', { flag: 1 }, session).find((known) =>
    isSameSave(known.request.form, form),
  );
  const { token } = open
    ? update('topUp', open.id, asked, session)
    : insert('topUp', { token: randomUUID(), ...asked }, session);
  const rechargeUrl = visitorAddress(session, `/web/topUp?token=${token}`);
  return { code: 400, subCode: 401, msg: message, data: { rechargeUrl } };
}
