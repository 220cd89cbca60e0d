import { compareShallow, computed, makeObservable, observable, reaction, runInAction } from 'mobx';
import { Dimensions } from 'react-native';
import { RefreshState } from '../../components/list/RefreshState';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { minus } from '../../core/numbers/DecimalMath';
import { defaultSetting, LocalSettings } from '../../core/parameters/LocalSettings';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsItem } from '../../db/GoodsItem';
import type { GoodsFilter } from '../../db/GoodsQuery';
import { GoodsSvc } from '../../db/GoodsSvc';
import { followShop } from '../../message/followShop';
import { afterPaint } from '../../platform/afterPaint';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { BillDetailItem } from '../editor/BillDetailItem';
import { enteredNum } from '../editor/enteredNum';
import { exceedsStock } from '../editor/exceedsStock';
import { trackSaleGoodsCommitted } from '../editor/saleGoodsSource';
import { EntryQueue } from '../grid/EntryQueue';
import { GoodsFigureStore } from './GoodsFigureStore';

/** Styles of one page. */
const PAGE_SIZE = { SKU: 10, SPU: 30 };

/** Styles whose stock is asked for at once, and how often in vain before the user is asked. */
const STOCK_PAGE_SIZE = 50;
const STOCK_PAGES = 10;

/** From this width of the window on there is room for a wall of pictures. */
const PICTURES_FROM = 900;

const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'sc_dict', 'dres_style_class'];

/**
 * The picker of a bill: a list of goods, and what was picked of them. Until the user is done, what
 * was picked waits in the bill's own store, which counts, prices and drafts it.
 */
export class GoodsAddStore extends GoodsFigureStore {
  /** The pages listed so far. */
  page = 0;
  refreshState = RefreshState.Idle;
  /** What the listed goods were asked for by: others begin at the top of a list of their own. */
  listKey = '';
  stockSearchLoading = false;
  /** The search for goods in stock stopped before the end, and goes on when the user wants it. */
  stockSearchPaused = false;
  /** Why it stopped, unless it just found nothing for long. */
  stockSearchError = '';

  /** Pictures instead of rows, as the user left it. */
  private isByPicture = Boolean(
    LocalSettings.getLocalSettingByKeyAsync(defaultSetting.pickGoodsByPicture) ??
      Dimensions.get('window').width >= PICTURES_FROM,
  );

  private pageRead?: object;
  private stopFollowing: (() => void)[] = [];
  private stopFollowingShop?: () => void;
  private entries = new EntryQueue();

  constructor(...args: ConstructorParameters<typeof GoodsFigureStore>) {
    super(...args);
    makeObservable<GoodsAddStore, 'isByPicture'>(this, {
      isByPicture: observable,
      refreshState: observable,
      listKey: observable,
      stockSearchLoading: observable,
      stockSearchPaused: observable,
      stockSearchError: observable,
      pickedNum: computed,
      pickedMoney: computed,
    });
  }

  // --- From opening to closing

  async open() {
    const { editStore } = this;
    runInAction(() => {
      editStore.mode = this.goodsSelectionMode;
    });
    this.stopFollowing = [
      reaction(
        () => editStore.customer?.id,
        () => {
          this.forgetPartner();
          if (this.wantedList === this.listKey) this.afterLoadData();
          else this.reloadQuietly();
        },
      ),
      // Beside the list an offer may end, and the other side of a transfer or another price be chosen.
      reaction(
        () => [this.chosenAct, editStore.exchangedStyles, ...this.priceColumns],
        () => {
          if (this.wantedList !== this.listKey) this.reloadQuietly();
        },
        { equals: compareShallow },
      ),
      reaction(
        () => editStore.stockShopId,
        () => {
          // It was that of another shop.
          this.forgetStock();
          this.reloadQuietly();
        },
      ),
    ];
    EventBus.on(EventTypes.SYNC_GOODS, this.renewQuietly);
    EventBus.on(EventTypes.REFRESH_GOODS_INV, this.refreshStock);
    this.stopFollowingShop = followShop(this.refreshStock);
    await this.loadProviderFilterState();
    await Promise.all([this.reload(), this.loadClasses()]);
    const hasChanged = await DbSyncSvc.execTasks(GOODS_TABLES).catch(() => 0);
    if (hasChanged) await Promise.all([this.renew(), this.loadClasses()]);
  }

