import { action, makeObservable, runInAction } from 'mobx';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { DbSyncCore } from '../../db/DbSyncCore';
import { GoodsItem } from '../../db/GoodsItem';
import { changedLines } from '../changedLines';
import { BillDetailItem } from '../editor/BillDetailItem';
import type { DraftNotes } from '../editor/LoadedBill';
import { discounted, formerPriceOf } from '../editor/linePrice';
import { loadSavedGoods } from '../editor/loadSavedGoods';
import { isGiftLine } from '../giftLine';
import type { SaleEditorStore } from './SaleEditorStore';

type Id = number | string;

/** Pieces that are no longer somebody's, what they are listed at, and what was paid for them. */
interface BroughtBack {
  num: number;
  listed: number;
  paid: number;
  /** Those beside them that had been given away. */
  free: number;
}

interface Returned {
  goodsItem: GoodsItem;
  num: number;
  price: number;
  paid: number;
}

const rowOf = ({ goodsItem, num, realPrice: own }: BillDetailItem, realPrice = own) => ({
  tenantSpuId: goodsItem.spuID,
  colorId: goodsItem.colorID,
  sizeId: goodsItem.sizeID,
  name: goodsItem.name,
  vxCaption: { colorId: goodsItem.colorName, sizeId: goodsItem.sizeName },
  num,
  realPrice,
});

const NONE: BroughtBack = { num: 0, listed: 0, paid: 0, free: 0 };

function byStyle(returned: readonly Returned[]) {
  const styles = new Map<Id, BroughtBack>();
  for (const { goodsItem, num, price, paid } of returned) {
    const former = styles.get(goodsItem.spuID) ?? NONE;
    styles.set(goodsItem.spuID, {
      ...former,
      num: plus(former.num, num),
      listed: plus(former.listed, times(num, price)),
      paid: plus(former.paid, times(num, paid)),
    });
  }
  return styles;
}

/** So many new pieces are taken for those that come back: for what was paid first, and for gifts last. */
function exchange(back: BroughtBack, wanted: number) {
  const paidFor = back.listed ? Math.max(0, Math.min(wanted, back.num)) : 0;
  const free = Math.max(0, Math.min(minus(wanted, paidFor), back.free));
  const num = plus(paidFor, free);
  back.num = minus(back.num, paidFor);
  back.free = minus(back.free, free);
  if (!num) return undefined;
  const rate = paidFor ? (back.paid / back.listed) * (paidFor / num) : 0;
  return { share: num / wanted, rate };
}

/** Brings what the goods of a sale cost in line with its offers, its price type and its customer. */
export class SalePrices {
  /** The lines that had the usual price when the bill was left, by their keys. */
  private usualThen = new Set<string>();
  /** For how many returned pieces their price was asked. */
  private readonly returnNums = new Map<string, number>();
  /** What a saved sale had, while it is changed. */
  private sold: {
    id?: number;
    goodsItem: GoodsItem;
    num: number;
    price: number;
    realPrice: number;
  }[] = [];
  /** Prices of returned pieces that are being asked for. */
  private renewal?: Promise<unknown> = undefined;
  /** What lines were to cost on, though the shop or their customer had other prices by then. */
  private readonly kept = new WeakSet<BillDetailItem>();

  constructor(private readonly bill: SaleEditorStore) {
    makeObservable(this, { renew: action, renewLines: action, renewExchanges: action });
  }

  /** Prices all lines anew, or those of some styles, and everything that is still being picked. */
  renew(styleIds: readonly Id[] = [], agreed: ReadonlySet<BillDetailItem> = new Set()) {
    const { bill } = this;
    const wanted = new Set(styleIds.map(String));
    for (const [id, style] of [...bill.SPUDetails, ...bill.giftSPUDetails]) {
      if (!wanted.size || wanted.has(id)) style.price = bill.getPrice(style.goodsItem);
    }
    for (const line of bill.detailItems) {
      const isWanted = !wanted.size || wanted.has(String(line.goodsItem.spuID));
      if (isWanted) this.renewLine(line, agreed);
    }
    for (const line of bill.unConfirmDetailsItems) if (!agreed.has(line)) this.reprice(line);
    bill.promotions.match();
  }

