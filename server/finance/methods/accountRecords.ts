import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { AccountRecordType } from '../../../src/finance/accounts/AccountRecordType';
import { ANY_DAY, checkShops, hidesMoney, seenBill } from '../../bill/billList';
import { fullBill } from '../../bill/saleBill';
import { type Bill, type BillKind, KINDS } from '../../core/billKinds';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { isOthersSale, notBeforeAllowed, seesOwnSalesOnly } from '../../core/people/limits';
import { allow, maySee } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { withoutMoney } from '../../core/people/withoutMoney';
import { caption, withCaptions } from '../../core/records/captions';
import { row, rows, value } from '../../core/records/db';
import { get, page, type Rec, roundMoney } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { bizTypeOf } from '../../customer/partyMoves';

/** What moved money without a customer or supplier on the other side. */
const TYPES: Record<string, number> = {
  account: AccountRecordType.opening,
  expense: AccountRecordType.expense,
  income: AccountRecordType.income,
  svipBill: AccountRecordType.paidRank,
  timesCard: AccountRecordType.timesCard,
  topUp: AccountRecordType.topUp,
  withdrawal: AccountRecordType.withdrawal,
};

const NAMES: Record<number, string> = {
  [AccountRecordType.sale1]: '销售单',
  [AccountRecordType.saleReturn]: '销售退货',
  [AccountRecordType.saleOrder]: '销售订单',
  [AccountRecordType.collectMoney]: '收款单',
  [AccountRecordType.recharge]: '充值单',
  [AccountRecordType.purchase1]: '采购单',
  [AccountRecordType.purchaseReturn]: '采购退货',
  [AccountRecordType.purchaseOrder]: '采购订单',
  [AccountRecordType.purchasePay]: '付款单',
  [AccountRecordType.income]: '收入',
  [AccountRecordType.expense]: '支出',
  [AccountRecordType.opening]: '期初余额',
  [AccountRecordType.paidRank]: '开通付费会员',
  [AccountRecordType.timesCard]: '开次卡',
  [AccountRecordType.topUp]: '账户充值',
  [AccountRecordType.withdrawal]: '提现',
};

interface Moved {
  bill: number;
  proDate: string;
  kind: string;
  data: string;
  num: number;
  /** What the records after it came to. */
  later: number;
}

/** Each record that moved the account's money until a day; its own is what it began with. */
const MOVES = `SELECT bill, proDate, sum(num) num, bill = a isOpening FROM flow INDEXED BY flow_of_account
  WHERE what = 'account' AND a = ? AND proDate <= ? GROUP BY proDate, bill`;

/** The same from the newest back, each with all that came after it: so a page needn't read the rest. */
const NEWEST = `SELECT *, sum(num) OVER
  (ORDER BY proDate DESC, bill DESC ROWS UNBOUNDED PRECEDING) - num later
  FROM (${MOVES} ORDER BY proDate DESC, bill DESC)`;

/** Money that came in, or that went out; an opening balance did neither. */
const DIRECTIONS: Record<string, string> = {
  in: 'num > 0 AND NOT isOpening',
  out: 'num < 0 AND NOT isOpening',
};

function recordRow(moved: Moved, balance: number, session: Session) {
  const { bill, proDate, kind, data, num } = moved;
  const record = JSON.parse(data) as Rec;
  const bizType = TYPES[kind] ?? bizTypeOf(record as Bill);
  const { billNo = '', proDate: ownDay = '', compId, createdDate, shopId, rem } = record;
  const isOthers = isOthersSale(record, session);
  // The money of an earlier day, which went back on this one.
  const isTakenBack = record.flag === -1 && proDate > ownDay;
  const createdBy = isTakenBack ? record.updatedBy : record.createdBy;
  // What was paid to a supplier would tell what his goods cost, and an opening balance is a balance.
  const isVeiled =
    kind in KINDS
      ? hidesMoney(kind as BillKind, session) || isOthers
      : kind === 'account' && !maySee(Generals.shopAccountBalance, session);
  const isSupplier = KINDS[kind as BillKind]?.party === 'sc_org_supp';
  const isNamed = !isSupplier || maySee(Generals.provider, session);
  return {
    finIoId: bill,
    bizType,
    ...(!isOthers && { billNo, compId, createdBy }),
    proDate,
    createdDate,
    shopId,
    rem,
    ...(isTakenBack && { isTakenBack }),
    ...(!isVeiled && { money: roundMoney(num) }),
    balMoney: roundMoney(balance),
    vxCaption: {
      bizType: say(NAMES[bizType] ?? ''),
      compId: isNamed && !isOthers ? caption('compId', compId, session) : '',
    },
  };
}

