import { action, computed, makeObservable, observable, override } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import type { ListParams } from '../../components/list/ListBaseStore';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { goodsFilterParams } from '../filter/goodsFilterParams';
import { goodsFilters, SALE_ENDS_SOON } from '../filter/goodsFilters';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';
import { CommonGoodsSelectionStore } from '../picker/CommonGoodsSelectionStore';

/** The orders of the list, the usual one first. */
const ORDERS: { key: string; title: TextKey }[] = [
  { key: 'marketDate desc', title: 'latestOnMarket' },
  { key: 'stockNum desc', title: 'mostStock' },
  { key: 'stockNum asc', title: 'leastStock' },
  { key: 'salesNum desc', title: 'mostSold' },
  { key: 'salesNum asc', title: 'leastSold' },
  { key: 'saleEndDate asc', title: 'saleEndsFirst' },
];

const [USUAL] = ORDERS;
const ENDS_FIRST = 'saleEndDate asc';

export interface GoodsListOpening {
  /** Shows the goods whose sale is about to end. */
  warningShow?: boolean;
  /** Conditions of the opener, in the server's words. */
  filter?: ListParams;
  /** The days whose sales are counted; all goods are listed nevertheless. */
  date?: { start: string; end: string };
}

/** The goods of the shop, with what it has and sold of them. */
export class GoodsListStore extends CommonGoodsSelectionStore {
  override pageSize = 20;
  readonly order: FilterBarModel;
  /** What the filter panel shows and has confirmed. */
  readonly panel = new SlideFilterStore();
  /** Goods are being ticked. */
  choiceMode = false;
  /** The goods that show what the app market offers for them. */
  private readonly marketShown = observable.set<number>();
  private readonly updates = new NewestRequest();
  private readonly soldDays: ListParams;

  constructor({ warningShow, filter = {}, date }: GoodsListOpening = {}) {
    super({ enableClassMulti: true });
    this.given = filter;
    this.soldDays = date?.start ? { salesDateS: date.start, salesDateE: date.end } : {};
    const first = ORDERS.find(({ key }) => warningShow && key === ENDS_FIRST) ?? USUAL;
    this.order = Object.assign(new FilterBarModel(), {
      key: 'order',
      type: 'one',
      defaultKey: USUAL.key,
      currentSelectedKey: first.key,
      displayName: t(first.title),
      dataSource: ORDERS.map(({ key, title }) => ({ key, displayName: t(title) })),
    });
    makeObservable(this, {
      filterDataSource: override,
      slideFilterDataSource: override,
      slideFilterChanged: override,
      isOtherShop: computed,
      choiceMode: observable,
      setChoiceMode: action,
      changeShowMore: action,
      changeCloseMore: action,
    });
    this.panel.updateOriginalDataSource(this.slideFilterDataSource);
    if (warningShow) this.setWarningShow();
  }

  /** As if the user had chosen it in the panel, where he can take it back. */
  private setWarningShow() {
    const warnings = this.panel.dataSource.get('showWarning')?.options;
    this.panel.setResult(
      'showWarning',
      warnings?.filter(({ key }) => key === SALE_ENDS_SOON),
    );
    this.slideFilterChanged(this.panel.confirm());
  }

  setChoiceMode(isOn: boolean) {
    this.choiceMode = isOn;
    if (!isOn) this.ticked.clear();
  }

  isShowMarket({ tenantSpuId }: GoodsRow) {
    return this.marketShown.has(tenantSpuId);
  }

  changeShowMore({ tenantSpuId }: GoodsRow) {
    this.marketShown.add(tenantSpuId);
  }

  changeCloseMore({ tenantSpuId }: GoodsRow) {
    this.marketShown.delete(tenantSpuId);
  }

  override get filterDataSource(): FilterBarModel[] {
    return [this.order, ...super.filterDataSource];
  }

  override filterChanged(item: FilterBarModel) {
    if (item.key !== this.order.key) super.filterChanged(item);
  }

  override get slideFilterDataSource(): SlideFilterItem[] {
    return goodsFilters();
  }

  override slideFilterChanged(values: Record<string, unknown>) {
    this.slideFilterParams = goodsFilterParams(values);
  }

  /** Another shop's goods are looked at, not changed. */
  get isOtherShop(): boolean {
    const { shopId } = this.slideFilterParams;
    return Boolean(shopId) && String(shopId) !== String(stores.commonStore.shopId);
  }

  override formData(): ListParams {
    const { currentSelectedKey } = this.order;
    return {
      shopId: stores.commonStore.shopId,
      ...this.soldDays,
      ...{ ...super.formData(), ...this.slideFilterParams },
      servFlag: 0,
      orderBy: currentSelectedKey,
    };
  }

  override async executeRequest(jsonParam: ListParams) {
    const reply = await GoodsApi.loadGoods({ jsonParam });
    const { total: styleCount = 0, sum } = reply.data;
    if (!sum) return reply;
    // Some servers call the sums as they do for other lists of goods.
    const { invTotalNum: goodsCount, invTotalCost: goodsCostPriceAll } = sum;
    const sums = { styleCount, goodsCount, goodsCostPriceAll, ...sum };
    return { ...reply, data: { ...reply.data, sum: sums } };
  }

  override load(isRefresh: boolean, shownPages?: number) {
    if (isRefresh) this.updates.drop();
    return super.load(isRefresh, shownPages);
  }

  /** What was sold or came in meanwhile. The list stays as it is: nobody loses his place in it. */
  async refreshFigures() {
    if (this.isReloading || !this.rowsByKey.size) {
      await this.reload();
      return;
    }
    const { shownConditions } = this;
    const { shopId, salesDateS, salesDateE } = shownConditions;
    const tenantSpuIds = this.dataSource.map((goods) => goods.tenantSpuId).join();
    const answers = Promise.all([
      this.executeRequest({
        tenantSpuIds,
        shopId,
        salesDateS,
        salesDateE,
        flags: '0,1',
        pageSize: 0,
        searchSum: 0,
      }),
      this.executeRequest({ ...shownConditions, pageNo: 1, pageSize: 1 }),
    ]);
    await this.updates.apply(answers, ([goods, all]) => {
      for (const row of goods.data.rows ?? []) {
        const key = this.rowKey(row);
        const listed = this.rowsByKey.get(key);
        if (listed) this.rowsByKey.set(key, { ...listed, ...row });
      }
      this.total = all.data.total ?? 0;
      this.sumInfo = all.data.sum ?? {};
    });
  }
}
