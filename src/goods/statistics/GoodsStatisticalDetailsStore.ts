import { action, computed, makeObservable, observable, override } from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
} from '../../components/list/ListBaseStore';
import { isListReadSkipped } from '../../components/list/listRead';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type General, Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { HIDDEN_COST } from '../../statistics/reportMoney';
import { bizTypeName } from '../../statistics/stock/movements';
import { GoodsApi } from '../GoodsApi';
import { ALL_SHOPS, dateFilterItem, daysOf, shopFilterItem } from './statisticalFilters';
import type { GoodsRecord, RecordCaption, RecordFigure, StatisticalRow } from './statisticalRows';
import {
  type GoodsStatisticalBarItemModel,
  StatisticalSubType,
  type StatisticalType,
} from './statisticalTypes';

export interface StatisticalExtInfo {
  tenantSpuId: number | string;
  /** The shop of the figure that was pressed; none for customers. */
  default: { shopId?: string };
  /** Its colour and size. */
  colorId?: number;
  sizeId?: number;
  /** What those are called. */
  vxCaption?: StatisticalRow['vxCaption'];
  compId?: number;
  customerName?: string;
}

type Column = [title: TextKey, width: number, value: (row: GoodsRecord) => unknown];

interface RecordLine extends GoodsStatisticalBarItemModel {
  orgData: GoodsRecord;
}

interface RecordList {
  title: TextKey;
  subType: StatisticalSubType;
  api: (params: ListParams) => Promise<ListResponse<GoodsRecord>>;
  columns: Column[];
}

const day = (field: 'proDate' | 'bizDate'): Column => [
  'date',
  60,
  (row) => DateUtl.monthAndDayStr(row[field]),
];

const spec: Column = [
  'colorAndSize',
  70,
  ({ vxCaption = {} }) => [vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' '),
];

const caption = (title: TextKey, field: RecordCaption, width = 70): Column => [
  title,
  width,
  ({ vxCaption }) => vxCaption?.[field],
];

const shown = (general: General, value: (row: GoodsRecord) => unknown) => (row: GoodsRecord) =>
  PermissionSvc.hasGeneralPermission(general) ? value(row) : HIDDEN_COST;

const sold = (field: RecordFigure): Column[] => [
  day('proDate'),
  spec,
  ['num', 70, (row) => row[field] || 0],
  caption('shop', 'shopId'),
  ['price', 70, ({ price = 0 }) => moneyText(price)],
  caption('customer', 'compId', 90),
];

const bought = (num: (row: GoodsRecord) => unknown): Column[] => [
  day('proDate'),
  spec,
  ['num', 70, num],
  caption('shop', 'shopId'),
  ['price', 70, shown(Generals.purprice, ({ price = 0 }) => moneyText(price))],
  ['provider', 90, shown(Generals.provider, ({ vxCaption }) => vxCaption?.compId)],
];

const moved = (from: RecordCaption, to: RecordCaption): Column[] => [
  day('proDate'),
  caption('fromShop', from),
  caption('toShop', to),
  ['num', 70, ({ num }) => num || 0],
];

const { INV, SALE, SALE_RETURN, PURCHASE, PURCHASE_RETURN } = StatisticalSubType;
const { CUSTOMER, TRANSFERS_OUT, TRANSFERS_IN } = StatisticalSubType;

/** The lists of each kind, the usual one first. */
const LISTS: Partial<Record<StatisticalType, RecordList[]>> = {
  inv: [
    {
      title: 'stock',
      subType: INV,
      api: GoodsApi.loadGoodsStatisticalInvFlow,
      columns: [
        day('bizDate'),
        spec,
        ['type', 70, bizTypeName],
        ['num', 70, ({ num }) => num || 0],
        caption('operatorTitle', 'ownerId'),
      ],
    },
  ],
  sale: [
    {
      title: 'sales',
      subType: SALE,
      api: GoodsApi.loadGoodsStatisticalSaleDetail,
      columns: sold('salesNum'),
    },
    {
      title: 'return',
      subType: SALE_RETURN,
      api: GoodsApi.loadGoodsStatisticalSaleBackDetail,
      columns: sold('backNum'),
    },
  ],
  purchase: [
    {
      title: 'purchase',
      subType: PURCHASE,
      api: GoodsApi.loadGoodsStatisticalPurDetail,
      columns: bought(({ purNum }) => purNum || 0),
    },
    {
      title: 'returnFac',
      subType: PURCHASE_RETURN,
      api: GoodsApi.loadGoodsStatisticalPurBackDetail,
      columns: bought(({ backNum }) => backNum),
    },
  ],
  customer: [
    {
      title: 'customer',
      subType: CUSTOMER,
      api: GoodsApi.loadGoodsStatisticalCustDetails,
      columns: [
        day('proDate'),
        ['billNo', 70, ({ billNo }) => billNo],
        ['num', 70, ({ totalNum }) => totalNum || 0],
        ['money', 70, ({ totalMoney = 0 }) => moneyText(totalMoney)],
        caption('shop', 'shopId'),
        caption('operatorTitle', 'ownerId'),
      ],
    },
  ],
  transfers: [
    {
      title: 'transfersOut',
      subType: TRANSFERS_OUT,
      api: GoodsApi.loadGoodsStatisticalMoveOutDetails,
      columns: moved('shopId', 'otherShopId'),
    },
    {
      title: 'transfersIn',
      subType: TRANSFERS_IN,
      api: GoodsApi.loadGoodsStatisticalMoveInDetails,
      columns: moved('otherShopId', 'shopId'),
    },
  ],
};

