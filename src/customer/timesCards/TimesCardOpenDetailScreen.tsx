import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { invalidateRecord } from '../../bill/history/finance/invalidateRecord';
import { TimesCardOpenDetailView } from '../../bill/paying/timesCard/TimesCardOpenDetailView';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { payWaysText } from '../../bill/payWaysText';
import { useReading } from '../../components/list/useReading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { tellMoneyChanged } from '../pay/tellMoneyChanged';
import { type TimesCardBill, timesCardApi } from './timesCardApi';

/** The bill that sold a card: its online part can still be paid, and it can be cancelled. */
export const TimesCardOpenDetailScreen = observer(function TimesCardOpenDetailScreen({
  route,
}: ScreenProps<{ billId: number }>) {
  const { billId } = route.params;
  const [bill, setBill] = useState<TimesCardBill>();
  const { renew, emptiness } = useReading(async () => {
    setBill((await timesCardApi.bill({ id: billId })).data);
  });

  // Paid or cancelled, here or from the word that says that it is unpaid.
  useEffect(() => EventBus.on(EventTypes.SYNC_RCBILL, renew), [renew]);

  if (!bill) {
    return (
      <Page>
        <NavigationHeaderWithRoute navigationTitleItem={t('timesCardBill')} />
        {emptiness}
      </Page>
    );
  }

  const { main, payways = [] } = bill;

  const cancel = () =>
    invalidateRecord(
      'time_card',
      {
        key: billId,
        ver: main.ver,
        compId: main.compId,
        // What never came by scan needn't go back that way, also while that is closed.
        containOnlinePay: ScanPayGuard.hasScanPay(payways.filter(({ payFlag }) => payFlag === 1)),
        isCurrShopDocuments: main.shopId === stores.commonStore.shopId,
        payways,
      },
      undefined,
      renew,
    );

  return (
    <TimesCardOpenDetailView
      store={{ orderData: bill, payway: payWaysText(payways) }}
      onPaid={() => tellMoneyChanged('time_card', main.compId)}
      onCancel={cancel}
    />
  );
});
