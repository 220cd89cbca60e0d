import type { SaleForm } from '../../src/bill/saleForm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { beginningOf, isPayment, says } from '../bill/operators';
import type { BillKind } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { wasShown } from '../customer/shownCards';

/** Who may not choose customers sells to those who show their cards, and goes on with begun bills. */
export function checkBuyer(kind: BillKind, form: SaleForm, session: Session) {
  const compId = Number(form.main.compId) || 0;
  if (compId <= 0 || isPayment(kind, form)) return;
  if (!says(RoleParamKeys.MODIFY_SELECT_CUSTOMER, '1', session) || wasShown(compId, session))
    return;
  const { sources } = beginningOf(kind, form, session);
  const isKnown = sources().some((source) => Number(source.compId) === compId);
  if (!isKnown) refuse('您的岗位不能选择客户，请扫描客户的会员卡');
}
