import { action, makeObservable, reaction, runInAction } from 'mobx';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { divide, minus, plus, round, times } from '../../core/numbers/DecimalMath';
import { roundNum } from '../../core/numbers/roundNum';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { GoodsItem } from '../../db/GoodsItem';
import type { StockMap } from '../../goods/GoodsApi';
import { billKind } from '../billKinds';
import { assertDiscounts } from '../editor/assertDiscounts';
import { BillDetailItem } from '../editor/BillDetailItem';
import { enteredNum } from '../editor/enteredNum';
import { exceedsStock } from '../editor/exceedsStock';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { loadSaleHistory } from '../goodsRecords/loadSaleHistory';
import type { SaleNumAndRepItem } from '../goodsRecords/SaleNumAndRepItem';
import { SaleEditorStore } from '../sale/SaleEditorStore';
import { EntryQueue } from './EntryQueue';

export interface ReturnRefusal {
  message: string;
  /** The user may go on all the same. */
  flag: boolean;
}

interface Options {
  isMoveGoods?: boolean;
  /** What was typed before the application ended. */
  typed?: TypedLine;
}

export type TypedLine = Pick<
  BillDetailItem,
  'goodsItem' | 'num' | 'price' | 'realPrice' | 'isPriced' | 'rem'
>;

type Confirm = (refusal: ReturnRefusal) => Promise<boolean>;

/** Edits a copy of one line. In the end the bill takes over what was changed of it. */
export class BillDetailEditorStore {
  readonly item: BillDetailItem;
  /** What the customer bought before, by colour and size. */
  private saleHistory?: Map<string, SaleNumAndRepItem>;
  private inventory?: StockMap;
  readonly entries = new EntryQueue();
  private newestNum?: number;
  private historyLoad?: Promise<void>;
  /** The newest price counts: a typed one as well as one that was asked for. */
  private priceChanges = 0;
  /** The pieces of the line that the copy knows of, and what they cost. */
  private knownNum: number;
  private knownPrice: number;
  private stopFollowing: (() => void)[] = [];

  constructor(
    private readonly line: BillDetailItem,
    readonly billStore: PickerEditorStore,
    private readonly options: Options = {},
  ) {
    const { typed } = options;
    this.item = BillDetailItem.copy(line, typed);
    this.knownNum = line.num;
    this.knownPrice = line.realPrice;
    makeObservable<this, 'takeOwnGoods'>(this, {
      follow: action,
      takeOwnGoods: action,
      updatePrice: action,
      updateDiscount: action,
      updateRem: action,
    });
  }

  // --- Loading

  addObs() {
    EventBus.on(EventTypes.REFRESH_GOODS_INV, this.notifyLoadInv);
    const { line, billStore } = this;
    this.stopFollowing = [
      reaction(
        () => [line.num, line.price, line.realPrice].join(),
        () => this.follow(),
        { fireImmediately: true },
      ),
      reaction(
        () => billStore.stockShopId,
        () => this.loadInv(),
      ),
    ];
  }

  removeObs() {
    EventBus.off(EventTypes.REFRESH_GOODS_INV, this.notifyLoadInv);
    for (const stop of this.stopFollowing) stop();
  }

  /** Pieces that come onto the line meanwhile, and its new price, are added to what was changed here. */
  follow() {
    const { item, line } = this;
    if (this.isTurned || this.isOtherGoods) return;
    item.num = plus(item.num, this.addedNum);
    this.knownNum = line.num;
    item.price = line.price;
    if (!item.isPriced && item.realPrice === this.knownPrice) item.realPrice = line.realPrice;
    this.knownPrice = line.realPrice;
  }

  /** Taken pieces are returned ones here, or the other way round. */
  private get isTurned() {
    return this.item.num * this.line.num < 0;
  }

  private get isOtherGoods() {
    return this.item.goodsItem.key !== this.line.goodsItem.key;
  }

  /** What came onto the line since. */
  private get addedNum() {
    return minus(this.line.num, this.knownNum);
  }

  load(priceType?: string) {
    this.historyLoad = this.loadSalesNumAndRep();
    return Promise.all([this.loadInv(), this.loadLastPrice(priceType), this.historyLoad]);
  }

  notifyLoadInv = ({ spuId }: { spuId?: number | string } = {}) => {
    if (String(spuId) === String(this.item.goodsItem.spuID)) this.loadInv();
  };

