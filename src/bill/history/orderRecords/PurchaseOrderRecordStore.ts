import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { Features } from '../../../core/rights/Features';
import { Generals } from '../../../core/rights/Generals';
import { stores } from '../../../core/stores';
import { HIDDEN } from '../../../core/texts/hidden';
import { t } from '../../../core/texts/i18n';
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

/** What the shop ordered from its suppliers, and how much of it has come. */
export class PurchaseOrderRecordStore extends HistoryListStore<BillHistoryRow, OrderRow> {
  constructor() {
    super(
      sortItems(
        ['proDate', 'default'],
        ['billNo', 'billNo'],
        ['totalMoney', 'orderGoodsMoney'],
        ['payMoney', 'orderDeposit'],
        ['totalNum', 'orderGoodsNum'],
      ),
    );
  }

  /** What is still to come, whenever it was ordered. */
  protected override get waiting() {
    return { doneFlag: OPEN_ORDERS };
  }

  protected get allFilters() {
    return FilterConfig.purchase_order();
  }

  protected override isOffered(key: string) {
    const { commonStore } = stores;
    return key === 'compId'
      ? commonStore.hasGeneralPermission(Generals.provider)
      : super.isOffered(key);
  }

  override requestParams(): ListParams {
    return { flag: 1, ...super.requestParams() };
  }

  protected override billNoCondition(billNo: string): ListParams {
    return { billNo, flag: EVERY_STATE };
  }

  executeRequest(params: ListParams): Promise<ListResponse<OrderRow>> {
    return BillQueryApi.loadPurOrderBills(params);
  }

  override get dataSource() {
    return Array.from(this.rowsByKey.values(), (order) =>
      orderToShow(BillType.PURCHASE, order, this.searchToken),
    );
  }

  get sumBarDataSource(): SumBarItem[] {
    const { totalNum = 0, diffNum = 0, totalMoney = 0, payMoney = 0 } = this.sumInfo;
    const { commonStore, goodPropsStore } = stores;
    const isOpen = commonStore.hasPermission(Features.homePage.purchaseSum);
    const seesMoney = isOpen && commonStore.hasGeneralPermission(Generals.purprice);
    const num = (value: number) => ({
      value: isOpen ? value : HIDDEN,
      unit: goodPropsStore.defUnit,
    });
    const money = (value: number) => ({ value: seesMoney ? moneyText(value) : HIDDEN });
    return [
      { key: 'totalNum', title: t('orderGoodsNum'), ...num(totalNum) },
      { key: 'diffNum', title: t('waitInStockNum'), ...num(diffNum) },
      { key: 'totalMoney', title: t('shouldPaying'), ...money(totalMoney) },
      ...(payMoney ? [{ key: 'payMoney', title: t('orderDeposit'), ...money(payMoney) }] : []),
    ];
  }
}