  /** What the goods are listed at, near enough to tell that it has changed. */
  get listMoney() {
    return this.bill.detailItems.reduce((sum, { price, num }) => sum + price * num, 0);
  }

  /** What somebody has priced. What was only kept holds for this customer, and not for another one. */
  agreedLines(isOther = false): ReadonlySet<BillDetailItem> {
    const isAgreed = (line: BillDetailItem) =>
      this.isPricedByHand(line) && !(isOther && this.isKept(line));
    return new Set(this.lines.filter(isAgreed));
  }

  /** Somebody has typed what it costs, or nothing else explains it. */
  private isPricedByHand(line: BillDetailItem) {
    const { goodsItem, price, num, isTyped } = line;
    return isTyped || !line.isAt(this.bill.realPriceOf(goodsItem, price, num < 0));
  }

  private isKept(line: BillDetailItem) {
    return this.kept.has(line) && !line.isTyped;
  }

  /** The cashier leaves the lines at what they cost, but for those on which somebody has agreed anyway. */
  keep(agreed: ReadonlySet<BillDetailItem>) {
    for (const line of this.lines) if (!agreed.has(line)) this.kept.add(line);
  }

  /** Priced anew, a line would cost something else, and nobody has agreed on what it costs. */
  areOthers(agreed: ReadonlySet<BillDetailItem>) {
    return this.lines.some((line) => !agreed.has(line) && this.hasOtherPrice(line));
  }

  /** The same, and it would cost more. */
  areDearer(agreed: ReadonlySet<BillDetailItem>) {
    const isDearer = (line: BillDetailItem) =>
      line.num > 0 && line.roundPrice(this.newPricesOf(line).realPrice) > line.roundRealPrice;
    return this.lines.some((line) => !agreed.has(line) && isDearer(line));
  }

  /** What a line costs at a discount of the whole bill. Where somebody has priced it, that stays. */
  priceAt(line: BillDetailItem, typedDiscount: number) {
    const { goodsItem, price, num, realPrice, isSaved } = line;
    // An offer holds the price of what is taken, not of what comes back.
    if ((num > 0 || isSaved) && this.isFixed(line)) return realPrice;
    if (!this.isPricedByHand(line)) {
      return this.bill.realPriceOf(goodsItem, price, num < 0, typedDiscount);
    }
    const hasDiscount = num > 0 && this.isKept(line);
    return hasDiscount ? Math.min(realPrice, discounted(price, typedDiscount)) : realPrice;
  }

  /** Nothing that is sold has the discount of the bill: it is for what comes next. */
  get lackDiscount() {
    const { detailItems, discount } = this.bill;
    const sold = detailItems.filter(({ num }) => num > 0);
    return sold.length > 0 && !sold.some((line) => line.hasBillDiscount(discount));
  }

  /**
   * Something changes what goods cost. Lines at the usual price follow, what somebody priced stays. Gives what costs
   * something else now, in words.
   */
  keepUsual(change: () => void) {
    const isUsual = (line: BillDetailItem) =>
      !line.isSaved && !line.isTyped && !this.hasOtherPrice(line);
    const agreed = new Set(this.lines.filter((line) => !isUsual(line)));
    const former = new Map(this.bill.detailItems.map((line) => [line, rowOf(line)]));
    return runInAction(() => {
      change();
      for (const line of this.lines) this.renewLine(line, agreed);
      // Another size costs what the piece did that comes back for it.
      this.renewExchanges();
      const lines = this.bill.detailItems.filter((line) => former.has(line));
      return changedLines(
        lines.flatMap((line) => former.get(line) ?? []),
        lines.map((line) => rowOf(line)),
      );
    });
  }

