import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { PayingStore } from './PayingStore';

/** The payment to a supplier, or what he gives back for returned goods. */
export class PurchasePayingStore extends PayingStore {
  override get title() {
    return t(this.store.isReturn ? 'purchaseReturn' : 'purchasePayment');
  }

  override get totalSumTitle() {
    return t(this.store.isReturn ? 'dueMoney' : 'payableMoney');
  }

  override get noPayTitle() {
    return this.store.isReturn ? super.noPayTitle : t('payOutLater');
  }

  override get noPayStep() {
    return this.store.isReturn ? 'createPurBackBillNoPay' : undefined;
  }

  override get depositValue() {
    const { coveredMoney } = this.store;
    return coveredMoney > 0 ? moneyText(coveredMoney) : '';
  }

  override get laterButtonTitle() {
    return this.store.isReturn ? super.laterButtonTitle : t('confirmToBePaid');
  }

  override get confirmButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayment' : 'confirmPayingOut');
  }

  override get backButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayingOut' : 'confirmPayment');
  }
}