  async loadInv() {
    const { item, billStore } = this;
    const { spuID } = item.goodsItem;
    const { stockShopId } = billStore;
    const inventory = await billStore.stockOfStyles([spuID]).catch(() => undefined);
    if (!inventory || stockShopId !== billStore.stockShopId) return;
    this.inventory = inventory;
    runInAction(() => item.updateGoods({ stockNum: this.stockOf(item.goodsItem) }));
  }

  /** Nothing while it isn't known. */
  private stockOf({ key }: GoodsItem) {
    return this.inventory && (this.inventory[key]?.stockNum ?? 0);
  }

  async loadLastPrice(priceType?: string) {
    const { sale } = this;
    const { goodsItem } = this.item;
    const { enableLastPrice } = stores.commonStore;
    const isWanted = enableLastPrice && priceType === 'sale' && !goodsItem.isSpecialPrice;
    if (!sale?.customer || !isWanted) {
      runInAction(() => this.item.updateGoods({ lastPrice: null }));
      return;
    }
    const lastPrice = await sale.formerDeals.lastPriceOf(goodsItem).catch(() => undefined);
    const isSame = this.item.goodsItem.key === goodsItem.key;
    if (lastPrice && isSame) runInAction(() => this.item.updateGoods({ lastPrice }));
  }

  async loadSalesNumAndRep() {
    const history = this.sale && loadSaleHistory(this.sale, this.item.goodsItem.tenantSpuId);
    this.saleHistory = await history?.catch(() => undefined);
  }

  // --- Quantity

  /** Whether as many pieces can come back: no more than the customer has. */
  enableReturn(num: number, { key } = this.item.goodsItem): 'enable' | ReturnRefusal {
    const { salesCheckBackNum, salesBackMatExpireDaysAllowInput } = stores.commonStore;
    const saleHistory = this.saleHistory?.get(key);
    // Where their number isn't known here, the whole bill is checked before it is paid.
    const isKnown = !saleHistory || saleHistory.num !== undefined;
    const isChecked = isKnown && this.sale?.customer && salesCheckBackNum && !this.item.isGift;
    const bought = Math.max(saleHistory?.num ?? 0, 0);
    if (num >= 0 || !isChecked || -num <= bought) return 'enable';
    return {
      message: t('returnedMoreThanBought', { count: bought }),
      flag: salesBackMatExpireDaysAllowInput,
    };
  }

  /** `confirm` is asked before more pieces come back than the customer bought. */
  updateNum(num: number, confirm: Confirm) {
    return this.entries.add(this.enterNum(num, confirm));
  }

  private async enterNum(typed: number, confirm: Confirm) {
    const { item, billStore, sale } = this;
    const num = roundNum(enteredNum(billStore, typed));
    if (this.lacksStock(num)) throw new Error(t('stockNumNotEnough'));
    if (num < 0 && !billStore.enableNegativeGoods) return;
    this.newestNum = num;
    if (num < 0) await this.historyLoad;
    const answer = this.enableReturn(num);
    if (answer !== 'enable' && !(await confirm(answer))) return;
    if (num !== this.newestNum) return;
    const isTurned = item.num * num <= 0;
    runInAction(() => {
      item.num = num;
    });
    if (sale && isTurned && !item.isGift && !item.isTyped) await this.reprice(sale);
  }

  private lacksStock(num: number, goodsItem = this.item.goodsItem) {
    const { billStore, item, line, options } = this;
    if (options.isMoveGoods) return false;
    const [shown, onBill] = [item, line].map((one) =>
      one.goodsItem.key === goodsItem.key ? one.num : 0,
    );
    return exceedsStock(billStore, {
      goodsItem,
      stockNum: goodsItem.stockNum,
      picked: minus(shown, onBill),
      change: minus(num, shown),
    });
  }

  /** Pieces that turned into returned ones, or back, cost something else. */
  private async reprice(sale: SaleEditorStore) {
    const { item } = this;
    this.priceChanges += 1;
    const change = this.priceChanges;
    const priced = BillDetailItem.copy(item);
    await (priced.num < 0 ? sale.prices.loadReturnPrice(priced) : sale.prices.loadPrice(priced));
    if (change !== this.priceChanges) return;
    const { lastPrice, returnPrice } = priced.goodsItem;
    runInAction(() => {
      item.updateGoods({ lastPrice, returnPrice });
      item.realPrice = priced.realPrice;
    });
  }

  /** Whether the bill's line doesn't say what is typed here. */
  get hasChanges() {
    const { item, line, entries } = this;
    const isSame = item.num === line.num && item.realPrice === line.realPrice;
    return entries.isWaiting || !isSame || item.rem !== line.rem || this.isOtherGoods;
  }

  // --- Colour and size

