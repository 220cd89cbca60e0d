import { observer } from 'mobx-react-lite';
import { t } from '../../core/texts/i18n';
import type { PayableBill } from '../editor/PayableBill';
import { isSaleBill } from './isSaleBill';
import { PayOffer } from './PayOffer';

/** One of several who share an order may pay for himself: its deposit waits for the others. */
export const DepositOffer = observer(function DepositOffer({ bill }: { bill: PayableBill }) {
  if (!isSaleBill(bill) || !bill.customer) return null;
  // Of goods that cost nothing it pays nothing.
  if (bill.prepaid <= 0 || bill.totalMoney <= 0) return null;
  const pays = bill.coveredMoney > 0;
  return (
    <PayOffer
      text={t(pays ? 'spareDeposit' : 'paidByDeposit')}
      onPress={() => bill.buyer.spareDeposit(pays ? undefined : 0)}
    />
  );
});