  /** What wasn't taken onto the bill by now is dropped. */
  close() {
    this.cancelSelectionLoad();
    for (const stop of this.stopFollowing) stop();
    this.stopFollowingShop?.();
    EventBus.off(EventTypes.SYNC_GOODS, this.renewQuietly);
    EventBus.off(EventTypes.REFRESH_GOODS_INV, this.refreshStock);
    runInAction(() => {
      this.editStore.unconfirmedSPUDetails.clear();
      this.editStore.unconfirmedGiftSPUDetails.clear();
    });
  }

  private reloadQuietly = () => this.reload().catch(() => undefined);

  private renewQuietly = () => this.renew().catch(() => undefined);

  private refreshStock = () => this.loadInventory();

  // --- The list

  setSearchText(text: string) {
    runInAction(() => {
      this.searchText = text;
    });
  }

  setShowNotPlan(isOn: boolean) {
    runInAction(() => {
      this.showNotPlan = isOn;
    });
  }

  /** Only whole styles have a picture each. */
  get isImageBill() {
    return this.goodsSelectionMode === 'SPU' && this.isByPicture;
  }

  async switchLayout() {
    runInAction(() => {
      this.isByPicture = !this.isByPicture;
    });
    await LocalSettings.setLocalSettingByKey(defaultSetting.pickGoodsByPicture, this.isByPicture);
  }

  setInStockFilter(isOn: boolean) {
    runInAction(() => {
      this.inStockFilterActive = isOn;
    });
  }

  /** An empty list means that nothing was found. */
  get isLoaded() {
    return this.refreshState === RefreshState.NoMoreData;
  }

  reload() {
    this.cancelSelectionLoad();
    this.page = 0;
    return this.startLoad(true);
  }

  /** Goods have changed elsewhere: whoever has scrolled on keeps his place among them. */
  private renew() {
    if (this.listKey !== this.wantedList) return this.reload();
    // A page that is under way comes along.
    const pages = this.page + Number(Boolean(this.pageRead));
    this.cancelSelectionLoad();
    this.page = 0;
    return this.startLoad(true, pages);
  }

  /** Like a reload, for a list that was pulled down and shows that it works. */
  refresh() {
    const load = this.reload();
    this.setRefreshState(RefreshState.HeaderRefreshing);
    return load;
  }

  async loadMore() {
    if (!this.pageRead && !this.stockSearchPaused) await this.startLoad(false);
  }

  continueStockSearch() {
    return this.startLoad(false);
  }

  cancelSelectionLoad() {
    this.pageRead = undefined;
    this.loadVersion += 1;
  }

  private get wantedList() {
    return JSON.stringify([this.goodsFilter, this.showNotPlan, this.inStockFilterActive]);
  }

  private async startLoad(isReset: boolean, wantedPages = 1) {
    const read = {};
    this.pageRead = read;
    const isCurrent = () => this.pageRead === read;
    const { inStockFilterActive, wantedList: listKey } = this;
    if (!isReset) this.setRefreshState(RefreshState.FooterRefreshing);
    this.setStockSearch({ isLoading: inStockFilterActive });
    try {
      const { rows, isEnd, isPaused } = await this.readRows(isCurrent, wantedPages);
      if (!isCurrent()) return;
      runInAction(() => {
        const entries = rows.map((item) => [this.selectionKey(item), item] as [string, GoodsItem]);
        if (isReset) this.goodsByKey.replace(entries);
        else this.goodsByKey.merge(entries);
        this.listKey = listKey;
        this.refreshState = isEnd ? RefreshState.NoMoreData : RefreshState.Idle;
        this.setStockSearch({ isPaused });
      });
      const spuIds = [...new Set(rows.map(({ tenantSpuId }) => tenantSpuId))];
      afterPaint(() => this.afterLoadData(spuIds));
    } catch (error) {
      if (!isCurrent()) return;
      if (!inStockFilterActive) {
        this.setRefreshState(RefreshState.Failure);
        throw error;
      }
      runInAction(() => {
        if (isReset) this.goodsByKey.clear();
        this.refreshState = RefreshState.Idle;
        this.setStockSearch({ isPaused: true, error: (error as Error).message });
      });
    } finally {
      if (isCurrent()) this.pageRead = undefined;
    }
  }

