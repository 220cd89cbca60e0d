import { minus } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { inUnits } from '../../../core/texts/unitText';
import { BillType } from '../../BillType';
import { receivedMoney } from '../../receivedMoney';
import type { AmountItem, BillHistoryRow } from '../BillHistoryRow';
import type { HistoryBillType } from '../BillHistoryStore';
import type { OrderRow } from '../BillRow';
import { dealOriginalBillToShow } from '../dealOriginalBillToShow';
import { orderTag } from './orderStates';

/** An order as the cells of lists show it. */
export function orderToShow(
  billType: HistoryBillType,
  order: OrderRow,
  searchToken: string,
): BillHistoryRow {
  const row = dealOriginalBillToShow(billType, order, searchToken);
  const [[due, paid], [num]] = row.showData;
  const { totalNum = 0, deliverNum = 0, diffNum = minus(totalNum, deliverNum), unpaid } = order;
  const open: AmountItem = {
    title: t(billType === BillType.SALE ? 'notDeliveryNumber' : 'waitInStockNum'),
    num: inUnits(order.flag === -1 ? 0 : diffNum, stores.goodPropsStore.defUnit),
  };
  // What is paid once the goods are there stands on the bills that brought them.
  const deposit = receivedMoney(order) ? [{ ...paid, title: t('orderDeposit') }] : [];
  return {
    ...row,
    showData: [
      [due, ...deposit],
      [num, open],
      ...(unpaid ? [[{ title: t('stillToPay'), num: moneyText(unpaid) }]] : []),
    ],
    footerTags: [orderTag(billType, order.doneFlag), ...row.footerTags],
  };
}
