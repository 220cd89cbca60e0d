import type { SaleForm } from '../../src/bill/saleForm';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { beginningOf, isPayment, says } from '../bill/operators';
import type { BillKind } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { wasShown } from '../customer/shownCards';

/** Whether the bill goes on with one that is his already: put aside, copied, saved, or with the goods that come or go. */
export const wasBegunFor = (compId: number, kind: BillKind, form: SaleForm, session: Session) =>
  beginningOf(kind, form, session)
    .sources()
    .some((source) => Number(source.compId) === compId);

/** Who may not choose customers sells to those who show their cards, and goes on with begun bills. */
export function checkBuyer(kind: BillKind, form: SaleForm, session: Session) {
  const compId = Number(form.main.compId) || 0;
  if (compId <= 0 || isPayment(kind, form)) return;
  if (!says(RoleParamKeys.MODIFY_SELECT_CUSTOMER, '1', session) || wasShown(compId, session))
    return;
  if (!wasBegunFor(compId, kind, form, session)) refuse('您的岗位不能选择客户，请扫描客户的会员卡');
}
