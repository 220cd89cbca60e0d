import { BillRecordType } from '../src/bill/BillRecordType';
import { Features, functionCodes } from '../src/core/Features';
import { find } from './record';
import { type Form, refuse, type Session } from './session';

/** The positions that the person holds and that are in use. */
export function rolesOf(session: Session) {
  const staff = find('hr_staff', session.userId, session);
  return String(staff?.roleIds ?? '')
    .split(',')
    .flatMap((id) => {
      const role = find('role', id, session);
      return role?.flag === 1 ? role : [];
    });
}

/** The codes of all functions that the person may use. */
export function functionsOf(session: Session): string[] {
  if (session.isBoss) return functionCodes;
  const granted = rolesOf(session).flatMap(({ funcs = [] }) => funcs as { id: string }[]);
  return [...new Set(granted.map(({ id }) => String(id)))];
}

export const may = (feature: string, session: Session) => functionsOf(session).includes(feature);

/** Refuses who lacks a right; the application doesn't offer them the action either. */
export function need(feature: string, session: Session) {
  if (!may(feature, session)) refuse('您当前暂无该权限');
}

const { sale, saleOrder, purchase, purchaseOrder, customer, provider } = Features;
const { transferIn, transferOut, check, inExp } = Features;

const isEdited = ({ main, id }: Form) => Number(main?.id ?? id) > 0;

/** Adding and changing are two rights. */
const addOrEdit = (add: string, edit: string) => (form: Form) => (isEdited(form) ? edit : add);

const SALE_SOURCES: Record<number, string> = {
  [BillRecordType.OrderBill]: saleOrder.delivery,
  [BillRecordType.CollectionBill]: customer.receiveMoney,
  [BillRecordType.SaleReturnBill]: sale.refund,
};

function saleRight({ main }: Form, session: Session) {
  const source = SALE_SOURCES[Number(main?.srcType)];
  // A suspended bill that is taken up again is still a new one.
  return source ?? (find('sale', main?.id, session) ? sale.update : sale.add);
}

/** What a person must be allowed to do for a method to answer. */
const NEEDED: Record<string, string | ((form: Form, session: Session) => string)> = {
  'vx-rofa-saveBill': saleRight,
  'vx-rofa-cancellationBill': sale.invalidate,
  'vx-rofa-saveSaleOrder': addOrEdit(sale.add, saleOrder.edit),
  'vx-rofa-orderDone': saleOrder.done,
  'vx-rofa-orderCancellation': saleOrder.invalidate,
  'vx-rofa-savePurchaseBill': addOrEdit(purchase.add, purchase.update),
  'vx-rofa-savePurchaseBillBatch': purchase.add,
  'vx-rofa-cancelPurchaseBill': purchase.invalidate,
  'vx-rofa-savePurchaseOrderBillBatch': purchaseOrder.add,
  'vx-rofa-purchaseOrderDone': purchaseOrder.done,
  'vx-rofa-purchaseOrderCancellation': purchaseOrder.invalidate,
  'vx-mdm-payForRechargeMoney': addOrEdit(customer.chargeAdd, customer.chargeEdit),
  'vx-rofa-finInVipRechargeBill-deleteBill': customer.chargeCancel,
  'vx-mdm-payForGiveMoney': provider.payingMoney,
  'vx-rofa-finInBill-saveBill': inExp.add,
  'vx-rofa-finExpBill-saveBill': inExp.add,
  'vx-rofa-saveTransfersBill': addOrEdit(transferOut.add, transferOut.edit),
  'vx-inv-move-out-bill-cancel': transferOut.cancle,
  'vx-inv-move-prein-bill-cancel': transferIn.cancle,
  'vx-inv-move-in-bill-receive': transferIn.in,
  'vx-inv-move-in-bill-cancel': transferIn.rollback,
  'vx-rofa-dealCheckPlan': check.deal,
  'vx-rofa-rollBackCheckPlan': check.rollback,
  'vx-rofa-payNotifyConfig-save': Features.funcSetting.setting,
};

/** Refuses a method to whom the application doesn't offer it. */
export function checkRight(apiKey: string, form: Form, session: Session) {
  const needed = NEEDED[apiKey];
  if (needed) need(typeof needed === 'string' ? needed : needed(form, session), session);
}
