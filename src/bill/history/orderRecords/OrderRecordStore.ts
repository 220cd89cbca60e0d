import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { minus } from '../../../core/numbers/DecimalMath';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import { HIDDEN } from '../../../core/texts/hidden';
import { type TextKey, t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillType } from '../../BillType';
import type { SumBarItem } from '../BillHistoryFooterBar';
import type { BillHistoryRow } from '../BillHistoryRow';
import { BillQueryApi } from '../BillQueryApi';
import type { OrderRow } from '../BillRow';
import { FilterConfig } from '../filter/FilterConfig';
import { EVERY_STATE, HistoryListStore } from '../HistoryListStore';
import { sortItems } from '../SortItem';
import { OPEN_ORDERS } from './orderStates';
import { orderToShow } from './orderToShow';

/** The sums that tell how orders were paid. */
const PAID: [key: string, title: TextKey][] = [
  ['pay1', 'cash'],
  ['pay2', 'useBankCard'],
  ['pay5', 'alipay'],
  ['pay6', 'wechat'],
];
/** These nobody has whose shop takes no scan payments, unless one of them was used all the same. */
const WALLETS = ['pay5', 'pay6'];

/** What customers ordered, and how much of it they have got. */
export class OrderRecordStore extends HistoryListStore<BillHistoryRow, OrderRow> {
  constructor() {
    super(
      sortItems(
        ['billNo', 'billNo'],
        ['totalMoney', 'orderGoodsMoney'],
        ['payMoney', 'orderDeposit'],
        ['totalNum', 'orderGoodsNum'],
      ),
    );
  }

  /** What is still to be handed out, whenever it was ordered. */
  protected override get waiting() {
    return { doneFlagIn: OPEN_ORDERS };
  }

  protected get allFilters() {
    return FilterConfig.sale_order();
  }

  override requestParams(): ListParams {
    return { flag: 1, ...super.requestParams() };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { billNo, flag: EVERY_STATE };
  }

  executeRequest(params: ListParams): Promise<ListResponse<OrderRow>> {
    return BillQueryApi.loadMallOrders(params);
  }

  override get dataSource() {
    return Array.from(this.rowsByKey.values(), (order) =>
      orderToShow(BillType.SALE, order, this.searchToken),
    );
  }

  get sumBarDataSource(): SumBarItem[] {
    const { totalNum = 0, deliverNum = 0, totalMoney = 0, ...paid } = this.sumInfo;
    const isOpen = stores.commonStore.hasPermission(Features.homePage.saleSum);
    const num = (value: number) => ({
      value: isOpen ? value : HIDDEN,
      unit: stores.goodPropsStore.defUnit,
    });
    const money = (value = 0) => ({ value: isOpen ? moneyText(value) : HIDDEN });
    const { scanPayClosed } = stores.commonStore;
    const ways = PAID.filter(
      ([key]) => !scanPayClosed || !WALLETS.includes(key) || Number(paid[key]),
    );
    return [
      { key: 'totalNum', title: t('orderGoodsNum'), ...num(totalNum), showDetails: true },
      {
        key: 'unDeliveryNum',
        title: t('notDeliveryNumber'),
        showDetails: true,
        ...num(minus(totalNum, deliverNum)),
      },
      { key: 'totalMoney', title: t('orderGoodsMoney'), ...money(totalMoney) },
      ...ways.map(([key, title]) => ({ key, title: t(title), ...money(paid[key]) })),
    ];
  }
}
