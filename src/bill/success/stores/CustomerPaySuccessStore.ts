import { t } from '../../../core/texts/i18n';
import { type BillInfoItem, BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { paymentInfo } from '../paymentInfo';
import { releasePayment } from '../releasePayment';

/** What a customer has paid in, or used of what he had paid. */
export abstract class CustomerPaySuccessStore extends BillSuccessStore {
  override billingScreen = 'CustomerPayScreen';
  override dataSource = this.withItems(paymentInfo(this.data));

  override willGoBackToBillingHandler = releasePayment;

  protected withItems(items: BillInfoItem[]) {
    const { billNo, customer } = this.data;
    const keyItems = [billInfo(t('billno'), billNo), billInfo(t('customer'), customer)];
    return { totalItems: [], keyItems, items };
  }
}
