/*
 * Shows a shop's wallet, signs its bank card and takes money out to that card. A withdrawal needs
 * an open wallet, a bound card, a signed contract for this very card and enough balance; then it
 * is stored, booked and handed to the outside work, in that order. The account flow and the recent
 * payments are read from the booked moves, joined with the bills behind them for kind and time.
 * The shop comes from the session, and card numbers are masked in the answers that show a card.
 */
import { randomUUID } from 'node:crypto';
import { minus, round, times } from '../../../src/core/numbers/DecimalMath';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { checkShops, ownShopIfNeeded } from '../../bill/billList';
import { type PayeeCard, payeeCard } from '../../bill/payee';
import { submitOutside } from '../../core/background/outsideWork';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { notBeforeAllowed } from '../../core/people/limits';
import { allow, everybody, maySee } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { amount, sum } from '../../core/records/amounts';
import { rows } from '../../core/records/db';
import { total } from '../../core/records/ledger';
import { nextBillNo } from '../../core/records/nextBillNo';
import { once } from '../../core/records/once';
import {
  annotate,
  dateText,
  get,
  insert,
  list,
  page,
  pageOf,
  type Rec,
  records,
  settingOf,
  timeText,
} from '../../core/records/record';
import { bankAccounts, bookWithdrawal, masked, WithdrawalState, walletOf } from '../wallet';

const { wallet } = Features;

/** Who signs for one card hasn't signed for the one that somebody names after it. */
const contractFor = ({ bankAccountNo }: PayeeCard, session: Session) =>
  records('bankContract', { shopId: session.shopId, bankAccountNo }, session)[0];

const walletInfo: HandlerOf<'vx-mdm-merchant-walletInfo'> = (_form, session) => {
  // A shop without a wallet is a normal case and gets a short answer, with no balance.
  const account = walletOf(session.shopId, session);
  if (!account) return { isOpen: false };
  const underWay = records(
    'withdrawal',
    { shopId: session.shopId, state: WithdrawalState.UNDER_WAY },
    session,
  );
  // Who may not see balances gets the answer without these two fields, so that a hidden amount
  // can't be mistaken for zero.
  return {
    isOpen: true,
    ...(maySee(Generals.shopAccountBalance, session) && {
      balance: total('account', account.id),
      underWay: sum(underWay.map(({ money }) => money)),
    }),
  };
};

/** The bank's page is signed once for each card of a shop; its token names the contract to it. */
const signContract: HandlerOf<'vx-mdm-merchant-getSignContract'> = (_form, session) => {
  const card = payeeCard(session.shopId, session) ?? refuse('当前门店没有绑定结算银行卡');
  // An existing contract is used again with its token, signed or not; a new one begins with status
  // 0, and withdraw asks for status 1.
  const contract =
    contractFor(card, session) ??
    insert('bankContract', { token: randomUUID(), status: 0, ...card }, session);
  const { status, token } = contract;
  return {
    status,
    webUrl: `${session.origin}/web/bankSign`,
    signUrl: 'sign',
    signData: token,
  };
};

/** Which of the shop's accounts the card is; 0 for none of them, and nothing as long as nobody has said it. */
function accountOf(contract: Rec<'bankContract'>, given: unknown, session: Session) {
  // Only undefined means that nothing was said, and then the answer kept on the contract holds. A
  // given 0 is an answer too and is stored.
  if (given === undefined) return contract.ownAccountId;
  const ownAccountId = Number(given);
  // 0 skips the check, as it names no account. Any other number must be among the bank accounts
  // the session can choose from.
  if (ownAccountId && !bankAccounts(session).some(({ id }) => id === ownAccountId)) {
    refuse('请选择资金账户');
  }
  // The answer is kept on the contract, so later withdrawals to the same card can leave it out.
  return annotate('bankContract', contract.id, { ownAccountId }, session).ownAccountId;
}

