import { ownShopIfNeeded } from '../bill/billList';
import { refuse, type Session } from '../core/people/session';
import { find, roundMoney } from '../core/records/record';
import { getParty } from './parties';
import { type StatementForm, seesStatement, statementOf } from './partyMoves';

/** What papers say of a statement, the oldest bill first, for whoever may see the balance. */
export function statementOnPaper(given: StatementForm, session: Session) {
  const form = ownShopIfNeeded(given, session);
  const party = Number(form.compId) || refuse('请选择客户或供应商');
  const isSupplier = Boolean(find('sc_org_supp', party, session));
  getParty(isSupplier ? 'sc_org_supp' : 'sc_user_cust', party, session);
  if (!seesStatement(isSupplier, session)) refuse('您当前暂无该权限');
  const { rows, beginMoney, endMoney } = statementOf(form, session);
  return {
    form,
    isSupplier,
    begin: {
      name: beginMoney < 0 ? ('beginDebt' as const) : ('beginMoney' as const),
      money: Math.abs(beginMoney),
    },
    bills: rows.reverse().map((bill) => ({
      ...bill,
      paid: bill.otherShopsMoney ?? roundMoney(bill.payMoney + bill.rechargeMoney),
    })),
    end: {
      name: endMoney < 0 ? ('endDebt' as const) : ('endMoney' as const),
      money: Math.abs(endMoney),
    },
  };
}
