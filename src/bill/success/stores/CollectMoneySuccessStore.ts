import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { releasePayment } from '../releasePayment';

export class CollectMoneySuccessStore extends BillSuccessStore {
  override title = t('receiveMoneySuccess');
  override billingScreen = 'CustomerPayScreen';
  override dataSource = {
    totalItems: [],
    keyItems: [
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('customer'), this.data.customer),
    ],
    items: [billInfo(t('payway'), this.data.payway), billInfo(t('businessTime'), this.data.date)],
  };

  override willGoBackToBillingHandler = releasePayment;
}
