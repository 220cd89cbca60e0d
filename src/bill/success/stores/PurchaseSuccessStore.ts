import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { moneyInfo } from '../moneyInfo';

function titleOf({ isOrder, isReturn }: BillSuccessStore) {
  if (isOrder) return t('purchaseOrderSaved');
  return isReturn ? t('purchaseReturnSaved') : t('purchaseSaved');
}

export class PurchaseSuccessStore extends BillSuccessStore {
  override isReturn = this.data.isReturn;
  override isOrder = this.data.isOrder;
  override enableBillAgain = this.data.enableBillAgain;
  override enablePrintTag = this.data.printTag;
  override title = titleOf(this);
  override billingScreen = 'PurchaseBillEditor';
  override dataSource = {
    totalItems: [
      billInfo(this.data.totalNumTitle || t('quantity'), this.data.totalNum),
      moneyInfo(this.isReturn ? t('应收') : t('shouldPay'), this.data.totalMoney),
      moneyInfo(this.isReturn ? t('实收') : t('paidAmount'), this.data.totalSum),
    ],
    keyItems: [
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('provider'), this.data.customer || t('withoutProvider')),
    ],
    items: [
      ...(this.data.payway ? [billInfo(t('payway'), this.data.payway)] : []),
      billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
    ],
  };
}