  /** Somebody has changed what goods cost, and this device hasn't heard of it yet. */
  async readAgain() {
    const { bill } = this;
    try {
      await DbSyncCore.syncDataWithTypes(['dres_style', 'dres_shop_sku']);
      await bill.renewGoods({ spuIds: [...bill.SPUDetails.keys()] });
    } catch {
      // The refusal says what is wrong; the next one reads them again.
      return;
    }
    // Who may not price goods has no other price either where they are listed as before.
    const mayKeep = PermissionSvc.hasPermission(Features.sale.modifyPrice);
    const isOutdated = (line: BillDetailItem) =>
      this.newPricesOf(line).price !== line.price ||
      (!mayKeep && line.num > 0 && !line.originData && this.hasOtherPrice(line));
    const changed = bill.detailItems.filter(isOutdated);
    if (changed.length) this.renew(changed.map((line) => line.goodsItem.spuID));
    await bill.promotions.load('timeLimit').catch(() => undefined);
    // What comes back may bring less though its list price has stayed.
    const { returnedStyles } = this;
    if (returnedStyles.length) await this.loadLastPrices(returnedStyles).catch(() => undefined);
  }

  // --- What has changed since the bill was left

  get usualLines() {
    const lines = [...this.bill.details].filter(([, line]) => !this.hasOtherPrice(line));
    return lines.map(([key]) => key);
  }

  get typedLines() {
    return [...this.bill.details].flatMap(([key, line]) => (line.isTyped ? key : []));
  }

  takeUp({ usualLines, offerLines = [], agreed, typedLines }: Partial<DraftNotes> = {}) {
    this.usualThen = new Set(usualLines ?? offerLines);
    const typed = typedLines ?? (agreed && Object.keys(agreed));
    for (const line of this.bill.detailItems) {
      const { key, realPrice } = line;
      // A saved sale doesn't say what was typed: it is what nothing else explains.
      const isOther = !this.usualThen.has(key) && this.isPricedByHand(line);
      line.costLike({ realPrice, isTyped: typed?.includes(key) ?? isOther });
      if (isOther) this.kept.add(line);
    }
  }

  /** The lines that had the usual price when the bill was left, and that have another one by now. */
  async findOutdated(): Promise<BillDetailItem[]> {
    const usual = this.bill.detailItems.filter(({ key }) => this.usualThen.has(key));
    this.usualThen.clear();
    for (const line of usual) this.kept.add(line);
    if (!usual.length) return [];
    try {
      await this.readLastPrices();
      await this.readReturns();
    } catch {
      // What the customer paid before is asked for again before he pays.
      return [];
    }
    const { areKnown } = this.bill.formerDeals;
    return usual.filter((line) => (line.num > 0 || areKnown) && this.hasOtherPrice(line));
  }

  /** These lines cost what they cost now; the others keep what was agreed, beside the new list price. */
  renewLines(lines: readonly BillDetailItem[]) {
    for (const line of this.bill.detailItems) line.price = this.bill.getPrice(line.goodsItem);
    for (const line of lines) this.reprice(line);
    this.bill.promotions.match();
  }

  /** The goods, as texts, with what they cost here and what they would cost now. */
  changesOf(lines: readonly BillDetailItem[]) {
    return changedLines(
      lines.map((line) => rowOf(line)),
      lines.map((line) => rowOf(line, this.newPricesOf(line).realPrice)),
    );
  }

  // --- What the customer paid before

  /** What somebody else paid is no price for the next customer, but for pieces that come back of a certain sale. */
  forgetFormer() {
    this.returnNums.clear();
    for (const line of this.lines) {
      if (!this.bill.originOf(line)) line.updateGoods({ lastPrice: null, returnPrice: null });
    }
  }

  private get returnedStyles() {
    return this.bill.detailItems.flatMap(({ num, goodsItem }) => (num < 0 ? goodsItem.spuID : []));
  }

  /** A bill that was left keeps its prices. What is changed next mustn't take for new what came back on it. */
  async readReturns() {
    if (!this.returnedStyles.length) return;
    await this.loadLastPrices(this.returnedStyles, new Set(this.lines));
    this.renewExchanges(true);
  }

