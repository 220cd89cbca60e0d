import {
  action,
  computed,
  computedStruct,
  makeObservable,
  observable,
  observableRef,
  runInAction,
} from 'mobx';
import type { Activity, MatchedActivity } from '../../core/Activity';
import { minus, plus, times } from '../../core/DecimalMath';
import { stores } from '../../core/stores';
import { DbSyncCore } from '../../db/DbSyncCore';
import type { GoodsItem } from '../../db/GoodsItem';
import { askTwice } from '../../net/askTwice';
import { RequestSvc } from '../../net/RequestSvc';
import { BillType } from '../BillType';
import { assertDiscounts } from '../editor/assertDiscounts';
import { BillApiSvc, type SaleCalculation } from '../editor/BillApiSvc';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { discounted, timeLimitPrice } from '../editor/linePrice';
import type { SPUItem } from '../editor/SPUItem';
import type { UsedCoupon } from '../paying/coupons/UsableCoupon';
import { coveredStyles, coversGoods, isInShop } from './activity';
import { type StyleRow, saleSections } from './saleSections';

type Id = number | string;

const ACTS_IN_PROGRESS = { jsonParam: { incDetails: 1, groupFlag: 1, pageSize: 0 } };

const wireLine = ({ goodsItem, num, price, roundRealPrice }: BillDetailItem) => ({
  tenantSpuId: goodsItem.spuID,
  colorId: goodsItem.colorID,
  sizeId: goodsItem.sizeID,
  num,
  price,
  realPrice: roundRealPrice,
  typeId: num < 0 ? 1 : 0,
});

/** What the goods of a sale cost: price type, discount, activities and what the customer paid last. */
export abstract class SalePriceStore extends CoreBillEditorStore {
  readonly billType = BillType.SALE;
  readonly priceType = 'sale';

  /** Platforms whose group-buy vouchers the shop takes. */
  fovarPlatforms: unknown[] = [];
  usedCoups: UsedCoupon[] = [];
  /** The server's last calculation of activities and coupons. */
  coupMoney = 0;
  serFullchekResult: SaleCalculation | null = null;

  private newestMatch = 0;
  protected lastMatch?: Promise<void>;
  /** Nobody knows which activities the bill reaches as it is. */
  private isUnmatched = false;
  private calculation?: { content: string; reply: ReturnType<typeof BillApiSvc.calculateSale> };

  constructor() {
    super();
    makeObservable(this, {
      billPriceType: computed,
      fovarPlatforms: observableRef,
      usedCoups: observableRef,
      coupMoney: observable,
      serFullchekResult: observableRef,
      actMoney: computed,
      tldStyleIds: computedStruct,
      saleSections: computed,
      saleSpuSections: computed,
      updatePrice: action,
      updatePriceByTLDAct: action,
      restorePriceByTLDAct: action,
    });
  }

  /** The price type of the whole bill, by the name that it has now. */
  get billPriceType() {
    const { availablePriceList } = stores.priceTypeStore;
    const value = this.goodsPriceType;
    const type = availablePriceList.find(({ codeValue }) => String(codeValue) === String(value));
    return { name: type?.codeName ?? '', value };
  }

  // --- Activities

  override isActionGoods(goodsItem: GoodsItem) {
    return this.heldActs.some((act) => !this.isDisabled(act) && coversGoods(act, goodsItem));
  }

  /** The styles whose prices change when the activity is switched. */
  actionGoodsSpuIds(actId: Id): number[] {
    const act = this.heldActs.find(({ id }) => String(id) === String(actId));
    const taken = this.detailItems.filter(({ num }) => num > 0);
    return act
      ? coveredStyles(
          act,
          taken.map(({ goodsItem }) => goodsItem),
        )
      : [];
  }

  get enableFullReduction() {
    return !this.isOrder && Boolean(stores.commonStore.enableFullReduction);
  }

  /** The full reduction in progress. */
  get currFRAction() {
    return this.enableActs.find((act) => !this.isDisabled(act));
  }

  /** The activities that take money off the bill. */
  get reachedActs() {
    return this.matchActs.filter((act) => act.reachedAct && !this.isDisabled(act));
  }

  get actMoney() {
    return this.toPrice(plus(0, ...this.reachedActs.map((act) => act.actMoney ?? 0)));
  }

  /** The styles that a time-limited discount prices, as text. */
  get tldStyleIds() {
    return new Set(
      Array.from(this.tldDetails.values(), ({ goodsItem }) => String(goodsItem.spuID)),
    );
  }