  /** What comes back of a certain sale, or came of an order, is what was sold or ordered there. */
  get hasFixedGoods() {
    const { isSaved, originData } = this.line;
    return Boolean((isSaved && originData?.relBillDetId) || this.billStore.originOf(this.line));
  }

  /** Makes it a line of another colour or size. */
  changeGoods(goodsItem: GoodsItem, confirm: Confirm) {
    return this.entries.add(this.enterGoods(goodsItem, confirm));
  }

  private async enterGoods(chosen: GoodsItem, confirm: Confirm) {
    const { item } = this;
    if (chosen.key === item.goodsItem.key) return;
    const goodsItem = GoodsItem.copy(chosen, {
      stockNum: this.stockOf(chosen),
      repFlag: undefined,
      returnPrice: undefined,
      ...(chosen.priceBySku && { lastPrice: undefined }),
    });
    if (this.lacksStock(item.num, goodsItem)) throw new Error(t('stockNumNotEnough'));
    if (item.num < 0) await this.historyLoad;
    const answer = this.enableReturn(item.num, goodsItem);
    if (answer !== 'enable' && !(await confirm(answer))) return;
    const isBack = goodsItem.key === this.line.goodsItem.key && !this.isTurned;
    if (isBack) this.takeOwnGoods(goodsItem);
    else await this.takeGoods(goodsItem);
  }

  /** Whoever goes back to what the line says changes nothing of it. */
  private takeOwnGoods({ stockNum }: GoodsItem) {
    const { item, line } = this;
    this.priceChanges += 1;
    item.goodsItem = GoodsItem.copy(line.goodsItem, { stockNum });
    if (!item.isPriced) item.realPrice = this.knownPrice;
    this.follow();
  }

  /** Where colours and sizes have prices of their own, that of the line follows, unless somebody has typed it. */
  private async takeGoods(goodsItem: GoodsItem) {
    const { item, line, billStore, sale } = this;
    const { goodsItem: own, price, realPrice, isSaved } = line;
    const { priceBySku } = goodsItem;
    const isReturn = item.num < 0;
    const isUsual = this.isTurned || line.isAt(billStore.realPriceOf(own, price, isReturn));
    const setPrice = (price: number) =>
      runInAction(() => {
        item.realPrice = price;
      });
    runInAction(() => {
      item.goodsItem = goodsItem;
      if (priceBySku) item.price = billStore.getPrice(goodsItem);
    });
    if (item.isPriced || !(priceBySku || isReturn)) return;
    if (isSaved && !this.isTurned) {
      // Offers and discounts of that day may have ended: what they left of the list price holds.
      const listed = billStore.getPrice(own);
      if (!priceBySku || !listed) return;
      const paid = divide(times(realPrice, item.price), listed);
      setPrice(round(paid, stores.commonStore.priceScale));
    } else if (isUsual && sale) await this.reprice(sale);
    else if (isUsual) setPrice(billStore.realPriceOf(goodsItem, item.price, isReturn));
  }

  // --- Price and remark

  updatePrice(price: number) {
    this.priceChanges += 1;
    this.item.agreePrice(round(price, stores.commonStore.priceScale));
  }

  updateDiscount(rate: number) {
    this.priceChanges += 1;
    this.item.agreePrice(this.item.priceAt(rate));
  }

  updateRem(rem: string) {
    this.item.rem = rem;
  }

  /** Hands the line to the bill. A sale has no line without pieces. */
  async save() {
    await this.entries.settle();
    this.follow();
    const { billStore, item, line, addedNum } = this;
    // What a colleague has let off stays, for as many pieces.
    const agreedNum = Math.max(line.num, line.originData?.num ?? 0);
    const isAgreed = item.num <= agreedNum && item.discount >= line.discount;
    if (!item.isGift && !isAgreed) assertDiscounts([item], billStore);
    // These stay what they are, beside what was made of the others.
    if (addedNum * line.num > 0) {
      const own = { originData: undefined, isSaved: false };
      billStore.saveDetailItem(BillDetailItem.copy(item, own), item.isGift);
      const { goodsItem, price, realPrice } = line;
      runInAction(() => Object.assign(item, { goodsItem, num: addedNum, price, realPrice }));
    }
    const { key, num, isGift } = item;
    const keepsEmpty = billKind(billStore.billType).keepsEmptyLines || billStore.isOrder;
    if (num === 0 && (isGift || !keepsEmpty)) billStore.deleteDetailItem(key, isGift);
    else billStore.updateDetailItem(item);
  }

  private get sale() {
    return this.billStore instanceof SaleEditorStore ? this.billStore : undefined;
  }
}
