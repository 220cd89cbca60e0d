import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { type BillInfoItem, BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { moneyInfo } from '../moneyInfo';
import { releasePayment } from '../releasePayment';

/** What a customer has paid in, or used of what he had paid. */
export abstract class CustomerPaySuccessStore extends BillSuccessStore {
  override billingScreen = 'CustomerPayScreen';
  override dataSource = this.withItems([
    billInfo(t('payway'), this.data.payway),
    ...(this.data.balance ? [billInfo(t('balance'), this.data.balance)] : []),
    ...(this.data.owed === undefined ? [] : [moneyInfo(t('stillOwed'), this.data.owed)]),
    billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
  ]);

  override willGoBackToBillingHandler = releasePayment;

  protected withItems(items: BillInfoItem[]) {
    const { billNo, customer } = this.data;
    const keyItems = [billInfo(t('billno'), billNo), billInfo(t('customer'), customer)];
    return { totalItems: [], keyItems, items };
  }
}
