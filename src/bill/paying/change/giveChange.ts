import { endEditing } from '../../../components/form/endEditing';
import { minus, plus } from '../../../core/numbers/DecimalMath';
import type { PayItem } from '../../payment/payItems';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { CalculatorChange } from './CalculatorChange';

/** Works out the change for cash, of which more may stand on its account than is due. */
export function giveChange(
  page: BillPayingScreenStore,
  item: PayItem,
  onPay: (change: number) => void,
) {
  endEditing();
  const { change, ampleCash, bill, payingStore } = page;
  page.beginPress();
  // A part of it may have been paid before the bill was changed.
  const goesBack = ampleCash?.account === item.account ? change : 0;
  const kept = minus(bill.accounts.amountOn(item.account), goesBack);
  const paid = Math.min(kept, minus(payingStore.takenMoney, change));
  CalculatorChange.show({
    value: plus(paid, page.openForCash),
    given: change && plus(paid, change),
    onFinishPayment: (left) => {
      if (page.takeCash(item)) onPay(left);
    },
  });
}
