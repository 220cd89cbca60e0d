/*
 * Turns the rows of an answer into the heads and the grouped cells that the screen draws. headOf
 * and groupsOf get the same scope and rows and must agree on the order and width of the columns,
 * since a cell belongs to its head by place alone. Cells can carry a target: the screen of
 * records, with the parameters that narrow it to their number. Nothing is kept between calls, but
 * rights and the names of the specs are read from outside at each one.
 */
import { seenCustomer } from '../../core/rights/seenCustomer';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { HIDDEN_COST } from '../../statistics/reportMoney';
import { seesOtherStock } from '../../statistics/stock/stockFilters';
import type { StatisticalRow } from './statisticalRows';
import {
  type GoodsStatisticalItemModel,
  type StatisticalCell,
  StatisticalSubType,
  type StatisticalTarget,
  StatisticalType,
} from './statisticalTypes';

const DETAILS = 'GoodsStatisticalDetailsScreen';

/**
 * Null and undefined become an empty text, while 0 stays "0". Without a target the cell leads
 * nowhere.
 */
const cell = (value: unknown, width: number, target: StatisticalTarget = {}): StatisticalCell => ({
  value: String(value ?? ''),
  width,
  ...target,
});

/**
 * A missing number counts as 0, but undefined money means that it is hidden: 3 pieces without
 * money give "3/" followed by HIDDEN_COST.
 */
const pair = (num: unknown, money: unknown) =>
  `${num ?? 0}/${money === undefined ? HIDDEN_COST : moneyText(Number(money))}`;

interface Column {
  title: string;
  width: number;
  value: (row: StatisticalRow) => unknown;
  /** The records behind the number; what is still open has none. */
  subType?: StatisticalSubType;
}

type ByColor = 'inv' | 'sale' | 'purchase';

/**
 * Built at each call, so the texts and the right to see costs are those of the moment, not of when
 * the module was loaded.
 */
const columnsOf = (type: ByColor): Column[] => {
  const { INV, SALE, SALE_RETURN, PURCHASE, PURCHASE_RETURN } = StatisticalSubType;
  const lists: Record<ByColor, Column[]> = {
    inv: [
      { title: t('stock'), width: 50, subType: INV, value: ({ stockNum }) => stockNum },
      { title: t('waitInStock'), width: 70, value: ({ puringNum }) => puringNum },
      { title: t('waitDelivery'), width: 70, value: ({ orderNum }) => orderNum },
    ],
    sale: [
      {
        title: `${t('saleNum')}/${t('saleMoney')}`,
        width: 100,
        subType: SALE,
        value: ({ salesNum, salesMoney }) => pair(salesNum, salesMoney),
      },
      {
        title: `${t('returnno')}/${t('returnGoodsMoney')}`,
        width: 100,
        subType: SALE_RETURN,
        value: ({ backNum, backMoney }) => pair(backNum, backMoney),
      },
    ],
    purchase: [
      {
        title: `${t('inGoods')}/${t('inGoodsMoney')}`,
        width: 100,
        subType: PURCHASE,
        // Who does not see costs still sees the pieces; the undefined makes pair() hide the money
        // alone.
        value: ({ purNum, purMoney }) => pair(purNum, seesCosts() ? purMoney : undefined),
      },
      {
        title: `${t('returnFacNum')}/${t('returnFacMoney')}`,
        width: 100,
        subType: PURCHASE_RETURN,
        value: ({ backNum, backMoney }) => pair(backNum, seesCosts() ? backMoney : undefined),
      },
    ],
  };
  return lists[type];
};

/**
 * Narrows the type to the three lists that columnsOf knows.
 */
const isByColor = (type: StatisticalType): type is ByColor =>
  ['inv', 'sale', 'purchase'].includes(type);

export interface ListScope {
  type: StatisticalType;
  tenantSpuId: number | string;
  /** "-1" for all shops. */
  shopId: string;
  /** Sizes stand beside each other, in the heads. */
  sizesInHead: boolean;
  transferType: 'out' | 'in';
}

const NONE = '-';

/**
 * Groups stand in the order of their first rows, and rows keep their order within them: colours 2,
 * 1, 2 give "2" with two rows, then "1" with one. No group is empty, so callers may read its first
 * row.
 */
function grouped(rows: readonly StatisticalRow[], keyOf: (row: StatisticalRow) => unknown) {
  const groups = new Map<string, StatisticalRow[]>();
  for (const row of rows) {
    const key = String(keyOf(row));
    groups.set(key, [...(groups.get(key) ?? []), row]);
  }
  return [...groups];
}

/** The sizes that occur, in the order in which they first do. */
const sizesIn = (rows: readonly StatisticalRow[]) =>
  new Map(rows.map(({ sizeId, vxCaption }) => [sizeId, vxCaption?.sizeId || NONE]));

/** The heads of the list's columns; the first one is about what its groups are called. */
export function headOf(scope: ListScope, rows: readonly StatisticalRow[]) {
  const { type } = scope;
  const { spec1, spec2 } = stores.commonStore;
  // Has to come before the test by colour, which holds for stock too and would give the heads of
  // the other layout.
  if (type === StatisticalType.INV && scope.sizesInHead) {
    const sizes = [...sizesIn(rows).values()].map((name) => cell(name, 50));
    return { title: spec1.name, items: sizes };
  }
  if (isByColor(type)) {
    const columns = columnsOf(type).map(({ title, width }) => cell(title, width));
    // The first head, 50 wide, stands over the size that begins each row of colorGroups.
    return { title: spec1.name, items: [cell(spec2.name, 50), ...columns] };
  }
  // A sortKey goes into the request as it is, for instance "totalNum desc", so it must be a field
  // that the server can sort by.
  if (type === StatisticalType.CUSTOMER) {
    return {
      items: [
        cell(t('cusName'), 100),
        { ...cell(t('saleNum'), 100), sortKey: 'totalNum' },
        { ...cell(t('buyTimes'), 100), sortKey: 'buyCnt' },
      ],
    };
  }
  const profits = [t('goodsSalePrice'), t('num'), t('sales_profit')].map((title) =>
    cell(title, 100),
  );
  // Transfers have no heads, and the screen then leaves out the whole bar.
  return { items: type === StatisticalType.PROFITS ? profits : [] };
}

