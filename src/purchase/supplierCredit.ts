import { minus } from '../core/numbers/DecimalMath';
import type { CustomerFigures } from '../customer/CustomerFigures';

type Figures = {
  [Name in keyof Pick<CustomerFigures, 'balance' | 'orderRestMoney'>]?: number | string;
};

/**
 * What a supplier has got in advance pays his next goods, and nobody pays them again. The deposits of open orders wait
 * for theirs: not every server tells them, but that of these goods is known.
 */
export function supplierCredit({ balance, orderRestMoney }: Figures = {}, ownDeposit = 0) {
  const bound = Math.max(Number(orderRestMoney) || 0, ownDeposit);
  return Math.max(0, minus(Number(balance) || 0, bound));
}
