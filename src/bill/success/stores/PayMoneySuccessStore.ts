import { runInAction } from 'mobx';
import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { paymentInfo } from '../paymentInfo';
import { type PayStore, releasePayment } from '../releasePayment';

export class PayMoneySuccessStore extends BillSuccessStore {
  override title = t('payMoneySuccess');
  override billingScreen = 'CustomerPayScreen';
  override dataSource = {
    totalItems: [],
    keyItems: [
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('provider'), this.data.customer),
    ],
    items: paymentInfo(this.data, 'paidAhead'),
  };

  override willGoBackToBillingHandler = (routeParams: { payStore?: PayStore }) => {
    const { payStore } = routeParams;
    if (!payStore || !releasePayment(routeParams)) return;
    runInAction(() => {
      payStore.didLoadRows = () => undefined;
      payStore.setupRows?.();
    });
  };
}
