import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../../components/form/FormEditorCell';
import { moneyText } from '../../../core/texts/moneyText';
import type { BillPayment } from '../../payment/BillPayment';

/** What was paid where nobody can pay now, as it stays. */
export const OtherPayWays = observer(function OtherPayWays(props: {
  accounts: Pick<BillPayment, 'otherWays'>;
}) {
  return props.accounts.otherWays.map(({ accountId, money, vxCaption }) => (
    <FormEditorCell
      key={accountId}
      title={vxCaption?.accountId ?? ''}
      value={moneyText(Math.abs(money))}
      readOnly
    />
  ));
});
