import { InvSumModalView } from '../../components/popup/InvSumModalView';
import { PopupHost } from '../../components/popup/PopupHost';
import { plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';

export interface StockFigures {
  stockNum?: number;
  /** Ordered from suppliers. */
  puringNum?: number;
  /** Sent by other shops. */
  movingNum?: number;
  totalStockNum?: number;
}

export const StockModal = {
  /** What there is of some goods, what is coming, and both together. */
  show({ stockNum = 0, puringNum = 0, movingNum = 0, totalStockNum }: StockFigures) {
    const items = [
      { title: t('stockNum'), value: stockNum },
      { title: t('waitInStock'), value: puringNum },
      { title: t('transferInTransit'), value: movingNum },
    ];
    const value = totalStockNum ?? plus(stockNum, puringNum, movingNum);
    const sumItem = { title: t('totalStockNum'), value };
    PopupHost.show(<InvSumModalView items={items} sumItem={sumItem} />, { maskClosable: true });
  },
};
