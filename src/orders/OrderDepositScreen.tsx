import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { View } from 'react-native';
import type { SaleFormPayWay } from '../bill/saleForm';
import { FormEditorCell } from '../components/form/FormEditorCell';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { CustomerPayPage } from '../customer/pay/CustomerPayPage';
import { leavePayment } from '../customer/pay/leavePayment';
import type { ScreenProps } from '../navigation/ScreenProps';
import { OrderDepositStore } from './OrderDepositStore';

/** A customer pays more of what he has ordered. */
export const OrderDepositScreen = observer(function OrderDepositScreen(
  props: ScreenProps<{ orderId: number; payways?: SaleFormPayWay[] }>,
) {
  const { orderId, payways } = props.route.params;
  const [store] = useState(() => new OrderDepositStore(orderId, payways));
  const { billNo = '', payMoney = 0, unpaid = 0 } = store.order ?? {};
  const row = (title: string, value: string) => (
    <FormEditorCell title={title} value={value} readOnly showSeparator />
  );
  return (
    <CustomerPayPage
      {...props}
      store={store}
      title={t('receiveDeposit')}
      onConfirm={() => leavePayment({ ...props, store })}
    >
      <View style={{ marginTop: 10 }}>
        {row(t('saleOrderTitle'), billNo)}
        {row(t('paidBefore'), moneyText(payMoney))}
        {row(t('stillToPay'), moneyText(unpaid))}
      </View>
    </CustomerPayPage>
  );
});