const textOf = (value: unknown) => String(value ?? '');

/** The records behind a figure of one goods. */
export class GoodsStatisticalDetailsStore extends ListBaseStore<GoodsRecord, RecordLine> {
  private readonly shop?: FilterBarModel;
  private readonly date = dateFilterItem();

  constructor(
    readonly type: StatisticalType,
    public subType: StatisticalSubType | undefined,
    readonly extInfo: StatisticalExtInfo,
  ) {
    super();
    this.shop = shopFilterItem();
    this.chooseFirstShop();
    makeObservable(this, {
      subType: observable,
      dataSource: override,
      list: computed,
      setSubType: action,
    });
  }

  /** The shop of the pressed figure is where the filter begins: all shops means all. */
  private chooseFirstShop() {
    const { shop, extInfo } = this;
    const first = shop?.dataSource.find(({ key }) => key === String(extInfo.default.shopId));
    if (!shop || !first) return;
    shop.currentSelectedKey = first.key;
    shop.displayName = first.displayName;
  }

  get filterDataSource(): FilterBarModel[] {
    return this.shop ? [this.shop, this.date] : [this.date];
  }

  get list(): RecordList | undefined {
    const lists = LISTS[this.type];
    return lists?.find(({ subType }) => subType === this.subType) ?? lists?.[0];
  }

  get navDataSource() {
    return (LISTS[this.type] ?? []).map(({ title, subType }) => ({ title: t(title), subType }));
  }

  /** Sales never stand under the heads of returns. */
  setSubType(subType: StatisticalSubType) {
    this.subType = subType;
    this.rowsByKey.clear();
  }

  get headerBarModel() {
    const columns = this.list?.columns ?? [];
    return { items: columns.map(([title, width]) => ({ value: t(title), width })) };
  }

  override get dataSource(): RecordLine[] {
    const columns = this.list?.columns;
    if (!columns) return [];
    const shown = [...this.rowsByKey.values()].filter((row) => this.isOfFigure(row));
    return shown.map((row, place) => ({
      key: String(place),
      orgData: row,
      items: columns.map(([, width, value]) => ({ value: textOf(value(row)), width })),
    }));
  }

  /** Some servers send the records of all colours and sizes, and only the names of these. */
  private isOfFigure(row: GoodsRecord) {
    const { extInfo } = this;
    if (extInfo.colorId === undefined) return true;
    return (['colorId', 'sizeId'] as const).every((field) =>
      row[field] === undefined
        ? textOf(row.vxCaption?.[field]) === textOf(extInfo.vxCaption?.[field])
        : row[field] === (extInfo[field] ?? 0),
    );
  }

  /** Pages follow until one is full of what is shown. */
  override async load(isRefresh: boolean, shownPages?: number): Promise<unknown> {
    const before = isRefresh ? 0 : this.dataSource.length;
    let read = await super.load(isRefresh, shownPages);
    const isShort = () => this.dataSource.length < before + this.pageSize;
    while (!isListReadSkipped(read) && !this.isNoMoreData && isShort()) {
      read = await super.load(false);
    }
    return read;
  }

  override formData(): ListParams {
    const { tenantSpuId, colorId, sizeId, compId, default: first } = this.extInfo;
    const shopId = this.shop ? this.shop.currentSelectedKey : first.shopId;
    return {
      jsonParam: {
        tenantSpuId,
        ...daysOf(this.date.currentSelectedDateRange),
        ...(compId !== undefined && { compId }),
        ...(colorId !== undefined && { colorId, sizeId }),
        ...(shopId && shopId !== ALL_SHOPS && { shopId }),
      },
    };
  }

  async executeRequest(params: ListParams) {
    if (!this.list) throw new Error(t('notImplemented'));
    return this.list.api(params);
  }
}
