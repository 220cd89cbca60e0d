import { endEditing } from '../../../components/form/endEditing';
import { plus } from '../../../core/numbers/DecimalMath';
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
  const { change, bill, payingStore } = page;
  page.keepCashDue();
  page.beginPress();
  // A part of it may have been paid before the bill was changed.
  const paid = Math.min(bill.accounts.amountOn(item.account), payingStore.takenMoney);
  CalculatorChange.show({
    value: plus(paid, page.openForCash),
    given: change && plus(paid, change),
    onFinishPayment: (left) => {
      if (page.payOpenInCash(item)) onPay(left);
    },
  });
}