  private setStockSearch({ isLoading = false, isPaused = false, error = '' }) {
    runInAction(() => {
      this.stockSearchLoading = isLoading;
      this.stockSearchPaused = isPaused;
      this.stockSearchError = error;
    });
  }

  /** Reads on while everything on a page is left out: an empty page would look like the end. */
  private async readRows(isCurrent: () => boolean, wantedPages: number) {
    const { inStockFilterActive, goodsFilter } = this;
    const rows: GoodsItem[] = [];
    const limit = inStockFilterActive ? STOCK_PAGE_SIZE : PAGE_SIZE[this.goodsSelectionMode];
    for (let pages = 1; ; pages += 1) {
      const offset = this.page * limit;
      const { rows: listed, styleCount } = await this.readPage({ ...goodsFilter, limit, offset });
      rows.push(...(inStockFilterActive && isCurrent() ? await this.inStock(listed) : listed));
      const isEnd = styleCount < limit;
      if (!isCurrent()) return { rows, isEnd };
      this.page += 1;
      if (pages < wantedPages && !isEnd) continue;
      const isPaused = inStockFilterActive && !rows.length && !isEnd && pages >= STOCK_PAGES;
      if (rows.length || isEnd || isPaused) return { rows, isEnd, isPaused };
    }
  }

  private async readPage(filter: GoodsFilter) {
    if (this.goodsSelectionMode === 'SKU') {
      const { items, styleCount } = await GoodsSvc.fetchGoodsPage(filter);
      return { rows: this.withoutLeftOut(items), styleCount };
    }
    const styles = await GoodsSvc.fetchSPUGoodsItemsWithParams(filter);
    const rows = styles.filter((style) => !this.isWhollyLeftOut(style));
    return { rows, styleCount: styles.length };
  }

  private setRefreshState(refreshState: RefreshState) {
    runInAction(() => {
      this.refreshState = refreshState;
    });
  }

  // --- What is picked

  get stashDetails() {
    return this.editStore.unconfirmedDetails;
  }

  get stashGiftDetails() {
    return this.editStore.unconfirmedGiftDetails;
  }

  /** Whole styles go onto the bill from a page of their own: then the sums are those of the bill. */
  get pickedNum() {
    const { stashedTotalNum, totalNum } = this.editStore;
    return this.goodsSelectionMode === 'SKU' ? stashedTotalNum : totalNum;
  }

  get pickedMoney() {
    const { stashedTotalMoney, shownGoodsMoney } = this.editStore;
    return this.goodsSelectionMode === 'SKU' ? stashedTotalMoney : shownGoodsMoney;
  }

  get showTotalSum(): boolean {
    const { billType, enableShowPrice } = this.editStore;
    if (billKind(billType).withoutPrices) return false;
    if (billType === BillType.PURCHASE)
      return PermissionSvc.hasGeneralPermission(Generals.purprice);
    return billType !== BillType.TRANSFERS || Boolean(enableShowPrice);
  }

  /** Picks the goods or puts them back. An error says why it can't be done now. */
  async toggle(item: GoodsItem) {
    if (this.stashDetails.has(item.key)) this.drop(item);
    else await this.pick(item);
  }

  async addGift(item: GoodsItem) {
    await this.pick(item, true);
  }

  drop({ key }: GoodsItem, isGift = false) {
    this.editStore.deleteStashedItem(key, isGift);
  }

  /** Picks the first colour and size of a style that was just created. */
  async toggleWithSPUId(spuId: number | string) {
    const [first] = await GoodsSvc.fetchGoodsItemsWithID(spuId, true);
    if (first) await this.toggle(first);
  }