  get tldPrefMoney() {
    const saved = [...this.tldDetails.values()].map(({ price, roundRealPrice, num }) =>
      times(minus(price, roundRealPrice), num),
    );
    return this.toPrice(plus(0, ...saved));
  }

  /** What the bill saves, by where it comes from; nothing when it saves nothing. */
  get preferential() {
    const { reachedActs, coupMoney, tldPrefMoney } = this;
    if (!coupMoney && !reachedActs.length && !tldPrefMoney) return undefined;
    const isFullReduction = (act: MatchedActivity) =>
      this.enableActs.some(({ id }) => id === act.id);
    const moneyOf = (acts: MatchedActivity[]) => plus(0, ...acts.map((act) => act.actMoney ?? 0));
    return {
      fr: moneyOf(reachedActs.filter(isFullReduction)),
      countLimit: moneyOf(reachedActs.filter((act) => !isFullReduction(act))),
      coup: coupMoney,
      tldPrefMoney,
    };
  }

  get saleSections() {
    const rows = (lines: Map<string, BillDetailItem>, isGift: boolean) =>
      Array.from(lines, ([key, item]) => ({ key: `${key}-${isGift}`, item, line: item, isGift }));
    return saleSections(
      [...rows(this.details, false), ...rows(this.giftDetails, true)],
      this.promotions,
    );
  }

  get saleSpuSections() {
    const rows = (isGift: boolean) =>
      Array.from(isGift ? this.giftSPUDetails : this.orderedStyles, ([id, item]) => {
        const data = item.detailItems;
        const row: StyleRow = { item, data: item.isCollapse ? data : [] };
        return { key: `${id}-${isGift}`, item: row, line: data[0], isGift };
      });
    return saleSections([...rows(false), ...rows(true)], this.promotions);
  }

  async loadEnableActs() {
    if (this.isOrder) return;
    const { data } = await RequestSvc.loadCurrFullReduction({
      jsonParam: { groupFlag: 1, incDetails: 1, pageSize: 0 },
    });
    const { shopId } = stores.commonStore;
    this.takeOffers(() => {
      this.enableActs = (data?.rows ?? []).filter((act) => isInShop(act, shopId));
    });
  }

  async loadTimeLimitDiscountActs() {
    if (this.type !== 'edit') {
      await this.loadActs('enableTLDActs', RequestSvc.loadTimeLimitDiscounts);
    }
  }

  loadCountLimitActs() {
    return this.loadActs('enableCountLimitActs', RequestSvc.loadFullCountPrices);
  }

  loadBuyXFreeYActs() {
    return this.loadActs('enableBuyXFreeYActs', RequestSvc.loadFullExempts);
  }

  loadCommonActs() {
    return this.loadActs('enableCommonActs', RequestSvc.loadCommonActs);
  }

  async loadFavorPlatforms() {
    if (this.isOrder) return;
    const { data } = await BillApiSvc.fetchVoucherPlatforms();
    runInAction(() => {
      this.fovarPlatforms = data?.platforms ?? [];
    });
  }

  /** What is still being worked out is no matter of the next bill. */
  override reset() {
    super.reset();
    this.newestMatch += 1;
    this.isUnmatched = false;
    this.calculation = undefined;
  }

  /** Asks the server which activities the lines reach; a failure leaves what was known. */
  checkActStatus() {
    this.lastMatch = this.matchActivities();
    return this.lastMatch;
  }

  /** Waits for what the server is still working out, so that nobody pays an older amount. */
  async settleCalculation() {
    await this.lastMatch;
    if (this.reachedActs.length || this.usedCoups.length || this.coupMoney) {
      await this.loadSerCalcuSum();
    }
  }

  /** An activity may have ended since it was matched. */
  protected calculateAnew() {
    this.calculation = undefined;
    return this.checkActStatus();
  }

  /** Gives activities that couldn't be read another chance, and tells whether they are known. */
  async knowsActivities() {
    await this.lastMatch;
    if (this.isUnmatched) await this.checkActStatus();
    return !this.isUnmatched;
  }

