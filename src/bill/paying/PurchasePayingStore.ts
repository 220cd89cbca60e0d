import { t } from '../../core/texts/i18n';
import { PayingStore } from './PayingStore';

/** The payment to a supplier, or what he gives back for returned goods. */
export class PurchasePayingStore extends PayingStore {
  get title() {
    if (this.store.isOrder) return t('aPurchaseOrder');
    return t(this.store.isReturn ? 'purchaseReturn' : 'purchasePayment');
  }

  get totalSumTitle() {
    return t(this.store.isReturn ? 'dueMoney' : 'payableMoney');
  }

  override get noPayTitle() {
    return t(this.store.isReturn ? 'noPay' : 'payOutLater');
  }

  override get noPayStep() {
    return this.store.isReturn ? 'createPurBackBillNoPay' : undefined;
  }

  override get laterButtonTitle() {
    return this.store.isReturn ? super.laterButtonTitle : t('confirmToBePaid');
  }

  /** With an amount it would seem to pay the order. */
  override laterButton(money: string) {
    return this.store.isOrder ? t('saveOrder') : super.laterButton(money);
  }

  get confirmButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayment' : 'confirmPayingOut');
  }

  override get backButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayingOut' : 'confirmPayment');
  }
}
