import { times } from '../../src/core/numbers/DecimalMath';
import { WaitsForTopUp } from '../bill/onlineMoney';
import { callAs } from '../call';
import { push } from '../core/background/push';
import { Refusal, refuse, type Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { shownMoney } from '../core/places/shownMoney';
import { sum } from '../core/records/amounts';
import { row, transaction } from '../core/records/db';
import { post } from '../core/records/ledger';
import { wasSent } from '../core/records/once';
import { dateText, daysAgo, type Rec, update } from '../core/records/record';
import { bankAccounts } from '../finance/wallet';
import { methods } from '../methods';
import { bankAccountChoice } from './bankAccountChoice';
import { customerPage, shopHead } from './customerPage';
import { said } from './numberSteps';
import type { PageForm } from './PageForm';

const TITLE = '充值';

const DONE = 2;

/** Nobody expects a refund to be done that somebody wanted days ago: it has to be asked for again. */
const isInTime = (topUp: Rec<'topUp'>) => atShop(topUp, () => topUp.askedOn >= daysAgo(1));

function findTopUp(token: string) {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'topUp' AND flag > 0 AND json_extract(data, '$.token') = ?",
    token,
  );
  const topUp: Rec<'topUp'> | undefined = found && JSON.parse(found.data);
  return topUp && isInTime(topUp) ? topUp : undefined;
}

type Payment = { what: 'account'; a: number; num: number };

/** Ends a trial, of which nothing stays. */
class Tried extends Error {}

/** What has to come in before the refund can be done; whatever else keeps it from that is thrown. */
function lacking(topUp: Rec<'topUp'>, session: Session, paid: Payment[] = []): Payment[] {
  const { id, request } = topUp;
  try {
    return transaction(() => {
      post(id, dateText(), paid);
      methods[request.apiKey](request.form, session);
      throw new Tried();
    });
  } catch (error) {
    if (error instanceof Tried) return paid;
    if (!(error instanceof WaitsForTopUp)) throw error;
    const { accountId, missing } = error.refund;
    const next: Payment = { what: 'account', a: accountId, num: missing };
    return lacking(topUp, session, [...paid, next]);
  }
}

/** Whoever pays has seen how much. */
const offer = (missing: number, session: Session) =>
  `${said(missing ? `充值${shownMoney(missing, session)}，用于退款` : '余额已足，可以退款')}
<form method="post"><input type="hidden" name="money" value="${missing}">
${missing ? bankAccountChoice('从哪个账户付款', 'accountId', session) : ''}<button>${missing ? '支付' : '退款'}</button></form>`;

/** What has come of a top-up, or what is still to be paid. */
function stateOf(topUp: Rec<'topUp'>, form?: PageForm) {
  const { id, unitId, shopId, createdBy: userId, isBoss, refund, request } = topUp;
  // The answer may have got lost, or the button was pressed twice.
  if (topUp.flag === DONE) return said('已退款。');
  const session: Session = {
    id: '',
    unitId,
    shopId,
    userId,
    isBoss,
    origin: '',
    isRepeated: true,
  };
  if (wasSent(request.form, session)) return said('已退款。');
  let missing: number;
  try {
    const payments = lacking(topUp, session);
    missing = sum(payments.map(({ num }) => num));
    if (Number(form?.money) !== missing) return offer(missing, session);
    transaction(() => {
      const from = bankAccounts(session).find((account) => account.id === Number(form?.accountId));
      const paid: Payment[] = from
        ? [{ what: 'account', a: from.id, num: times(missing, -1) }]
        : [];
      post(id, dateText(), [...payments, ...paid]);
      update('topUp', id, { flag: DONE }, session);
      const { code, msg } = callAs(session, request.apiKey, request.form);
      if (code !== 0) refuse(msg);
    });
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
    return said(`退款不能完成，没有收款：${error.message}`);
  }
  const { billId, billKind } = refund;
  push(
    { type: 'KZMessageRefundRecharge', body: { op: 'recharge', billId, billType: billKind } },
    { unitId },
  );
  return said(missing ? '充值成功，已退款。' : '已退款。');
}

/**
 * The page behind the address that a refund without cover gives: its button brings the money. It asks for
 * what is missing by now, and for nothing when the refund is done or can't be done any more.
 */
export function topUpPage(token: string, form?: PageForm) {
  const topUp = findTopUp(token);
  if (!topUp) return customerPage(TITLE, '<header><p>此充值不存在或已失效。</p></header>');
  return customerPage(TITLE, shopHead(topUp) + atShop(topUp, () => stateOf(topUp, form)));
}