  private async matchActivities() {
    this.newestMatch += 1;
    const match = this.newestMatch;
    const isNewest = () => match === this.newestMatch;
    // What a changed bill was sold with may have ended since.
    const hasActs = [
      (this.type === 'edit' && this.originData?.acts) || [],
      this.enableActs,
      this.enableCountLimitActs,
      this.enableBuyXFreeYActs,
      this.enableCommonActs,
    ].some((acts) => acts.length);
    if (this.isOrder || !hasActs || !this.details.size) {
      this.isUnmatched = false;
      runInAction(() => {
        this.matchActs = [];
        this.userDisableActs.clear();
      });
    } else {
      const jsonParam = {
        main: {
          proDate: this.date,
          compId: this.customer?.id ?? '',
          shopId: stores.commonStore.shopId,
          id: this.savedBill?.id,
        },
        details: this.detailItems.map((line) => ({
          ...wireLine(line),
          money: times(line.roundRealPrice, line.num),
        })),
      };
      const ask = () => RequestSvc.loadFullReductionResult({ jsonParam });
      const reply = await askTwice(ask).catch(() => undefined);
      if (!isNewest()) return;
      this.isUnmatched = !reply;
      if (reply) {
        runInAction(() => {
          this.matchActs = reply.data?.rows ?? [];
        });
      }
    }
    await this.loadCoups(isNewest);
  }

  /** Lets the server work out what activities and coupons take off the bill. */
  async loadSerCalcuSum() {
    const jsonParam = {
      ...this.calculationParam,
      couponKeys: this.couponKeys,
      salesRoundOffMode: stores.commonStore.salesRoundoffMode,
      details: this.calculatedLines,
    };
    const content = JSON.stringify(jsonParam);
    if (content !== this.calculation?.content) {
      const reply = BillApiSvc.calculateSale({ jsonParam });
      this.calculation = { content, reply };
    }
    const { calculation } = this;
    try {
      const { data } = await calculation.reply;
      if (calculation !== this.calculation) return;
      runInAction(() => {
        this.coupMoney = data?.coupMoney ?? 0;
        this.serFullchekResult = data;
      });
    } catch (error) {
      if (calculation === this.calculation) this.calculation = undefined;
      throw error;
    }
  }

  // Whichever way goods come onto the bill or change there, activities and coupons follow them.

  override commitGoodsItems() {
    super.commitGoodsItems();
    this.checkActStatus();
  }

  override commitDetailItems(spuItem: SPUItem, isGift = false) {
    super.commitDetailItems(spuItem, isGift);
    this.checkActStatus();
  }

  override updateDetailItem(line: BillDetailItem) {
    super.updateDetailItem(line);
    this.checkActStatus();
  }

  override deleteDetailItem(key: string, isGift = false) {
    super.deleteDetailItem(key, isGift);
    this.checkActStatus();
  }

  override deleteSPUItem(spuId: Id, isGift = false) {
    super.deleteSPUItem(spuId, isGift);
    this.checkActStatus();
  }

  // --- Discount and price type

  setDefaultDiscount() {
    if (stores.commonStore.discountMode !== '2') this.updateDiscount(this.defaultDiscount);
  }

  setDefaultPriceType() {
    const { enableMultiplePrice, defaultPriceType } = stores.commonStore;
    return this.updatePriceTypeWithCode(enableMultiplePrice ? defaultPriceType : 1);
  }

  override updateDiscount(rate: number) {
    super.updateDiscount(rate);
    for (const line of this.allLines) {
      const { goodsItem, num } = line;
      const isFree =
        !this.timeLimitRules.has(goodsItem.tenantSpuId) && !this.isHeldAtListPrice(goodsItem);
      if (num < 0) line.updateDiscount(this.returnRate(this.discount));
      else if (isFree) line.updateDiscount(this.discount);
    }
    this.checkActStatus();
  }

  async updatePriceTypeWithCode(code: Id) {
    runInAction(() => {
      this.setPriceType(code);
      this.updatePrice();
    });
  }

  /** Prices all lines anew, or those of some styles, and everything that is still being picked. */
  updatePrice(styleIds: readonly Id[] = []) {
    const wanted = new Set(styleIds.map(String));
    for (const [id, style] of [...this.SPUDetails, ...this.giftSPUDetails]) {
      if (!wanted.size || wanted.has(id)) style.price = this.getPrice(style.goodsItem);
    }
    for (const line of this.detailItems) {
      if (!wanted.size || wanted.has(String(line.goodsItem.spuID))) this.reprice(line);
    }
    for (const line of this.unConfirmDetailsItems) this.reprice(line);
    this.checkActStatus();
  }

  /** Priced anew, a line would cost something else. */
  protected get hasOtherPrices() {
    return this.allLines.some((line) => this.hasOtherPrice(line));
  }

  /** Somebody has changed what goods cost, and this device hasn't heard of it yet. */
  protected async readPricesAgain() {
    const former = new Map(this.detailItems.map((line) => [line, line.price]));
    try {
      await DbSyncCore.syncDataWithTypes(['dres_style', 'dres_shop_sku']);
      await this.dbGoodsUpdateHandler({ spuIds: [...this.SPUDetails.keys()] });
    } catch {
      // The refusal says what is wrong; the next one reads them again.
      return;
    }
    const changed = this.detailItems.filter((line) => former.get(line) !== line.price);
    if (changed.length)
      runInAction(() => this.updatePrice(changed.map((line) => line.goodsItem.spuID)));
  }

