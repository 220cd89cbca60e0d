import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import type { Sort } from '../../components/ranking/SortItem';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { againLater } from '../../core/loading/loadAgain';
import { NewestAnswer } from '../../core/loading/NewestAnswer';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { operation, type Rows } from '../../net/operation';
import type { TicketSupplier } from '../../purchase/ticket/TicketSupplier';
import { withHighlights } from '../highlights';
import { OwedGoodsSvc } from '../owed/OwedGoodsSvc';
import { loadOwedDetail, type OwedStyle, turnOwed, withTurned } from '../owed/owedGoods';
import type { SupplierPlatformStore } from '../SupplierPlatformStore';
import {
  asRows,
  type BoughtSums,
  byOffset,
  type PlatformList,
  type SupplierShop,
} from '../supplierPlatform';

/** A bill that he has sent to the shop. */
export interface TicketOfShop {
  billId: number;
  prodate: string;
  billNo: string;
  type?: string;
  sn?: string;
  epid?: number;
  shopName?: string;
  rem?: string;
  totalNum: number;
  totalMoney?: number;
  vxCaption?: { suppId?: string; shopId?: string };
  matchedTokens?: string[];
}

/** What the shop got of a style, and how it sells. */
export interface RankedStyle {
  docId?: string;
  name: string;
  tenantSpuId: string | number;
  purNum: number;
  salesNum: number;
  sellThroughRate: number | '';
}

export type QueryType = 'ticket' | 'onceDownloadImage' | 'statistical' | 'checkGoods' | 'bill';
export type CheckGoodsType = 'owe' | 'record';

const bind = operation('vx-rofa-serviceAccount-bind');

// biome-ignore lint/suspicious/noExplicitAny: each list of the page has rows of its own
type Row = any;

/** All about the shop of one wholesaler: his bills, how his goods sell, what he owes and has sent. */
export class GetGoodsShopDetailStore extends SearchedListStore<Row> {
  queryType: QueryType = 'ticket';
  checkGoodsType: CheckGoodsType = 'owe';
  /** What names his shop to the methods that are asked about it. */
  statItem: SupplierShop = {};
  statItemInfo?: BoughtSums = undefined;
  /** Whom the shop has chosen among its own suppliers to stand for him. */
  localSupp?: TicketSupplier = undefined;
  sort: Sort = { sortField: 'purNum', sortOrder: 'desc' };
  private readonly figures = new NewestAnswer();
  private figuresRead?: Promise<unknown> = undefined;

  constructor(
    readonly store: SupplierPlatformStore,
    readonly basicItem: SupplierShop,
  ) {
    super();
    makeObservable<GetGoodsShopDetailStore, 'begin'>(this, {
      queryType: observable,
      checkGoodsType: observable,
      statItem: observableRef,
      statItemInfo: observableRef,
      localSupp: observableRef,
      sort: observableRef,
      sections: computed,
      setSort: action,
      begin: action,
    });
    this.cellKey = 'billId';
  }

  get checkGoodsTypeData(): { key: CheckGoodsType; title: string }[] {
    return [
      { key: 'owe', title: t('oweGoods') },
      { key: 'record', title: t('sendGoodsRecord') },
    ];
  }

  /** The newest binding holds: the page was opened with the former one. */
  get suppId() {
    return this.localSupp?.id ?? this.basicItem.suppId;
  }

  get suppName() {
    return this.localSupp?.name ?? this.basicItem.suppName;
  }

  /** The sorted column, as its cells ask for it. */
  get orderBy() {
    return { props: this.sort.sortField, type: this.sort.sortOrder };
  }

  setSort(sort: Sort) {
    this.sort = sort;
  }

  /** Nothing of the former list stays under the title of the next one. */
  private begin(fields: Partial<Pick<this, 'queryType' | 'checkGoodsType'>>) {
    Object.assign(this, fields);
    this.searchToken = '';
    this.clearRows();
  }

  async show(queryType: QueryType) {
    this.begin({ queryType });
    // His pictures are a list of their own.
    if (queryType !== 'onceDownloadImage') await this.reload();
  }

  showCheck(checkGoodsType: CheckGoodsType) {
    this.begin({ queryType: 'checkGoods', checkGoodsType });
    return this.reload();
  }