  /** Returned goods bring what this customer paid for them, unless somebody agreed on another price. */
  async loadLastPrices(styleIds?: readonly Id[], agreed = this.agreedLines()) {
    const returned = this.lines.filter(({ num }) => num < 0);
    const isRead = await this.readLastPrices(styleIds);
    if (!isRead && this.bill.customer) return;
    const asked = returned.filter((line) => this.bringsWhatWasPaid(line));
    await Promise.all(asked.map((line) => this.loadReturnPrice(line, agreed.has(line))));
    const usual = returned.filter((line) => !asked.includes(line) && !agreed.has(line));
    runInAction(() => {
      for (const line of usual) if (formerPriceOf(line.goodsItem)) this.reprice(line);
    });
  }

  private async readLastPrices(styleIds?: readonly Id[]) {
    const { bill } = this;
    const { customer } = bill;
    if (!customer) {
      runInAction(() => this.forgetFormer());
      return false;
    }
    const priced = this.lines.filter((line) => line.num < 0 || !this.isFixed(line));
    const ids = new Set((styleIds ?? priced.map(({ goodsItem }) => goodsItem.spuID)).map(String));
    if (!ids.size) return false;
    const isAsked = ({ goodsItem }: BillDetailItem) => ids.has(String(goodsItem.spuID));
    const asked = this.lines.filter(isAsked).map(({ goodsItem }) => goodsItem);
    const { enableLastPrice } = stores.commonStore;
    const lastPriceOf = enableLastPrice ? await bill.formerDeals.loadLastPrices(asked) : undefined;
    if (bill.customer?.id !== customer.id) return false;
    runInAction(() => {
      for (const line of this.lines.filter(isAsked)) {
        line.updateGoods({ lastPrice: lastPriceOf?.(line.goodsItem) ?? null });
      }
    });
    return true;
  }

  /** What comes back of a certain sale does so however the shop prices the rest. */
  private bringsWhatWasPaid(line: BillDetailItem) {
    return stores.commonStore.minusPreferentialMoney || Boolean(this.bill.originOf(line));
  }

  /** Pieces of one size that come from several lines of a sale are asked for by themselves. */
  private returnKey(line: BillDetailItem) {
    return [line.goodsItem.key, this.bill.originOf(line)].join();
  }

  /** Prices a line that turns into a return. What somebody agreed on stays. */
  async loadReturnPrice(line: BillDetailItem, isAgreed = false) {
    const { goodsItem } = line;
    const { bill } = this;
    const { customer, formerDeals } = bill;
    if (!this.bringsWhatWasPaid(line)) {
      await this.loadPrice(line);
      return;
    }
    const { spuID, colorID, sizeID } = goodsItem;
    const num = Math.abs(line.num) || 1;
    const former = line.realPrice;
    const key = this.returnKey(line);
    this.returnNums.set(key, num);
    const returnPrice = await formerDeals
      .loadLastReturnPrice(spuID, colorID, sizeID, num, bill.originOf(line))
      .catch(() => undefined);
    const isAskedAnew = this.returnNums.get(key) !== num && (Math.abs(line.num) || 1) !== num;
    const isHis = bill.customer?.id === customer?.id;
    if (returnPrice === undefined || isAskedAnew || !isHis) return;
    const isTyped = line.realPrice !== former && this.hasOtherPrice(line);
    runInAction(() => {
      line.updateGoods({ returnPrice });
      if (!isAgreed && !isTyped)
        line.realPrice = bill.realPriceOf(line.goodsItem, line.price, true);
    });
  }

  /** Further pieces may come from an earlier purchase, or count for an offer. A typed price stays. */
  renewReturns(): Promise<unknown> | undefined {
    const changed = this.bill.detailItems.filter(
      (line) =>
        line.num < 0 &&
        this.bringsWhatWasPaid(line) &&
        // On a bill that was opened again nobody has asked yet, and its prices are agreed.
        line.goodsItem.returnPrice !== undefined &&
        line.realPrice === this.newPricesOf(line).realPrice &&
        -line.num !== (this.returnNums.get(this.returnKey(line)) ?? 1),
    );
    if (changed.length) {
      const loads = changed.map((line) => this.loadReturnPrice(line));
      const renewal = Promise.all([this.renewal, ...loads]).finally(() => {
        if (this.renewal === renewal) this.renewal = undefined;
      });
      this.renewal = renewal;
    }
    return this.renewal;
  }