  updatePriceByTLDAct() {
    if (this.type === 'edit') return;
    for (const line of this.ruledLines) this.reprice(line);
  }

  /** The price that the lines would have without the time-limited discount. */
  restorePriceByTLDAct() {
    if (this.type === 'edit') return;
    for (const line of this.ruledLines) this.reprice(line, false);
  }

  /** The bill was begun on another day: the offers of then have ended for it, and today's hold. */
  protected renewOffers(formerLines: readonly string[] = []) {
    for (const line of this.detailItems) {
      const { key, goodsItem, price, num, realPrice } = line;
      const isUsual = realPrice === this.realPriceOf(goodsItem, price, num < 0, false);
      if (formerLines.includes(key) ? !this.tldDetails.has(key) : isUsual) this.reprice(line);
    }
  }

  // --- What the customer paid before

  async loadDetailItemsLastPrice(styleIds?: readonly Id[]) {
    const { customer } = this;
    if (!customer) {
      runInAction(() => this.forgetFormerPrices());
      return;
    }
    const priced = this.allLines.filter(
      ({ goodsItem }) => !goodsItem.isSpecialPrice && !this.isHeldAtListPrice(goodsItem),
    );
    const ids = [...new Set(styleIds ?? priced.map(({ goodsItem }) => goodsItem.spuID))];
    if (!ids.length) return;
    const { enableLastPrice } = stores.commonStore;
    const rows = enableLastPrice ? await this.formerDeals.loadLastSalePriceV2(ids.join()) : [];
    if (this.customer?.id !== customer.id) return;
    const prices = new Map(
      rows.map((row) => [`${row.tenantSpuId}_${row.colorId ?? 0}_${row.sizeId ?? 0}`, row.price]),
    );
    const wanted = new Set(ids.map(String));
    runInAction(() => {
      for (const line of this.allLines) {
        const { spuID, key } = line.goodsItem;
        if (wanted.has(String(spuID))) line.updateGoods({ lastPrice: prices.get(key) ?? null });
      }
    });
    if (!stores.commonStore.minusPreferentialMoney) return;
    const returned = this.allLines.filter(({ num }) => num < 0);
    await Promise.all(returned.map((line) => this.loadReturnPrice(line)));
  }

  /** Prices a line that turns into a return. */
  async loadReturnPrice(line: BillDetailItem) {
    const { goodsItem } = line;
    const isRuled = this.timeLimitRules.has(goodsItem.tenantSpuId);
    if (!stores.commonStore.minusPreferentialMoney || (isRuled && !this.customer)) {
      await this.loadGetPrice(line, true);
      return;
    }
    const { spuID, colorID, sizeID } = goodsItem;
    const price = await this.formerDeals
      .loadLastReturePrice(spuID, colorID, sizeID)
      .catch(() => undefined);
    if (price == null) return;
    runInAction(() => {
      line.updateGoods({ returnPrice: Number(price) });
      line.realPrice = Number(price);
    });
  }

  /** Gives a line its first price, on wish without a time-limited discount. */
  async loadGetPrice(line: BillDetailItem, ignoresRule = false) {
    const { goodsItem, price } = line;
    const rule = ignoresRule ? undefined : this.timeLimitRules.get(goodsItem.tenantSpuId);
    const setPrice = (realPrice: number) => {
      runInAction(() => {
        line.realPrice = realPrice;
      });
    };
    if (rule) return setPrice(timeLimitPrice(rule, price));
    if (goodsItem.isSpecialPrice || this.isHeldAtListPrice(goodsItem)) return setPrice(price);
    if (this.customer && stores.commonStore.enableLastPrice) {
      const rows = await this.formerDeals.loadLastSalePriceV2(goodsItem.spuID).catch(() => []);
      const row = rows.find(
        ({ colorId, sizeId }) =>
          Number(colorId ?? 0) === Number(goodsItem.colorID ?? 0) &&
          Number(sizeId ?? 0) === goodsItem.sizeID,
      );
      if (Number(row?.price)) {
        runInAction(() => line.updateGoods({ lastPrice: Number(row?.price) }));
        return setPrice(Number(row?.price));
      }
    }
    setPrice(discounted(price, this.discountOf(goodsItem, line.num < 0)));
  }