  override get dataSource(): Row[] {
    const rows = Array.from(this.rowsByKey.values());
    if (this.queryType !== 'statistical') return rows;
    const ranked = rows.map((row, index) => ({ ...row, idx: index + 1 }));
    return ranked.length ? [{ type: 'header' }, ...ranked, { type: 'footer' }] : [];
  }

  get sections() {
    const rows = Array.from(this.rowsByKey.values() as Iterable<TicketOfShop>, (row) =>
      withHighlights(row, this.searchToken),
    );
    return sectionsByDay(rows, ({ prodate }) => prodate);
  }

  override formData(): ListParams {
    const { basicItem, sort } = this;
    const { mpErpId, suppEpid, suppSn, dwIds, suppShopId } = basicItem;
    if (this.queryType === 'ticket') return { mpUserId: stores.userStore.user?.userId };
    if (this.queryType === 'statistical') return { ...sort, mpErpId };
    if (this.queryType === 'bill') {
      return { flag: 1, numNotNull: 1, compId: this.suppId, orderBy: 'proDate desc' };
    }
    const styleName = this.searchToken.trim();
    return {
      epid: suppEpid,
      sn: suppSn,
      dwIds,
      mpErpId,
      shopId: suppShopId,
      ...(styleName && { styleName }),
    };
  }

  async executeRequest(form: ListParams) {
    const { queryType, checkGoodsType, store } = this;
    if (queryType === 'ticket') {
      // Only his record says by which numbers his bills are asked for.
      if (!this.statItem.shopid) await this.figuresRead;
      const { shopid, epid, sn } = this.statItem;
      const asked = { ...byOffset(form), shopid, epid, sn };
      return asRows(await store.ask<PlatformList<TicketOfShop>>('vx-mp-shareBillList', asked));
    }
    if (queryType === 'statistical') {
      return store.ask<Rows<RankedStyle>>('vx-mp-sumEsBillStyleInfo', form);
    }
    if (queryType === 'bill') {
      const { pageNo, pageSize, wrapper, ...jsonParam } = form;
      const page = { pageNo, pageSize, wrapper };
      const { data } = await BillQueryApi.loadOrderBill({ ...page, jsonParam });
      return { data: { ...data, rows: data.rows?.map((bill) => ({ ...bill, billId: bill.id })) } };
    }
    return checkGoodsType === 'owe'
      ? asRows(await OwedGoodsSvc.owed(byOffset(form)))
      : asRows(await OwedGoodsSvc.sent(byOffset(form)));
  }

  loadSuppStat() {
    const { mpErpId } = this.basicItem;
    return this.store.ask<SupplierShop | undefined>('vx-mp-getUserShopBuyData', { mpErpId });
  }

  loadSuppInfoStat() {
    const { mpErpId } = this.basicItem;
    return this.store.ask<BoughtSums | undefined>('vx-mp-sumEsBillShopInfo', { mpErpId });
  }

  private readonly loadFigures = () => {
    const read = Promise.all([this.loadSuppStat(), this.loadSuppInfoStat()]);
    return this.figures.apply(read, ([stat, info]) => {
      this.statItem = stat.data ?? {};
      this.statItemInfo = info.data ?? {};
    });
  };

  override load(isRefresh: boolean, pages?: number) {
    if (isRefresh) {
      this.figuresRead = this.loadFigures();
      // Who needs them before hears of it.
      this.figuresRead.catch((error) => againLater(this.loadFigures, error));
    }
    return super.load(isRefresh, pages);
  }

  loadOweDetail({ styleId }: Pick<OwedStyle, 'styleId'>) {
    const { suppEpid: epid, sn, dwIds, mpErpId } = this.basicItem;
    return loadOwedDetail({ epid, sn, dwIds, mpErpId, styleId });
  }

  async toggleOwed(row: OwedStyle) {
    const turned = await turnOwed(this.dataSource, row, (style) => this.loadOweDetail(style));
    runInAction(() => {
      this.rowsByKey = withTurned(this.rowsByKey, turned);
    });
  }

  async bindLocalSupp(localSupp: TicketSupplier) {
    const { suppSn, suppEpid } = this.basicItem;
    await bind({ suppSn, suppEpid, suppId: localSupp.id });
    runInAction(() => {
      this.localSupp = localSupp;
    });
    EventBus.emit(EventTypes.SUPP_BIND_LOCAL);
  }
}
