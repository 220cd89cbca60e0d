import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { TextKey } from '../../core/texts/i18n';
import type { ProfitFigure, ProfitRow, ProfitSubject } from '../reportRows';
import { StatisticsApi } from '../StatisticsApi';
import { DateChooseMode as QueryDateMode } from '../statisticsConstants';

export { QueryDateMode };

/** By what the profit statistics are grouped. */
export enum QueryBusType {
  goods = 'goods',
  bill = 'bill',
  cust = 'cust',
  staff = 'staff',
  shop = 'shop',
  supp = 'supp',
  brand = 'brand',
}

interface Group {
  title: TextKey;
  /** The same as the sums' request calls it. */
  groupType: string;
  fetch: typeof StatisticsApi.fetchProfitBySku;
  rowKey: ProfitSubject;
  isSeen?: () => boolean;
}

const filter = (key: string) => () => PermissionSvc.filterHandler(key);

export const PROFIT_GROUPS: Record<QueryBusType, Group> = {
  [QueryBusType.goods]: {
    title: 'goods',
    groupType: 'spu',
    fetch: StatisticsApi.fetchProfitBySku,
    rowKey: 'tenantSpuId',
  },
  [QueryBusType.bill]: {
    title: 'saleTitle',
    groupType: 'bill',
    fetch: StatisticsApi.fetchProfitByBill,
    rowKey: 'billId',
  },
  [QueryBusType.cust]: {
    title: 'customer',
    groupType: 'cust',
    fetch: StatisticsApi.fetchProfitByCustomer,
    rowKey: 'compId',
    isSeen: () => PermissionSvc.hasGeneralPermission(Generals.custProfit),
  },
  [QueryBusType.staff]: {
    title: 'staff',
    groupType: 'seller',
    fetch: StatisticsApi.fetchProfitByStaff,
    rowKey: 'ownerId',
  },
  [QueryBusType.shop]: {
    title: 'shop',
    groupType: 'shop',
    fetch: StatisticsApi.fetchProfitByShop,
    rowKey: 'shopId',
    isSeen: filter('shopId'),
  },
  [QueryBusType.supp]: {
    title: 'provider',
    groupType: 'supp',
    fetch: StatisticsApi.fetchProfitBySupplier,
    rowKey: 'suppId',
    isSeen: filter('suppId'),
  },
  [QueryBusType.brand]: {
    title: 'brand',
    groupType: 'brand',
    fetch: StatisticsApi.fetchProfitByBrand,
    rowKey: 'brandId',
    isSeen: filter('brandId'),
  },
};

/** The groupings that the user may see. */
export const seenGroups = () =>
  Object.values(QueryBusType).filter((type) => PROFIT_GROUPS[type].isSeen?.() ?? true);

/** The figures of each row, in the order of the columns. */
export const PROFIT_COLUMNS: { key: ProfitFigure; title: TextKey }[] = [
  { key: 'money', title: 'salesSum' },
  { key: 'num', title: 'salesPieces' },
  { key: 'costMoney', title: 'totalPurprice' },
  { key: 'profit', title: 'sales_profit' },
  { key: 'grossProfitMargin', title: 'salesProfitRate' },
  { key: 'totalFavorMoney', title: 'discountSum' },
];

/** The name of a row that isn't about goods, bills, customers or staff. */
export const nameOfRow = (type: QueryBusType, row: ProfitRow) =>
  row.vxCaption?.[PROFIT_GROUPS[type].rowKey] ?? '';