const withdraw: HandlerOf<'vx-mdm-merchant-finCashBill-create', 'money' | 'ownAccountId'> = (
  { money, ownAccountId },
  session,
) => {
  const account = walletOf(session.shopId, session) ?? refuse('当前门店未开通在线支付');
  const card = payeeCard(session.shopId, session) ?? refuse('当前门店没有绑定结算银行卡');
  const contract = contractFor(card, session);
  // Covers both a card without a contract and one whose contract isn't signed yet.
  if (contract?.status !== 1) refuse('请先签约提现银行卡');
  const taken = amount(money);
  // Amounts finer than a cent are refused, not rounded: 10.05 passes, 10.005 doesn't. NaN is
  // refused too, since it never equals itself.
  if (taken <= 0 || round(taken, 2) !== taken) refuse('请输入正确的提现金额');
  // Reckoned in decimals, so that taking out exactly the whole balance leaves 0 and is allowed.
  if (minus(total('account', account.id), taken) < 0) refuse('提现金额超过钱包余额');
  const proDate = dateText();
  // The account is checked while the values are put together, so a refusal there comes before any
  // bill is stored. The card is copied onto the bill, which thus keeps the card it was made for.
  const bill = insert(
    'withdrawal',
    {
      billNo: nextBillNo('TX', proDate, session),
      proDate,
      money: taken,
      accountId: account.id,
      state: WithdrawalState.UNDER_WAY,
      ownAccountId: accountOf(contract, ownAccountId, session),
      ...card,
    },
    session,
  );
  // Booked before the bank is asked, so the next withdrawal is measured against a balance that
  // already lacks this money.
  bookWithdrawal(bill);
  submitOutside('withdrawal', bill.id, session);
  return { val: bill.id, billNo: bill.billNo };
};

const withMaskedCard = <Card extends Fields<'bankAccountNo'>>(card: Card) => ({
  ...card,
  bankAccountNo: masked(card.bankAccountNo),
});

const getWithdrawal: HandlerOf<'vx-mdm-merchant-finCashBill-get'> = ({ id }, session) => {
  const bill = get('withdrawal', id, session);
  // Having the id isn't enough: the bill must belong to the current shop, and its shop and date
  // must pass checkShops.
  if (bill.shopId !== session.shopId) refuse('请切换到对应门店后再查看');
  checkShops([bill.shopId], bill.proDate, session);
  return withMaskedCard(bill);
};

const listWithdrawals = list('withdrawal', {
  sum: ['money'],
  optional: ['proDate', 'state'],
  // The shop is set from the session, on top of what the form asks for.
  where: (_form, { shopId }) => ({ shopId }),
  each: withMaskedCard,
});

interface Move {
  id: number;
  kind: string;
  num: number;
  time: string;
}

/**
 * Withdrawals and top-ups keep their kind whichever way the money goes. Other bills go by the
 * sign: 25 is income, -25 a refund.
 */
function typeOf({ kind, num }: Move) {
  if (kind === 'withdrawal' || kind === 'topUp') return kind;
  return num > 0 ? 'income' : 'refund';
}

/** A payment can come some time after its bill. */
const PAID_AT =
  "coalesce(json_extract(rec.data, '$.form.payTime'), json_extract(rec.data, '$.createdDate'))";
/** With a bill that was cancelled on a later day, its money goes back on that day. */
const MOVED_AT = `CASE WHEN move.proDate > json_extract(rec.data, '$.proDate') AND rec.flag = -1
  THEN json_extract(rec.data, '$.updatedDate') ELSE ${PAID_AT} END`;

const accountFlow: HandlerOf<'vx-rofa-merchant-acctFlow', 'pageNo' | 'pageSize'> = (
  form,
  session,
) => {
  const account = walletOf(session.shopId, session);
  if (!account) return { rows: [], total: 0 };
  const { size, offset } = page(form);
  // Dates are compared as text, so '0' sorts before and '9' after any date of this age and stand
  // for an open start and end. The order follows the question marks in both queries below.
  const days = [
    account.id,
    notBeforeAllowed(form.proDateGte, session) || '0',
    form.proDateLte || '9',
  ];
  // Counts and sums the whole range, not the page. With moves of 100, -30 and 20, income is 120
  // and outgo -30. SQLite's total() gives 0 where sum() would give null for no rows.
  const [{ count, income, outgo }] = rows<{ count: number; income: number; outgo: number }>(
    `SELECT count(*) count, total(max(num, 0)) income, total(min(num, 0)) outgo
     FROM accountMove WHERE accountId = ? AND proDate BETWEEN ? AND ?`,
    ...days,
  );
  // Sorted by the booked day first and by the time within it; the id settles equal times, so that
  // pages neither repeat nor skip a move.
  const moves = rows<Move>(
    `SELECT move.id, rec.kind, move.num, ${MOVED_AT} time
     FROM accountMove move JOIN rec ON rec.id = move.bill
     WHERE accountId = ? AND proDate BETWEEN ? AND ?
     ORDER BY proDate DESC, time DESC, move.id DESC LIMIT ? OFFSET ?`,
    ...days,
    size,
    offset,
  );
  // Outgo is turned positive for the answer, so -30 is shown as 30, while each row keeps its sign.
  return {
    rows: moves.map((move) => ({
      id: move.id,
      type: typeOf(move),
      time: move.time,
      money: move.num,
    })),
    total: count,
    sum: { income: sum([income]), outgo: sum([times(outgo, -1)]) },
  };
};