  private async pick(item: GoodsItem, isGift = false) {
    const { editStore } = this;
    if (!isGift && this.lastpriceEnable && !item.isSpecialPrice && !this.isLastPriceKnown(item)) {
      kzlog('补查上次价');
      this.loadLastPrice([item.tenantSpuId]);
      throw new Error(t('isLoadingLastPrice'));
    }
    if (!editStore.enableAddOrStash(item.key, isGift ? 'gift' : 'add')) {
      throw new Error(t('tooManyLines', { n: editStore.maxLines }));
    }
    const stashed = isGift ? this.stashGiftDetails : this.stashDetails;
    const num = stashed.get(item.key)?.num ?? 0;
    const next = num + (editStore.disablePositiveGoods ? -1 : 1);
    const hasStock = this.isMoveGoods || !this.exceedsStock(item, num, next);
    const facts = { lastPrice: this.lastPriceOf(item), stockNum: this.stockOf(item) };
    editStore.stashDetailItem(GoodsItem.copy(item, facts), isGift);
    const line = (isGift ? this.stashGiftDetails : this.stashDetails).get(item.key);
    if (line) setNum(line, hasStock ? next : num);
    // The line stays, for the customer may be bringing goods back.
    if (!hasStock) throw new Error(t('stockNumNotEnough'));
  }

  // --- Quantities of picked lines

  private exceedsStock(item: GoodsItem, from: number, to: number) {
    const stockNum = this.stockOf(item);
    return exceedsStock(this.editStore, {
      goodsItem: item,
      stockNum,
      picked: from,
      change: minus(to, from),
    });
  }

  /** Sets a picked quantity by the rules of the bill. An error says why it can't be. */
  changeNum(item: GoodsItem, num: number, isGift = false): Promise<void> {
    return this.entries.add(this.applyNum(item, num, isGift));
  }

  private async applyNum(item: GoodsItem, num: number, isGift: boolean) {
    const { party } = billKind(this.editStore.billType);
    let isTaken: boolean;
    if (isGift) isTaken = await this.updateNum(item, num, this.isMoveGoods, this.stashGiftDetails);
    else if (party === 'provider') isTaken = await this.purUpdateNum(item, num);
    else if (party === 'customer') isTaken = await this.saleUpdateNum(item, num);
    else isTaken = await this.updateNum(item, num, this.isMoveGoods);
    if (!isTaken) throw new Error(t('notAllowNegative'));
  }

  async updateNum(item: GoodsItem, num: number, force = false, lines = this.stashDetails) {
    if (num < 0) return false;
    return this.setStashedNum(lines.get(item.key), num, force);
  }

  /** Goods may go back to the supplier, as many as there are. */
  async purUpdateNum(item: GoodsItem, num: number) {
    return this.setStashedNum(this.stashDetails.get(item.key), enteredNum(this.editStore, num));
  }

  /** The customer may bring goods back, at the price that was paid for them. */
  private async saleUpdateNum(item: GoodsItem, num: number) {
    const { editStore } = this;
    const line = this.stashDetails.get(item.key);
    if (num < 0 && !editStore.enableNegativeGoods) return false;
    const isReturn = num < 0;
    const turns = line && isReturn !== line.num < 0;
    this.setStashedNum(line, num);
    if (!turns) return true;

    // Pieces that come back cost something else, unless somebody types a price meanwhile.
    line.isPriced = false;
    const priced = BillDetailItem.copy(line);
    await (isReturn
      ? editStore.prices?.loadReturnPrice(priced)
      : editStore.prices?.loadPrice(priced));
    if (isReturn !== line.num < 0) return true;
    runInAction(() => {
      line.goodsItem = priced.goodsItem;
      if (!line.isPriced) line.realPrice = priced.realPrice;
    });
    return true;
  }

  private setStashedNum(line: BillDetailItem | undefined, num: number, force = false) {
    if (!line) return true;
    if (!force && this.exceedsStock(line.goodsItem, line.num, num)) {
      throw new Error(t('stockNumNotEnough'));
    }
    setNum(line, num);
    return true;
  }

  // --- Done

  /** Takes what was picked onto the bill, unless a quantity typed last is refused. */
  async commit(source?: string) {
    await this.entries.settle();
    const { editStore } = this;
    const entries = [
      ...Array.from(this.stashDetails.values(), (item) => ({ item, isGift: false })),
      ...Array.from(this.stashGiftDetails.values(), (item) => ({ item, isGift: true })),
    ];
    await editStore.commitGoodsItemsAsync();
    editStore.scansGoods = false;
    trackSaleGoodsCommitted(editStore, entries, source);
  }
}

function setNum(line: BillDetailItem, num: number) {
  runInAction(() => {
    line.num = num;
  });
}
