/*
 * Loads the saved sales or purchases of a history list and prepares them as rows, sections by day
 * and a sum bar. Tables per bill type hold the request, filters and sorts, so one class serves
 * both, and a part narrows sales to one source. requestParams lays the conditions of the base
 * class over the defaults set here, executeRequest sends them, and dataSource builds the display
 * rows from the raw ones in rowsByKey. moneyParts asks the server anew and splits the sum by where
 * the money went.
 */
import { computed, makeObservable } from 'mobx';
import type { ListParams, ListResponse } from '../../components/list/ListBaseStore';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { BillRecordType } from '../BillRecordType';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { SumBarItem } from './BillHistoryFooterBar';
import type { BillHistoryRow } from './BillHistoryRow';
import { type BillListParams, BillQueryApi } from './BillQueryApi';
import type { BillRow } from './BillRow';
import { billsByDay } from './billsByDay';
import { dealOriginalBillToShow } from './dealOriginalBillToShow';
import { FilterConfig } from './filter/FilterConfig';
import { EVERY_STATE, HistoryListStore, seesOwnSalesOnly } from './HistoryListStore';
import { sortItems } from './SortItem';

const { RetailStoreBill, SaleReturnBill } = BillRecordType;

/** Collections are no sales, though they lie among them. */
const SALE_SOURCES = '1,2,12,13,5,15,9,17';
/**
 * Retail store bills have a list of their own, so the ordinary list of sales goes without them.
 * This one takes them in.
 */
const EVERY_SALE = `${SALE_SOURCES},${RetailStoreBill}`;

/** Sales that have a list of their own, by where they came from. */
const parts = {
  [BillSubType.LINK]: { sources: String(RetailStoreBill), filters: FilterConfig.link },
  [BillSubType.SALE_RETURN]: { sources: String(SaleReturnBill), filters: FilterConfig.sale_return },
};

/**
 * Its keys also make up HistoryBillType, so an entry added here widens that type by itself.
 */
const kinds = {
  [BillType.SALE]: {
    request: BillQueryApi.loadBill,
    filters: FilterConfig.sale,
    // A function, so that the items are built when a store is made and not when the module loads.
    sorts: () =>
      sortItems(
        ['proDate', 'default'],
        ['totalNum', 'salesNum'],
        ['totalMoney', 'shouldReceiveMoney'],
        ['payMoney', 'actualReceiveMoney'],
        ['billNo', 'billNo'],
        ['compId', 'byCustomer'],
      ),
  },
  [BillType.PURCHASE]: {
    request: BillQueryApi.loadOrderBill,
    filters: FilterConfig.purchase,
    sorts: () =>
      sortItems(
        ['proDate', 'default'],
        ['totalNum', 'getGoodsNum'],
        ['totalMoney', 'shouldPayingMoney'],
        ['payMoney', 'actualPayingMoney'],
        ['billNo', 'billNo'],
        ['compId', 'byProvider'],
      ),
  },
} as const;

export type HistoryBillType = keyof typeof kinds;

/** The saved bills of a kind. */
export class BillHistoryStore extends HistoryListStore<BillHistoryRow, BillRow> {
  /**
   * Give a part with SALE only: allFilters heeds it for either type, but requestParams sends its
   * sources for sales alone.
   */
  constructor(
    readonly billType: HistoryBillType,
    private readonly part?: keyof typeof parts,
  ) {
    // Reads the parameter and not the field, as this can't be used before super has returned.
    super(kinds[billType].sorts());
    makeObservable(this, { sections: computed });
  }

  private get isSale() {
    return this.billType === BillType.SALE;
  }

  protected get allFilters() {
    return this.part ? parts[this.part].filters() : kinds[this.billType].filters();
  }

  /**
   * A part goes first, so it keeps to its own source even among buy records.
   */
  private get sources() {
    if (this.part) return parts[this.part].sources;
    // What one customer bought stands together, whatever way it went.
    return this.isFromBuyRecords ? EVERY_SALE : SALE_SOURCES;
  }