const accountRecords: HandlerOf<'vx-fin-acct-flow-list-report', 'pageNo' | 'pageSize'> = (
  form,
  session,
) => {
  const { id, shopId } = get('account', form.accId, session);
  // An account has no day; its records have.
  checkShops([shopId], ANY_DAY, session);
  const from = notBeforeAllowed(form.proDateGte, session).slice(0, 10);
  const to = String(form.proDateLte || '9999-12-31').slice(0, 10);
  const direction = DIRECTIONS[String(form.direction)] ?? '1';
  const sums = row<Record<string, number>>(
    `SELECT sum(num) closing, sum(num) FILTER (WHERE proDate < ? OR isOpening) opening,
     sum(num) FILTER (WHERE proDate >= ? AND ${DIRECTIONS.in}) moneyIn,
     sum(num) FILTER (WHERE proDate >= ? AND ${DIRECTIONS.out}) moneyOut,
     count(*) FILTER (WHERE proDate >= ? AND ${direction}) total FROM (${MOVES})`,
    from,
    from,
    from,
    from,
    id,
    to,
  );
  const { size, offset } = page(form);
  const found = rows<Moved>(
    `SELECT moved.bill, moved.proDate, moved.num, moved.later, rec.kind, rec.data FROM (
       SELECT * FROM (${NEWEST}) WHERE proDate >= ? AND ${direction} LIMIT ? OFFSET ?) moved
     JOIN rec ON rec.id = moved.bill ORDER BY moved.proDate DESC, moved.bill DESC`,
    id,
    to,
    from,
    size,
    offset,
  );
  const closing = sums?.closing ?? 0;
  const list = withCaptions(
    found.map((moved) => recordRow(moved, closing - moved.later, session)),
    session,
  );
  const { total = 0 } = sums ?? {};
  // With any of them one could work out the others, and what a supplier got.
  const seesBalance =
    maySee(Generals.shopAccountBalance, session) &&
    !hidesMoney('purchase', session) &&
    !seesOwnSalesOnly(session);
  if (!seesBalance)
    return { rows: list.map(({ balMoney: _own, ...open }) => open), total, sum: {} };
  const money = (name: string) => roundMoney(sums?.[name] ?? 0);
  const sum = {
    in: money('moneyIn'),
    out: roundMoney(-money('moneyOut')),
    opening: money('opening'),
    closing: money('closing'),
  };
  return { rows: list, total, sum };
};

/** One payment between the shop and somebody, whichever kind of bill it is. */
const mainDetails: HandlerOf<'vx-qtr-common-getMainDetails'> = ({ finIoId }, session) => {
  const kind = value<string>('SELECT kind FROM rec WHERE id = ?', Number(finIoId) || 0) ?? '';
  if (!(kind in KINDS)) refuse('数据不存在或已被删除');
  const bill = seenBill(kind as BillKind, finIoId, session);
  const bizType = TYPES[kind] ?? bizTypeOf(bill);
  const full = fullBill(bill, session);
  const { main, payways } = hidesMoney(bill.kind, session) ? withoutMoney(full) : full;
  return { bizType, vxCaption: { bizType: say(NAMES[bizType] ?? '') }, main, payways };
};

export default {
  'vx-fin-acct-flow-list-report': allow(Features.accounts.query, accountRecords),
  'vx-qtr-common-getMainDetails': allow(Features.accounts.query, mainDetails),
} satisfies Handlers;