/** What a press opens: the records of the very goods, colour and size, shop by shop. */
const recordsOf = (
  { type, tenantSpuId, shopId }: ListScope,
  subType: StatisticalSubType,
  more: Pick<StatisticalRow, 'colorId' | 'sizeId' | 'vxCaption'> = {},
): StatisticalTarget => ({
  target: DETAILS,
  routerParams: { type, subType, extInfo: { tenantSpuId, default: { shopId }, ...more } },
});

function colorGroups(scope: ListScope, type: ByColor, rows: readonly StatisticalRow[]) {
  // Taken from the rows of all colours, as in headOf, so that cells and heads line up. If sizes 1,
  // 2 and 3 occur and a colour has only 1 and 3, its second cell is a dash.
  const sizes = [...sizesIn(rows).keys()];
  return grouped(rows, ({ colorId }) => colorId).map(([key, own]): GoodsStatisticalItemModel => {
    const title = own[0].vxCaption?.colorId || NONE;
    const target = ({ colorId, sizeId, vxCaption }: StatisticalRow, subType: StatisticalSubType) =>
      recordsOf(scope, subType, { colorId, sizeId, vxCaption });
    if (type === 'inv' && scope.sizesInHead) {
      const items = sizes.map((sizeId) => {
        const row = own.find((each) => each.sizeId === sizeId);
        // A stock of 0 is drawn as 0; the dash is for a size that the colour lacks, and that cell
        // leads nowhere.
        return cell(row?.stockNum ?? NONE, 50, row && target(row, StatisticalSubType.INV));
      });
      return { key, title, items: [{ key, items }] };
    }
    const items = own.map((row) => ({
      key: String(row.sizeId),
      items: [
        cell(row.vxCaption?.sizeId || NONE, 50),
        ...columnsOf(type).map(({ width, value, subType }) =>
          cell(value(row), width, subType && target(row, subType)),
        ),
      ],
    }));
    return { key, title, items };
  });
}

function customerGroup(scope: ListScope, { compId, vxCaption, totalNum, buyCnt }: StatisticalRow) {
  const { tenantSpuId } = scope;
  const customerName = seenCustomer(vxCaption?.compId);
  const items = [customerName, totalNum, buyCnt].map((value) => cell(value, 100));
  // No shop is preset here, unlike in recordsOf; the records are narrowed by the customer instead.
  const extInfo = { tenantSpuId, compId, default: {}, customerName };
  const routerParams = { type: scope.type, extInfo };
  // The target belongs to the whole row, where the lists by colour give one to single cells.
  return { key: String(compId), items: [{ key: '', items, target: DETAILS, routerParams }] };
}

const OUT = 1;
const IN = 2;

function transferGroups(scope: ListScope, rows: readonly StatisticalRow[]) {
  const isOut = scope.transferType === 'out';
  const { TRANSFERS_OUT, TRANSFERS_IN } = StatisticalSubType;
  // A transfer has two ends. Sent from shop 11 to 12, the group's title opens what went out of 11,
  // and the cell of shop 12 opens what came in there.
  const [own, other] = isOut ? [TRANSFERS_OUT, TRANSFERS_IN] : [TRANSFERS_IN, TRANSFERS_OUT];
  // The answer holds both directions, so the rows are picked here. Ids are compared as text,
  // because the scope holds the shop as text.
  const shown = rows.filter(
    ({ inOutType, shopId }) =>
      Number(inOutType) === (isOut ? OUT : IN) &&
      (scope.shopId === '-1' || String(shopId) === scope.shopId),
  );
  return grouped(shown, ({ shopId }) => shopId).map(
    ([key, moved]): GoodsStatisticalItemModel => ({
      key,
      title: moved[0].vxCaption?.shopId,
      ...recordsOf({ ...scope, shopId: key }, own),
      items: moved.map(({ otherShopId, moveNum, vxCaption }) => {
        // Who sees only the own shop would read its records under the other's name.
        const there = seesOtherStock()
          ? recordsOf({ ...scope, shopId: String(otherShopId) }, other)
          : {};
        return {
          key: String(otherShopId),
          items: [cell(vxCaption?.otherShopId, 150, there), cell(moveNum, 150)],
        };
      }),
    }),
  );
}

/** The rows of a list as they are drawn. */
export function groupsOf(
  scope: ListScope,
  rows: readonly StatisticalRow[],
): GoodsStatisticalItemModel[] {
  const { type } = scope;
  if (isByColor(type)) return colorGroups(scope, type, rows);
  if (type === StatisticalType.CUSTOMER) return rows.map((row) => customerGroup(scope, row));
  if (type === StatisticalType.TRANSFERS) return transferGroups(scope, rows);
  // What is left are the profits. Their rows have nothing that tells them apart, so the place is
  // the key. A missing price or profit counts as 0, while a missing number stays blank.
  return rows.map(({ price = 0, totalNum, profit = 0 }, place) => {
    const items = [moneyText(price), totalNum, moneyText(profit)].map((value) => cell(value, 100));
    return { key: String(place), items: [{ key: '', items }] };
  });
}