  reset() {
    this.sold = [];
  }

  /** A sale that is changed may lose goods for others of their style. */
  async readSold() {
    const { type, originData } = this.bill;
    const lines = (originData?.details ?? []).filter((line) => line.num > 0 && !isGiftLine(line));
    const goods = type === 'edit' ? await loadSavedGoods(lines) : [];
    this.sold = goods.map((goodsItem, index) => {
      const { id, num, price, realPrice } = lines[index];
      return { id, goodsItem, num, price: Number(price), realPrice: Number(realPrice) };
    });
  }

  private returnedOf(lines: readonly BillDetailItem[]): Returned[] {
    const { formerDeals } = this.bill;
    // Where nobody has asked, nothing was agreed.
    const returned = lines.filter(
      ({ num, goodsItem }) =>
        num < 0 && goodsItem.returnPrice !== undefined && formerDeals.leavesExchangesOut,
    );
    return returned.map((line) => {
      const { goodsItem, num, price, realPrice } = line;
      // Who gets less for a worn piece doesn't get the new one for less.
      const paid = Math.max(realPrice, this.newPricesOf(line).realPrice);
      return { goodsItem, num: -num, price, paid };
    });
  }

  private get returnedGifts() {
    const { bill } = this;
    return [...bill.giftDetails.values()].filter((line) => bill.originOf(line));
  }

  private broughtBack(entered: readonly BillDetailItem[] = []) {
    const styles = byStyle(this.returnedOf([...this.bill.detailItems, ...entered]));
    for (const { goodsItem, num } of this.returnedGifts) {
      const back = styles.get(goodsItem.spuID) ?? NONE;
      styles.set(goodsItem.spuID, { ...back, free: minus(back.free, num) });
    }
    return styles;
  }

  /** What a changed sale no longer has. */
  private get gone(): Returned[] {
    const { bill, sold } = this;
    const { originData } = bill;
    const isOther = Number(originData?.main.compId) !== Number(bill.customer?.id ?? 0);
    const discount = originData?.main.discount ?? 1;
    const { typedDiscount = discount } = bill;
    const kept = new Map(bill.detailItems.map((line) => [line.originData?.id, line]));
    const lines = sold.map(({ id, goodsItem, num, price, realPrice }) => {
      // Another discount of the whole bill is for this piece, too, unless it had a price of its own.
      const isDiscounted = typedDiscount !== discount && realPrice === discounted(price, discount);
      // Whoever is named since would have had it for less.
      const own = isOther || isDiscounted ? bill.realPriceOf(goodsItem, price) : realPrice;
      const paid = isDiscounted ? own : Math.min(own, realPrice);
      const line = kept.get(id);
      const left = line?.isSaved ? Math.max(0, line.num) : 0;
      return { goodsItem, num: minus(num, left), price: bill.getPrice(goodsItem), paid };
    });
    return lines.filter(({ num }) => num > 0);
  }

  /**
   * Another colour or size keeps the share of its list price that was paid for the piece that comes back for it, whatever
   * goods cost by now, and whatever offers there are: no money moves. Prices that are agreed stay.
   */
  renewExchanges(areAgreed = false) {
    const returned = this.broughtBack();
    const gone = byStyle(this.gone);
    for (const line of this.bill.detailItems) {
      const { spuID, exchanged: known } = line.goodsItem;
      const back = (!line.isSaved && gone.get(spuID)) || returned.get(spuID);
      const exchanged = back && exchange(back, line.num);
      if (known?.share === exchanged?.share && known?.rate === exchanged?.rate) continue;
      const isUsual = !areAgreed && !this.hasOtherPrice(line);
      line.updateGoods({ exchanged });
      if (isUsual) this.reprice(line);
    }
  }

