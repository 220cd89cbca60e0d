import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { param, tenantOf } from '../../core/params';
import { allow, anyOf, everybody, may, type Right } from '../../core/people/rights';
import { get } from '../../core/records/record';
import moneyMethods from '../../customer/methods/money';
import { seenBill } from '../billList';
import { checkPay, checkSalePay, launchPay, refundPay } from '../onlinePay';
import { payChannelOf, takesOnlinePay } from '../payChannel';

const { sale, customer } = Features;

/** Money goes back after a return or after a sale is voided. */
const refundRight: Right = ({ billId }, session) =>
  !billId || may(sale.refund, session) ? [] : sale.invalidate;

/** Money that came without goods is given back as a whole: its bill is cancelled, by whoever may do that. */
const refundSale: HandlerOf<'vx-rofa-salesbill-refound'> = (
  { billId, finIoId, ...form },
  session,
) => {
  if (!billId) {
    return moneyMethods['vx-mdm-canclePayForCollectMoney']({ ...form, id: finIoId }, session);
  }
  // Even whether its account has the money would tell something of a sale that isn't shown.
  const { id } = seenBill('sale', billId, session);
  return refundPay({ billId: id, ...form }, session);
};

const refundRecharge: HandlerOf<'vx-rofa-viprecharge-refound'> = (
  { billId, finIoId, ...form },
  session,
) => {
  const isDone = billId && get('recharge', billId, session).flag !== 1;
  if (isDone) return { val: true };
  const id = billId || finIoId;
  return moneyMethods['vx-rofa-finInVipRechargeBill-deleteBill']({ ...form, id }, session);
};

export default {
  'vx-config-ugr-tenant-checkOnlinePayChannel': (_form, session) => ({
    val:
      takesOnlinePay(session) && param('tenant', tenantOf(session), 'rofa_close_scan_pay') !== '1',
    type: payChannelOf(session),
    flag: 0,
    enableWalletFunc: false,
  }),
  'vx-rofa-salesbill-launchMisOnlinePay': allow(sale.add, launchPay('sale')),
  'vx-rofa-salesbill-checkMisPayFlag': allow(
    ({ becomesDebt }) => (becomesDebt ? sale.add : []),
    checkSalePay,
  ),
  'vx-rofa-salesbill-refound': allow(refundRight, refundSale),
  'vx-rofa-viprecharge-launchMisOnlinePay': allow(
    anyOf([customer.charge, customer.chargeAdd]),
    launchPay('recharge'),
  ),
  'vx-rofa-viprecharge-checkMisPayFlag': allow(everybody, checkPay('recharge')),
  'vx-rofa-viprecharge-refound': allow(customer.chargeCancel, refundRecharge),
} satisfies Handlers;
