import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import type { BillResult } from '../editor/BillResult';
import { OrderShowcasePosterView } from './OrderShowcasePosterView';

type Sale = Pick<BillResult, 'totalMoney' | 'totalNum' | 'customer' | 'createdDate'>;

/** Only a paid sale is something to show; hidden amounts are no numbers. */
export const canShowcase = ({ isOrder, isReturn, totalMoney, totalSum }: BillResult) =>
  !isOrder && !isReturn && Number(totalMoney) > 0 && Number(totalSum) > 0;

/** Shows a sale of the current shop as a poster. */
export async function showcaseOrder(sale: Sale, trackFrom: string) {
  const { shopManageStore } = stores;
  const { shopId, detail } = shopManageStore;
  try {
    // The store may hold another shop, which somebody looked at.
    const shop =
      Number(detail.id) === Number(shopId)
        ? detail
        : await withLoading(() => shopManageStore.loadCurrentShopInfo(shopId));
    const { dealTime, ymd } = DateUtl.posterDealTime(sale.createdDate);
    OrderShowcasePosterView.show({
      shopName: shop.name,
      amount: Number(sale.totalMoney),
      itemCount: Number(sale.totalNum) || 0,
      customerName: sale.customer === HIDDEN ? '' : sale.customer,
      dealTime,
      dateStr: ymd,
      shopAddress: shop.address,
      trackFrom,
    });
  } catch (error) {
    showError(error);
  }
}
