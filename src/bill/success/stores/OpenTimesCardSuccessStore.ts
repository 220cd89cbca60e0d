import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { releasePayment } from '../releasePayment';

export class OpenTimesCardSuccessStore extends BillSuccessStore {
  override title = t('openTimesCardSuccess');
  override billingScreen = 'CustomerPayScreen';
  override dataSource = {
    totalItems: [],
    keyItems: [
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('customer'), this.data.customer),
    ],
    items: [
      billInfo(t('timesCard'), this.data.extraInfo?.title),
      billInfo(t('payway'), this.data.payway),
      billInfo(t('businessTime'), DateUtl.ruleDateStr(this.data.date)),
    ],
  };

  override willGoBackToBillingHandler = releasePayment;
}
