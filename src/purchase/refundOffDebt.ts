import { offDebt } from '../bill/payment/paymentOf';
import { minus } from '../core/numbers/DecimalMath';

/** What goes back to a supplier lowers what he is owed before he gives money, but for what he notes as given. */
export const refundOffDebt = (owed: number, due: number, given = 0) =>
  offDebt(Math.max(0, Math.min(owed, minus(due, given))));
