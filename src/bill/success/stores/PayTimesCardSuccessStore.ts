import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { releasePayment } from '../releasePayment';

export class PayTimesCardSuccessStore extends BillSuccessStore {
  override title = t('consumeSuccess');
  override billingScreen = 'CustomerPayScreen';
  override dataSource = {
    totalItems: [],
    keyItems: [
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('customer'), this.data.customer),
    ],
    items: [
      billInfo(t('timesCard'), this.data.extraInfo?.title),
      billInfo(t('consumeTimes'), this.data.extraInfo?.useTimes),
      billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
    ],
  };

  override willGoBackToBillingHandler = releasePayment;
}
