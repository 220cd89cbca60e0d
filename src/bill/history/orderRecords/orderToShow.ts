import { minus } from '../../../core/numbers/DecimalMath';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { inUnits } from '../../../core/texts/unitText';
import { BillType } from '../../BillType';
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
  const [money, [num]] = row.showData;
  const { totalNum = 0, deliverNum = 0, diffNum = minus(totalNum, deliverNum) } = order;
  const open: AmountItem = {
    title: t(billType === BillType.SALE ? 'notDeliveryNumber' : 'waitInStockNum'),
    num: inUnits(order.flag === -1 ? 0 : diffNum, stores.goodPropsStore.defUnit),
  };
  return {
    ...row,
    showData: [money, [num, open]],
    footerTags: [orderTag(billType, order.doneFlag), ...row.footerTags],
  };
}
