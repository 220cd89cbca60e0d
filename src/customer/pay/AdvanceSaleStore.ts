import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import { t } from '../../core/texts/i18n';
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

  protected check() {
    if (this.totalMoney !== this.price) throw new Error(this.wrongSum);
  }

  protected get wrongSum(): string {
    return ScanPayGuard.SCAN_PAY_UNALLOCATED;
  }
}
