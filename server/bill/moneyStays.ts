import { receivedMoney } from '../../src/bill/receivedMoney';
import { Features } from '../../src/core/rights/Features';
import { type Bill, type BillKind, KINDS } from '../core/billKinds';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, sum } from '../core/records/amounts';
import type { Counted } from '../core/records/ledger';
import { movedBy } from './accountMoney';
import { balancesOf, keepsDebtApart, lackedBefore, mayOwe, ownPrice } from './billMoney';

type Balances = ReturnType<typeof balancesOf>;

const { sale, saleOrder, purchase, customer, vip } = Features;

/** Who changes bills of a kind, and who cancels them. The others can't be changed, or one right is for both. */
const RIGHTS: Partial<Record<BillKind, Record<'change' | 'cancel', string>>> = {
  sale: { change: sale.update, cancel: sale.invalidate },
  order: { change: saleOrder.edit, cancel: saleOrder.invalidate },
  purchase: { change: purchase.update, cancel: purchase.invalidate },
  recharge: { change: customer.chargeEdit, cancel: customer.chargeCancel },
  timesCard: { change: customer.chargeEdit, cancel: customer.chargeCancel },
  svipBill: { change: customer.chargeEdit, cancel: vip.svip_record_disable },
};

/**
 * What the shop has of a bill. Somebody unknown got his change at once, and what one customer has paid doesn't become
 * the credit of another. Nor does another one's purse, or a voucher that wasn't there, take the place of money.
 */
function keptMoney(bill: Bill, old: Bill, isSame: boolean) {
  const { money, party, due } = KINDS[bill.kind];
  const vouchers = amount(bill.grouponPaid);
  const paid = isSame ? sum([receivedMoney(bill), -vouchers]) : bill.payMoney;
  const received = money * sum([paid, Math.min(vouchers, amount(old.grouponPaid))]);
  const isHis = old.compId > 0 && old.compId === bill.compId;
  const isDueOnly = party === 'sc_user_cust' && due !== 'nothing' && !isHis;
  return Math.max(0, isDueOnly ? Math.min(received, amount(ownPrice(bill))) : received);
}

const onAccounts = (bill: Bill) => {
  const moved = movedBy(bill);
  return new Map(
    moved.map(({ accountId }) => [
      accountId,
      sum(moved.filter((part) => part.accountId === accountId).map(({ money }) => money)),
    ]),
  );
};

/** Whether somebody has spent what a bill gave him: whom it is moved to would get it again. */
function hasSpent(
  { id, compId }: Bill,
  had: Balances,
  [field, ...kinds]: [keyof Balances, ...Counted[]],
  session: Session,
) {
  const left = balancesOf(compId, session)[field];
  return left < had[field] && left < lackedBefore(id, compId, ...kinds) - CENT;
}

/**
 * Who may not cancel a bill takes none of its money back by changing it. Who only corrects what he has just saved
 * leaves it on its accounts, too. `had` is what its customer had with it.
 */
export function checkMoneyStays(old: Bill, bill: Bill, had: Balances, session: Session) {
  const isMoved = old.compId > 0 && old.compId !== bill.compId;
  const credit: Counted[] = keepsDebtApart(session) ? ['balance'] : ['balance', 'stored'];
  if (isMoved && !mayOwe(session) && hasSpent(old, had, ['balance', ...credit], session)) {
    refuse('储值已使用，不能撤回');
  }
  const rights = RIGHTS[old.kind];
  if (!rights || may(rights.cancel, session)) return;
  const isSame = old.compId > 0 && old.compId === bill.compId;
  const kept = (one: Bill) => keptMoney(one, old, isSame);
  if (kept(bill) < kept(old) - CENT) {
    refuse('收款比原来少，请有作废权限的同事修改');
  }
  const isGiftSpent = () =>
    hasSpent(old, had, ['giftBalance', 'gift'], session) ||
    hasSpent(old, had, ['score', 'score'], session);
  if (isMoved && isGiftSpent()) {
    refuse('原客户已使用此单赠送的积分或赠送金，请有作废权限的同事修改');
  }
  if (may(rights.change, session)) return;
  const isInAdvance = KINDS[old.kind].due !== 'goods';
  if (isInAdvance && old.compId !== bill.compId && kept(old) > CENT) {
    refuse('预收的款项属于原客户，请有修改权限的同事更换客户');
  }
  const now = onAccounts(bill);
  const isElsewhere = [...onAccounts(old)].some(
    ([accountId, money]) => (now.get(accountId) ?? 0) < Math.max(0, money) - CENT,
  );
  if (isElsewhere) refuse('款项已入账，请有修改权限的同事更改收款方式');
}
