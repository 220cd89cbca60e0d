import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import { ParameterStore } from '../ParameterStore';
import { ParameterSwitch } from '../ParameterSwitch';
import { SettingPage } from '../SettingPage';

const DELIVER = 'auto_fill_sales_deliver';
const PAY = 'scan_storage_order_enable_to_pay';

export const PreOrderScreen = observer(function PreOrderScreen() {
  const [store] = useState(() => new ParameterStore([DELIVER, PAY]));
  return (
    <SettingPage title={t('preOrderSetting')} source={store}>
      {() => (
        <>
          <ParameterSwitch
            store={store}
            code={DELIVER}
            title={t('fillDelivery')}
            note={t('fillDeliveryNote')}
          />
          <ParameterSwitch
            store={store}
            code={PAY}
            title={t('payAtScannedOrder')}
            note={t('payAtScannedOrderNote')}
          />
        </>
      )}
    </SettingPage>
  );
});