  /** What is entered beside the bill, at the prices that an exchange gives it there. */
  asOnBill(entered: readonly BillDetailItem[]) {
    const returned = this.broughtBack(entered);
    const exchangedOf = ({ goodsItem, num }: BillDetailItem) => {
      const back = returned.get(goodsItem.spuID);
      return back && exchange(back, num);
    };
    for (const line of this.bill.detailItems) exchangedOf(line);
    return entered.map((line) => {
      const exchanged = exchangedOf(line);
      if (!exchanged || this.hasOtherPrice(line)) return line;
      const goodsItem = GoodsItem.copy(line.goodsItem, { exchanged });
      return BillDetailItem.copy(line, { realPrice: this.bill.realPriceOf(goodsItem, line.price) });
    });
  }

  /**
   * How many more of a style would cost what those did that come back. Sizes with prices of their own keep only the share of
   * it.
   */
  exchangesLeft({ spuID, priceBySku }: GoodsItem, entered: readonly BillDetailItem[] = []) {
    const isOwn = ({ goodsItem }: { goodsItem: GoodsItem }) => goodsItem.spuID === spuID;
    if (priceBySku || !this.broughtBack(entered).has(spuID)) return 0;
    const own = [...this.bill.detailItems, ...entered, ...this.returnedGifts].filter(isOwn);
    return Math.max(0, -plus(0, ...own.map(({ num }) => num)));
  }

  /** What one more of a style costs while it is taken for one that comes back. */
  exchangePrice(goodsItem: GoodsItem, entered: readonly BillDetailItem[] = []) {
    const back = this.broughtBack(entered).get(goodsItem.spuID);
    const left = this.exchangesLeft(goodsItem, entered);
    const next = back && left && exchange({ ...back, num: minus(left, back.free) }, 1);
    if (!next) return undefined;
    const exchanged = { share: 1, rate: next.rate };
    const { bill } = this;
    return bill.realPriceOf(GoodsItem.copy(goodsItem, { exchanged }), bill.getPrice(goodsItem));
  }

  /** Gives a line its first price. */
  async loadPrice(line: BillDetailItem) {
    const { bill } = this;
    const { customer } = bill;
    const { goodsItem, price } = line;
    const isReturn = line.num < 0;
    const mayHaveLastPrice = stores.commonStore.enableLastPrice && customer;
    if (mayHaveLastPrice && (isReturn || !this.isFixed(line))) {
      const lastPrice = await bill.formerDeals.lastPriceOf(goodsItem).catch(() => undefined);
      const isHis = bill.customer?.id === customer.id;
      if (lastPrice && isHis) runInAction(() => line.updateGoods({ lastPrice }));
    }
    runInAction(() => {
      line.realPrice = bill.realPriceOf(line.goodsItem, price, isReturn);
    });
  }

  /** Offers whose goods have one price for everybody. A saved sale has those of its day. */
  isFixed({ goodsItem, isSaved, originData }: BillDetailItem) {
    const isOfThen = isSaved && Boolean(originData?.timeLimitDiscountActId);
    return isOfThen || goodsItem.isSpecialPrice || this.bill.promotions.holdsPriceOf(goodsItem);
  }

  /** Lines and picked goods together. */
  private get lines() {
    return [...this.bill.detailItems, ...this.bill.unConfirmDetailsItems];
  }

  private newPricesOf({ goodsItem, num, price: former, isSaved }: BillDetailItem) {
    const { originData, goodsPriceType } = this.bill;
    // A saved sale has the list prices of its day, whatever the goods cost since.
    const isOfThen = isSaved && Number(originData?.main.priceType) === goodsPriceType;
    const price = isOfThen ? former : this.bill.getPrice(goodsItem);
    return { price, realPrice: this.bill.realPriceOf(goodsItem, price, num < 0) };
  }

  private renewLine(line: BillDetailItem, agreed: ReadonlySet<BillDetailItem>) {
    if (!agreed.has(line)) this.reprice(line);
    // What was typed stands beside the list price that the others have.
    else if (line.isTyped) line.price = this.newPricesOf(line).price;
  }

  private reprice(line: BillDetailItem) {
    Object.assign(line, this.newPricesOf(line));
    this.kept.delete(line);
  }

  private hasOtherPrice(line: BillDetailItem) {
    const { price, realPrice } = this.newPricesOf(line);
    return price !== line.price || !line.isAt(realPrice);
  }
}