const MINUTE_MS = 60_000;
/** No till takes more in half an hour; older bills needn't be opened. */
const MOST_PAYMENTS = 1000;

/** The last payments, for who was chosen to see them, and no further back than the shop allows. */
const recentPayments: HandlerOf<'vx-rofa-viceScanPayFlow', 'payFlowQryPreMinutes'> = (
  { payFlowQryPreMinutes, ...form },
  session,
) => {
  const setting = settingOf('payNotice', session);
  const chosen = String(setting.staffIds ?? '').split(',');
  // Two conditions must hold: the setting is switched on and the user is on its list. The ids
  // there are text, hence the conversion of the user's.
  if (Number(setting.payFlowQry) !== 1 || !chosen.includes(String(session.userId))) {
    refuse('您当前暂无该权限');
  }
  // The shop's limit is 10 minutes unless it is set. It is also the default for a form that names
  // none, and the cap: who asks for 60 with a limit of 30 gets 30.
  const allowed = Number(setting.payFlowQryPreMinutes) || 10;
  const minutes = Math.min(Number(payFlowQryPreMinutes) || allowed, allowed);
  const account = walletOf(session.shopId, session);
  if (!account) return { rows: [], total: 0 };
  // Written as text because the query compares it with the stored times as text.
  const since = timeText(new Date(Date.now() - minutes * MINUTE_MS));
  // The inner query picks the newest incoming moves before the join, so the time has to be read
  // from at most MOST_PAYMENTS bills. Top-ups and withdrawals are left out afterwards, as money
  // coming in through them is no payment.
  const found = rows<{ tradeTime: string; amount: number }>(
    `SELECT ${PAID_AT} tradeTime, latest.num amount
     FROM (SELECT id, bill, num FROM accountMove WHERE accountId = ? AND num > 0
           ORDER BY id DESC LIMIT ${MOST_PAYMENTS}) latest
     JOIN rec ON rec.id = latest.bill
     WHERE rec.kind NOT IN ('topUp', 'withdrawal') AND ${PAID_AT} >= ?
     ORDER BY tradeTime DESC, latest.id DESC`,
    account.id,
    since,
  );
  const shopName = get('shop', session.shopId, session).name;
  const shown = pageOf(found, form);
  return { rows: shown.map((row) => ({ ...row, shopName })), total: found.length };
};

/**
 * Creating a withdrawal is the one handler here wrapped in once, as it books money. The recent
 * payments are open to everybody at this point because the handler checks the shop's setting
 * itself.
 */
export default {
  'vx-mdm-merchant-walletInfo': allow(wallet.main, walletInfo),
  'vx-mdm-merchant-getSignContract': allow(wallet.withdraw, signContract),
  'vx-mdm-merchant-getSubMchBankInfo': allow(wallet.main, (_form, session) => {
    const card = payeeCard(session.shopId, session);
    if (!card) return {};
    // Without an answer the application asks, once for each card.
    const ownAccountId = contractFor(card, session)?.ownAccountId ?? null;
    return { ...withMaskedCard(card), ownAccountId };
  }),
  'vx-mdm-merchant-finCashBill-create': allow(wallet.withdraw, once(withdraw)),
  'vx-mdm-merchant-finCashBill-get': allow(wallet.main, getWithdrawal),
  'vx-mdm-merchant-findFinCashBill': allow(wallet.main, (form, session) =>
    listWithdrawals(ownShopIfNeeded(form, session), session),
  ),
  'vx-rofa-merchant-acctFlow': allow(wallet.transactionFlow, accountFlow),
  'vx-rofa-viceScanPayFlow': allow(everybody, recentPayments),
} satisfies Handlers;
