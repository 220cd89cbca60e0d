import { t } from '../../../core/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';

export class TransferSuccessStore extends BillSuccessStore {
  override title = t('transfers') + t('success');
  override enablePrintTag = true;
  override billingScreen = 'TransfersBillEditor';
  override dataSource = {
    totalItems: [],
    keyItems: [billInfo(t('billNo'), this.data.billNo)],
    items: [
      billInfo(t('transferOutShop'), this.data.transfersOutName),
      billInfo(t('transferInShop'), this.data.transfersInName),
      billInfo(t('transferNumber'), this.data.totalNum),
      // Without an amount the user may not see prices.
      ...(this.data.totalSum ? [billInfo(t('transferPrice'), this.data.totalSum)] : []),
    ],
  };
}
