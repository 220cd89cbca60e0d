import { t } from '../../../core/texts/i18n';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { moneyInfo } from '../moneyInfo';

/** Goods are on their way to another shop, or one of the chain was asked for them. */
export class TransferSuccessStore extends BillSuccessStore {
  private readonly isDemand = this.data.isOrder;
  override title = this.isDemand ? t('askForGoodsSuccess') : t('transferIsSent');
  // Nothing has moved that could be on a paper or get labels.
  override showPrint = !this.isDemand;
  override enablePrintTag = !this.isDemand;
  override billingScreen = 'TransfersBillEditor';
  override dataSource = {
    totalItems: [],
    keyItems: [billInfo(t('billNo'), this.data.billNo)],
    items: this.isDemand
      ? [
          billInfo(t('targetShop'), this.data.transfersOutName),
          billInfo(t('demandedNumber'), this.data.totalNum),
        ]
      : [
          billInfo(t('transferOutShop'), this.data.transfersOutName),
          billInfo(t('transferInShop'), this.data.transfersInName),
          billInfo(t('transferNumber'), this.data.totalNum),
          // Without an amount the user may not see prices.
          ...(this.data.totalSum ? [moneyInfo(t('transferPrice'), this.data.totalSum)] : []),
        ],
  };
}
