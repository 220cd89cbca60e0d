import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { userAlert } from '../../components/popup/userAlert';
import { minus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { captioned } from '../../core/texts/punctuation';
import { CustomerPayStore } from './CustomerPayStore';

/** Sells a customer something that he pays in advance and to the cent: a card, or a rank. */
export abstract class AdvanceSaleStore extends CustomerPayStore {
  override readonly isInAdvance = true;

  /** What it costs, once it is chosen. */
  protected abstract get price(): number | undefined;

  protected override get fixedMoney() {
    return this.price ?? 0;
  }

  protected loadBalance(custId: number) {
    return this.customerBalance(custId);
  }

  /** It is never changed afterwards. */
  protected loadBill(): Promise<never> {
    return Promise.reject(new Error(t('listFailed')));
  }

  override async submit() {
    await this.giveChange();
    return super.submit();
  }

  private async giveChange() {
    const { cash, change = 0 } = this.changeAbove(this.fixedMoney) ?? {};
    if (!cash) return;
    await userAlert({ message: captioned(t('changeToGive'), moneyText(change)) });
    this.setAmount(minus(cash.value, change), cash.account);
  }

  protected check() {
    if (this.totalMoney !== this.price) throw new Error(this.wrongSum);
  }

  protected get wrongSum(): string {
    return ScanPayGuard.SCAN_PAY_UNALLOCATED;
  }
}