  /**
   * Keys not named here are left to the base class. compId is the customer in sales and the
   * supplier in purchases, where it takes a right. The owner is withheld just in sales, from those
   * who see none but their own.
   */
  protected override isOffered(key: string) {
    const { commonStore } = stores;
    switch (key) {
      case 'compId':
        return this.isSale || commonStore.hasGeneralPermission(Generals.provider);
      case 'ownerId':
        return !this.isSale || !seesOwnSalesOnly();
      case 'verifyFlag':
        return stores.commonStore.keepsDebtApart;
      case 'onlinePayFlagIn':
      case 'onlinePay':
        return Boolean(commonStore.onlinePay.isOpen);
      default:
        return super.isOffered(key);
    }
  }

  override requestParams(): ListParams {
    // Later entries win, so flag and srcTypeIn are mere defaults that the base class may replace.
    // Spread first, its conditions would lose to them, and a search for cancelled bills would be
    // held to flag 1.
    return {
      flag: 1,
      ...(this.isSale && { srcTypeIn: this.sources }),
      ...super.requestParams(),
    };
  }

  protected override billNoCondition(billNo: string): ListParams {
    // A number already points to its bill, so state and source must not narrow the search. A
    // cancelled sale or one from the retail store is found too, even from the list of a part.
    return { billNo, flag: EVERY_STATE, ...(this.isSale && { srcTypeIn: EVERY_SALE }) };
  }

  executeRequest(params: BillListParams): Promise<ListResponse<BillRow>> {
    return kinds[this.billType].request(params);
  }

  override get dataSource(): BillHistoryRow[] {
    // Works on the raw rows in the order in which rowsByKey holds them. The search text goes along
    // so that a row can tell what matched.
    return Array.from(this.rowsByKey.values(), (main) =>
      dealOriginalBillToShow(this.billType, main, this.searchToken),
    );
  }

  /** Where the sum of the list went: into accounts, and what of it went into none. */
  async moneyParts() {
    // Taken once for both requests, so that accounts and sum answer to the same conditions.
    const jsonParam = this.requestParams();
    // One row is enough, as nothing but the sum that comes with the page is read.
    const first = { wrapper: true, pageNo: 1, pageSize: 1 };
    // The sum is asked for again: another till may have sold something since.
    const [{ data }, list] = await Promise.all([
      BillQueryApi.loadBillSum({ jsonParam }),
      this.executeRequest({ ...first, jsonParam }),
    ]);
    const accounts = data?.rows ?? [];
    // verified is negative where older debt was settled. A sum of 200, a verified of -60 and 160
    // paid into accounts leave 200 + 60 - 160 = 100 unpaid.
    const { totalMoney, verified = 0 } = list.data?.sum ?? {};
    const paidIn = plus(0, ...accounts.map(({ money }) => money));
    // Not every server says what a list comes to.
    const rest = totalMoney === undefined ? 0 : minus(totalMoney, verified, paidIn);
    const others = [
      { title: t('notPaidThen'), money: rest },
      // The sum has them in the bills that left them open.
      { title: t('includedEarlierBills'), money: verified },
    ];
    // Amounts of 0 are dropped, so a list paid in full has no others. The accounts pass as they
    // came.
    return { accounts, others: others.filter(({ money }) => money) };
  }

  get sections() {
    return billsByDay(this);
  }

  get maySeeMoney() {
    // Sales take one right. Purchases take two, since their sum would also tell something about
    // purchase prices.
    const { commonStore } = stores;
    if (this.isSale) return commonStore.hasPermission(Features.homePage.saleSum);
    return (
      commonStore.hasPermission(Features.homePage.purchaseSum) &&
      commonStore.hasGeneralPermission(Generals.purprice)
    );
  }

  get sumBarDataSource(): SumBarItem[] {
    // Not every server says how many of those on the list count.
    const { billNum = this.total, totalNum = 0, totalMoney = 0 } = this.sumInfo;
    // Without the right the money item keeps its place but shows HIDDEN and offers no details,
    // which would give the amounts away.
    return [
      { key: 'count', title: t('billCount'), value: billNum, unit: t('bill') },
      { key: 'totalNum', title: t('num'), value: totalNum, unit: stores.goodPropsStore.defUnit },
      {
        key: 'totalMoney',
        title: t(this.isSale ? 'dueShort' : 'duePayShort'),
        value: this.maySeeMoney ? moneyText(totalMoney) : HIDDEN,
        // Cancelled ones have brought nothing.
        showDetails: this.isSale && this.maySeeMoney && this.filterInForce.flag !== -1,
      },
    ];
  }
}
