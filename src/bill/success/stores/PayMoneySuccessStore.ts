import { runInAction } from 'mobx';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { moneyInfo } from '../moneyInfo';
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
    items: [
      billInfo(t('payway'), this.data.payway),
      ...(this.data.balance ? [billInfo(t('paidAhead'), this.data.balance)] : []),
      ...(this.data.owed === undefined ? [] : [moneyInfo(t('stillOwed'), this.data.owed)]),
      billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
    ],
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
