import { minus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { balanceText, isVerified, storedBalanceText } from './balanceText';
import { PayingStore } from './PayingStore';

/** The payment of goods that are delivered against an order. */
export class OrderPayingStore extends PayingStore {
  override get title() {
    return t('deliveryBill');
  }

  override get totalSumTitle() {
    return t('dueMoney');
  }

  override get balanceTitle() {
    return isVerified() ? t('balanceOfPayment') : t('customerBalance');
  }

  override get balanceValue() {
    const { customer } = this.store;
    return customer?.name ? balanceText(customer, !isVerified() && this.hasGiftMoney) : '';
  }

  override get storedBalanceTitle() {
    return isVerified() ? t('rechargeBalance') : '';
  }

  override get storedBalanceValue() {
    const { customer } = this.store;
    return customer?.name ? storedBalanceText(customer, isVerified() && this.hasGiftMoney) : '';
  }

  override get depositValue() {
    const { coveredMoney } = this.store;
    return coveredMoney > 0 ? moneyText(coveredMoney) : '';
  }

  override get dueMoney() {
    return minus(super.dueMoney, this.store.coveredMoney);
  }

  /** The deposit was taken with the order. */
  override get takenMoney() {
    return minus(super.takenMoney, this.store.coveredMoney);
  }

  override get confirmButtonTitle() {
    return t('confirmPayment');
  }

  private get hasGiftMoney() {
    return Number(this.store.customer?.giftBalance) > 0;
  }
}
