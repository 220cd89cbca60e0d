import { BillType } from './BillType';
import { BillApiSvc } from './editor/BillApiSvc';
import { CoreBillEditorStore } from './editor/CoreBillEditorStore';
import { BillPayment } from './payment/BillPayment';
import type { SaleForm } from './saleForm';

/** As little as a kind of bill needs to say of itself: what it is, and how it is saved. */
export class TestPurchaseStore extends CoreBillEditorStore {
  readonly billType = BillType.PURCHASE;
  readonly priceType = 'purchase';
  override readonly accounts = new BillPayment({
    bill: () => ({ due: this.payableMoney, isReturn: this.isReturn }),
  });
  protected readonly draftKind = 'Purchase';

  protected send(form: SaleForm) {
    return BillApiSvc.savePurchaseBill({ jsonParam: form });
  }

  updateList() {}
}
