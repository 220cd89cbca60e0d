import { endEditing } from '../../../components/form/endEditing';
import type { PayItem } from '../../payment/payItems';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { CalculatorChange } from './CalculatorChange';

/** Works out the change for cash, of which more may stand on its account than is due. */
export function giveChange(
  page: BillPayingScreenStore,
  { account }: PayItem,
  onPay: (change: number) => void,
) {
  endEditing();
  const { accounts } = page.bill;
  const given = page.change ? accounts.amountOn(account) : 0;
  page.keepCashDue();
  page.beginPress();
  CalculatorChange.show({ value: accounts.amountOn(account), given, onFinishPayment: onPay });
}