  /** Refuses goods that are cheaper than the user may sell them. */
  async commitGoodsItemsAsync() {
    assertDiscounts(this.unConfirmDetailsItems, this.minDiscount);
    await this.commitGoodsItems();
  }

  // --- For the stores built on this one

  /** The ids of the activities that count; -1 tells the server that none does. */
  protected get actIds(): number[] {
    const ids = this.reachedActs.map(({ id }) => id);
    return ids.length ? ids : [-1];
  }

  /** The discount of a sale without a customer. */
  protected get defaultDiscount() {
    const { discountMode, systemParam } = stores.commonStore;
    const { unified_sales_discount: unified, discount_for_guest: guest } = systemParam;
    if (discountMode === '2') return 1;
    return Number(discountMode === '3' ? unified : guest) || 1;
  }

  protected setPriceType(code: Id) {
    this.goodsPriceType = Number(code);
  }

  /** For whom, where and when the server works out activities and coupons. */
  protected get calculationParam() {
    const { customer, savedBill } = this;
    return {
      actIds: this.actIds,
      main: {
        proDate: this.date,
        compId: customer?.id,
        shopId: stores.commonStore.shopId,
        vipId: customer?.vipId,
        id: savedBill?.id,
      },
    };
  }

  protected get calculatedLines() {
    return this.detailItems.map((line) => ({ ...wireLine(line), money: line.roundMoney }));
  }

  protected get couponKeys() {
    return this.usedCoups.map(({ coupId, mineId }) => ({ coupId, mineId }));
  }

  protected override discountOf(goodsItem: GoodsItem, isReturn: boolean) {
    const rate = super.discountOf(goodsItem, isReturn);
    return isReturn ? this.returnRate(rate) : rate;
  }

  /** Nobody gets more back than goods usually cost because the bill says 200 %. */
  private returnRate(rate: number) {
    return Math.min(rate, Math.max(1, this.usualDiscount));
  }

  protected abstract get usualDiscount(): number;

  /** Leaves the customer's coupons that fit the bill. */
  protected abstract loadCoups(isCurrent: () => boolean): Promise<void>;

  /** What somebody else paid is no price for the next customer. */
  protected forgetFormerPrices() {
    for (const line of this.allLines) line.updateGoods({ lastPrice: null, returnPrice: null });
  }

  /** Lines and picked goods together. */
  protected get allLines() {
    return [...this.detailItems, ...this.unConfirmDetailsItems];
  }

  private get ruledLines() {
    return this.allLines.filter(({ goodsItem }) => this.timeLimitRules.has(goodsItem.tenantSpuId));
  }

  /** The activities whose goods may be held at their list price. */
  private get heldActs() {
    return [...this.enableActs, ...this.enableBuyXFreeYActs, ...this.enableCommonActs];
  }

  private get promotions() {
    return {
      acts: [
        ...this.enableActs,
        ...this.enableCountLimitActs,
        ...this.enableBuyXFreeYActs,
        ...this.enableCommonActs,
      ],
      matchActs: this.matchActs,
      isDisabled: (act: Activity) => this.isDisabled(act),
    };
  }

  private isDisabled({ id }: Pick<Activity, 'id'>) {
    return this.userDisableActs.has(String(id));
  }

  private newPricesOf({ goodsItem, num }: BillDetailItem, withRule = true) {
    const price = this.getPrice(goodsItem);
    return { price, realPrice: this.realPriceOf(goodsItem, price, num < 0, withRule) };
  }

  private reprice(line: BillDetailItem, withRule = true) {
    Object.assign(line, this.newPricesOf(line, withRule));
  }

  private async loadActs(
    list: 'enableTLDActs' | 'enableCountLimitActs' | 'enableBuyXFreeYActs' | 'enableCommonActs',
    load: typeof RequestSvc.loadCommonActs,
  ) {
    if (this.isOrder) return;
    const { data } = await load(ACTS_IN_PROGRESS);
    this.takeOffers(() => {
      this[list] = data?.rows ?? [];
    });
  }

  /** Goods may be on the bill already. What costs the usual follows, what somebody priced stays. */
  private takeOffers(take: () => void) {
    const lines = this.type === 'edit' ? [] : [...this.detailItems, ...this.unConfirmDetailsItems];
    const usual = lines.filter((line) => !this.hasOtherPrice(line));
    runInAction(() => {
      take();
      for (const line of usual) this.reprice(line);
    });
    if (this.details.size) this.checkActStatus();
  }

  private hasOtherPrice(line: BillDetailItem) {
    const { price, realPrice } = this.newPricesOf(line);
    return price !== line.price || realPrice !== line.realPrice;
  }
}
