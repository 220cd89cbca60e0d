import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { plus } from '../../core/numbers/DecimalMath';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { figureText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { goodsFilterParams } from '../../goods/filter/goodsFilterParams';
import { AnalyseBaseStore } from '../AnalyseBaseStore';
import { costText, reportMoney } from '../reportMoney';
import type { ProfitFigure, ProfitRow } from '../reportRows';
import type { OperatingPart, OperatingProfitSum, ProfitSum } from '../StatisticsApi';
import { StatisticsApi } from '../StatisticsApi';
import { marginText } from './profitDimensions';
import { PROFIT_GROUPS, QueryBusType, QueryDateMode } from './profitGroups';

const PAGE_SIZE = 50;

/** What sales brought, ranked and added up, and what the business kept of all its income. */
export class ProfitStatStore extends AnalyseBaseStore<ProfitRow> {
  queryBusType = QueryBusType.goods;
  orderBy: ProfitFigure = 'profit';
  isDesc = true;
  searchToken = '';
  filterParams: ListParams = {};
  /** 0 for what sales brought, 1 for what was kept. */
  profitTypeIndex = 0;
  /** 0 for income, 1 for expenses. */
  operatingProfitTypeIndex = 0;
  private sums?: { scope: string; data: ProfitSum } = undefined;
  private operating?: { scope: string; data: OperatingProfitSum } = undefined;
  private readonly sumReads = new NewestRequest();
  private readonly operatingReads = new NewestRequest();

  constructor() {
    super();
    this.pages.pageSize = PAGE_SIZE;
    makeObservable<this, 'sums' | 'operating'>(this, {
      queryBusType: observable,
      orderBy: observable,
      isDesc: observable,
      searchToken: observable,
      filterParams: observableRef,
      profitTypeIndex: observable,
      operatingProfitTypeIndex: observable,
      sums: observableRef,
      operating: observableRef,
      filterDataSource: computed,
      setQueryBusType: action,
      setOrderBy: action,
      setSearchToken: action,
      setFilter: action,
      setProfitType: action,
      setOperatingProfitType: action,
    });
  }

  get rowKey() {
    return PROFIT_GROUPS[this.queryBusType].rowKey;
  }

  get profitTypeTabs() {
    const titles: TextKey[] = ['gross_profit', 'operating_profit'];
    return titles.map((title, key) => ({ key, item: { title: t(title) } }));
  }

  setQueryBusType(type: QueryBusType) {
    this.queryBusType = type;
    this.searchToken = '';
  }

  /** The same column again turns the order round. */
  setOrderBy(key: ProfitFigure) {
    this.isDesc = this.orderBy !== key || !this.isDesc;
    this.orderBy = key;
  }

  setSearchToken(text: string) {
    this.searchToken = text;
  }

  setFilter(values: ListParams) {
    this.filterParams = goodsFilterParams(values);
  }

  setProfitType(index: number) {
    this.profitTypeIndex = index;
  }

  setOperatingProfitType(index: number) {
    this.operatingProfitTypeIndex = index;
  }

  private get searchParam() {
    return this.searchToken ? { searchToken: this.searchToken } : {};
  }

  /** Everything on which rows and sums depend. */
  override get scope() {
    return JSON.stringify([this.queryBusType, this.searchToken, this.filterParams, this.jsonParam]);
  }

  /** The sums of what is ranked; none while others are on their way. */
  get sumData(): ProfitSum | undefined {
    return this.sums?.scope === this.scope ? this.sums.data : undefined;
  }

  get operatingProfitData(): OperatingProfitSum | undefined {
    return this.operating?.scope === this.operatingScope ? this.operating.data : undefined;
  }

  private get operatingScope() {
    return JSON.stringify([this.dateMode, this.jsonParam]);
  }

  /** Loads what the open tab shows. */
  override reload(): Promise<unknown> {
    if (this.profitTypeIndex) return this.loadOperatingSumData();
    return Promise.all([super.reload(), this.loadSumData()]);
  }

  loadSumData() {
    return loadInBackground(() => {
      const { scope } = this;
      const form = {
        groupType: PROFIT_GROUPS[this.queryBusType].groupType,
        ...this.jsonParam,
        ...this.searchParam,
        ...this.filterParams,
      };
      return this.sumReads.apply(StatisticsApi.fetchProfitSum(form), ({ data }) => {
        this.sums = { scope, data };
      });
    });
  }

  loadOperatingSumData() {
    const { operatingScope: scope, dateMode } = this;
    const isAnyDays = dateMode === QueryDateMode.other;
    const request = StatisticsApi.fetchOperatingProfit({
      jsonParam: isAnyDays
        ? this.jsonParam
        : { ...this.getCommonJsonParam(), timeKind: dateMode + 1, now: this.startDate },
      searchCount: 0,
      searchSum: 0,
    });
    return this.operatingReads.apply(request, ({ data }) => {
      this.operating = { scope, data };
    });
  }

  request({ jsonParam: _own, ...params }: ListParams) {
    return PROFIT_GROUPS[this.queryBusType].fetch({
      ...params,
      jsonParam: {
        ...this.getCommonJsonParam(),
        proDateGte: this.startDate,
        proDateLte: this.endDate,
        searchList: 1,
        searchSum: 0,
        searchCount: 1,
        ...this.searchParam,
        ...this.filterParams,
      },
      orderBy: this.orderBy,
      orderByDesc: this.isDesc,
    });
  }

  canSortBy(key: ProfitFigure) {
    return key !== 'costMoney' || seesCosts();
  }

  cellText(row: ProfitRow, key: ProfitFigure) {
    if (key === 'costMoney') return costText(row[key] ?? 0);
    if (key === 'grossProfitMargin') return marginText(row[key], row.profit);
    if (key === 'num') return figureText(row.num ?? 0);
    return reportMoney(row[key]);
  }

  get sumItems() {
    const { sumData } = this;
    const item = (
      key: 'money' | 'costMoney' | 'withoutCostNum' | 'profit' | 'grossProfitMargin',
      title: TextKey,
      text: (figure?: number) => string,
    ) => ({
      key,
      name: t(title),
      value: sumData ? text(sumData[key]) : '--',
    });
    return [
      item('money', 'saleTotalMoney', reportMoney),
      item('costMoney', 'totalPurprice', (cost = 0) => costText(cost)),
      ...(sumData?.withoutCostNum ? [item('withoutCostNum', 'soldWithoutCost', figureText)] : []),
      ...this.favorItems,
      item('profit', 'totalProfitTitle', reportMoney),
      item('grossProfitMargin', 'totalProfitTitleScale', (margin) =>
        marginText(margin, sumData?.profit),
      ),
    ];
  }

  /** What was taken off whole bills: nobody knows how much of it fell to goods that were searched for. */
  private get favorItems() {
    const { sumData } = this;
    if (sumData?.scoreDedu === undefined) return [];
    const { scoreDedu, actMoney = 0, coupMoney = 0, faverMoney, giftPayMoney } = sumData;
    // What took nothing off would only push the rows down.
    const item = (name: TextKey, money = 0) =>
      money ? [{ key: name, name: t(name), value: reportMoney(money) }] : [];
    return [
      ...item('scoreExchange', scoreDedu),
      ...item('offersAndCoupons', plus(actMoney, coupMoney)),
      ...item('eraseMoney', faverMoney),
      ...(sumData.showGiftPay ? item('storedGiftDeduction', giftPayMoney) : []),
    ];
  }

  /** The parts of what came in, or of what went out. */
  get operatingProfitItems() {
    const data = this.operatingProfitData;
    const item = (title: TextKey, field: OperatingPart) => {
      const isCost = field === 'costMoney';
      return {
        title: t(title),
        value: (isCost ? costText : reportMoney)(data?.[field]),
        rate: isCost && !seesCosts() ? undefined : data?.[`${field}Rate`],
      };
    };
    if (!this.operatingProfitTypeIndex) {
      return [
        item('netSales', 'netSales'),
        item('paid_member_income', 'svipMoney'),
        item('receipts_income', 'finInMoney'),
      ];
    }
    return [
      item('goodsPur', 'costMoney'),
      // Not every server says them.
      ...(data?.purchaseFees ? [item('purchaseFees', 'purchaseFees')] : []),
      item('receipts_expense', 'finExpMoney'),
      // Only where gift money paid for goods it is an expense.
      ...(data?.showGiftPay ? [item('gift_bonus_expense', 'giftMoney')] : []),
    ];
  }

  get filterDataSource(): SlideFilterItem[] {
    const { DropDownType, GoodsClass } = FilterType;
    const { categoryMultipleChoice } = LocalEventKeys;
    const takesSeveral = LocalSettings.getLocalSettingByKeyAsync(categoryMultipleChoice) === '1';
    const dropDown = { filterType: DropDownType, showNoItem: true } as const;
    const items: SlideFilterItem[] = [
      { key: 'suppId', title: t('provider'), ...dropDown },
      { key: 'season', title: t('season'), ...dropDown, searchKey: 'season' },
      { key: 'brandId', title: t('brand'), ...dropDown, searchKey: 'brand' },
      {
        key: takesSeveral ? 'classIds' : 'classId',
        title: t('class'),
        filterType: GoodsClass,
        enableMulti: takesSeveral,
      },
    ];
    PermissionSvc.updateDataSourceGeneratePermission(items);
    return items;
  }
}
