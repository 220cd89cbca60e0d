import { t } from '../../core/texts/i18n';
import { PayingStore } from './PayingStore';

/** The payment of goods that are delivered against an order. */
export class OrderPayingStore extends PayingStore {
  get title() {
    return t('deliveryBill');
  }

  get totalSumTitle() {
    return t('dueMoney');
  }

  get confirmButtonTitle() {
    return t('confirmPayment');
  }

  protected override get showsGift() {
    const { customer } = this.store;
    return customer?.name ? Boolean(Number(customer.giftBalance)) : undefined;
  }
}
