import { computedStruct, makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import type { Activity, MatchedActivity } from '../../core/Activity';
import { ActivitySvc } from '../../core/ActivitySvc';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { askTwice } from '../../net/askTwice';
import { isRefusal } from '../../net/isRefusal';
import { afterPaint } from '../../platform/afterPaint';
import { BillApiSvc, type SaleCalculation } from '../editor/BillApiSvc';
import type { BillCustomer } from '../editor/BillCustomer';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { LoadedBill } from '../editor/LoadedBill';
import { isCheaper, timeLimitPrice, timeLimitRulesOf } from '../editor/linePrice';
import { couponLimitOf } from '../paying/coupons/couponLimitOf';
import type { UsedCoupon } from '../paying/coupons/UsableCoupon';
import { coinsPerUnit, RoundMode } from '../RoundMode';
import { coveredStyles, coversGoods, isInShop } from './activity';
import { contentOf } from './contentOf';
import type { SaleEditorStore } from './SaleEditorStore';

type Id = number | string;

export const IN_PROGRESS = { jsonParam: { incDetails: 1, groupFlag: 1, pageSize: 0 } };

const LOADS = {
  fullReduction: () => ActivitySvc.fullReductions(IN_PROGRESS),
  timeLimit: () => ActivitySvc.timeLimitDiscounts(IN_PROGRESS),
  countLimit: () => ActivitySvc.fullCountPrices(IN_PROGRESS),
  buyXFreeY: () => ActivitySvc.fullExempts(IN_PROGRESS),
  common: () => ActivitySvc.commonActivities(IN_PROGRESS),
};

type ActKind = keyof typeof LOADS;

interface Calculation {
  content: string;
  reply: ReturnType<typeof BillApiSvc.calculateSale>;
}

const NO_ACTS: Record<ActKind, Activity[]> = {
  fullReduction: [],
  timeLimit: [],
  countLimit: [],
  buyXFreeY: [],
  common: [],
};

const wireLine = ({ goodsItem, num, price, roundRealPrice }: BillDetailItem) => ({
  tenantSpuId: goodsItem.spuID,
  colorId: goodsItem.colorID,
  sizeId: goodsItem.sizeID,
  num,
  price,
  realPrice: roundRealPrice,
  typeId: num < 0 ? 1 : 0,
});

/** The activities and coupons of a sale, and what they take off it by the server's calculation. */
export class SalePromotions {
  /** The activities in progress. */
  acts = NO_ACTS;
  /** Those that the lines reach, and the ids, as text, of those that the user switched off. */
  matchActs: MatchedActivity[] = [];
  readonly switchedOff = observable.set<string>();
  /** The chosen coupons that the bill uses, and those that wait until its goods are enough for them again. */
  private fitting: UsedCoupon[] = [];
  private waiting: UsedCoupon[] = [];
  /** What the coupons take off. */
  coupMoney = 0;
  calculated?: SaleCalculation = undefined;
  /** What the last calculation was asked for. */
  private calculatedFor = '';

  /** The name that the server had for its offers when those of a kind were read. */
  private readonly namesRead = new Map<ActKind, string | undefined>();
  /** The activities that a changed bill has met: whether they count, the user decides. */
  private knownActs?: Set<Id> = undefined;
  private readonly matches = new NewestRequest();
  private lastMatch?: Promise<void> = undefined;
  /** Nobody knows which activities the bill reaches as it is. */
  private isUnmatched = false;
  private couponError?: Error = undefined;
  /** For which bill the customer's coupons are listed. */
  private listedFor = '';
  private calculation?: Calculation = undefined;

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<
      this,
      | 'bill'
      | 'fitting'
      | 'waiting'
      | 'namesRead'
      | 'knownActs'
      | 'matches'
      | 'lastMatch'
      | 'isUnmatched'
      | 'couponError'
      | 'listedFor'
      | 'calculation'
    >(this, {
      bill: false,
      namesRead: false,
      acts: observableRef,
      matchActs: observableRef,
      fitting: observableRef,
      waiting: false,
      calculated: observableRef,
      timeLimitedStyles: computedStruct,
      knownActs: false,
      matches: false,
      lastMatch: false,
      isUnmatched: false,
      couponError: false,
      listedFor: false,
      calculation: false,
      // Asked for each line: as actions they would cost more than what they tell.
      isDisabled: false,
      covers: false,
      isFullReduced: false,
      holdsPriceOf: false,
      timeLimitOf: false,
    });
  }

  /** What is still being worked out is no matter of the next bill. */
  reset() {
    this.end();
    this.matchActs = [];
    this.switchedOff.clear();
    this.usedCoups = [];
    this.coupMoney = 0;
    this.calculated = undefined;
    this.calculatedFor = '';
    this.knownActs = undefined;
    this.matches.drop();
    this.isUnmatched = false;
    this.calculation = undefined;
  }

  // --- Activities

  get allActs() {
    return Object.values(this.acts).flat();
  }

  /** Those that take money off the bill, while a time-limited discount changes prices. */
  get billActs() {
    const { fullReduction, countLimit, buyXFreeY, common } = this.acts;
    return [...fullReduction, ...countLimit, ...buyXFreeY, ...common];
  }

  /** Those whose goods may be held at their list price. */
  private get heldActs() {
    const { fullReduction, buyXFreeY, common } = this.acts;
    return [...fullReduction, ...buyXFreeY, ...common];
  }

  isDisabled({ id }: Pick<Activity, 'id'>) {
    return this.switchedOff.has(String(id));
  }

  switch({ id }: Pick<Activity, 'id'>, isOn: boolean) {
    if (isOn) this.switchedOff.delete(String(id));
    else this.switchedOff.add(String(id));
  }

  /** An activity that was switched off for a bill stays so. */
  takeUpChoice({ draftNotes, acts = [] }: LoadedBill) {
    const counted = new Set(acts.map(({ actId }) => actId));
    const disabled = draftNotes
      ? this.allActs.filter(({ id }) => draftNotes.disabledActs?.includes(String(id)))
      : this.reachedActs.filter(({ id }) => !counted.has(id));
    for (const act of disabled) this.switch(act, false);
    this.knownActs = new Set(this.reachedActs.map(({ id }) => id));
  }

  /** Corrected to another day, a sale of the same goods costs the same: offers of that day don't begin. */
  private leaveNewActs() {
    const { knownActs, bill } = this;
    const { details = [] } = bill.originData ?? {};
    const sold = details as Parameters<typeof contentOf>[0];
    if (!knownActs || bill.type !== 'edit') return;
    const isAsSold = contentOf(bill.detailItems.map(wireLine)) === contentOf(sold);
    for (const act of this.reachedActs) {
      if (isAsSold && !knownActs.has(act.id)) this.switch(act, false);
      knownActs.add(act.id);
    }
  }

  covers(goodsItem: GoodsItem) {
    return this.heldActs.some((act) => !this.isDisabled(act) && coversGoods(act, goodsItem));
  }

  /** Activities whose goods keep their list price allow no other favour on them. */
  holdsPriceOf(goodsItem: GoodsItem) {
    return Number(stores.commonStore.fullReductionModel) === 0 && this.covers(goodsItem);
  }

  /** The styles whose prices change when the activity is switched. */
  stylesOf(actId: Id): number[] {
    const act = this.heldActs.find(({ id }) => String(id) === String(actId));
    const taken = this.bill.detailItems.filter(({ num }) => num > 0);
    const goods = taken.map(({ goodsItem }) => goodsItem);
    return act ? coveredStyles(act, goods) : [];
  }

  /** A full reduction is in progress for these goods, and the shop wants them marked. */
  isFullReduced(goodsItem: GoodsItem) {
    if (this.bill.isOrder || !stores.commonStore.enableFullReduction) return false;
    const { fullReduction } = this.acts;
    return fullReduction.some((act) => !this.isDisabled(act) && coversGoods(act, goodsItem));
  }

  /** The activities that take money off the bill as it is. */
  get reachedActs() {
    return this.matchActs.filter((act) => act.reachedAct && !this.isDisabled(act));
  }

  /** All together they take off no more than the goods cost. */
  get actMoney() {
    const { bill, reachedActs } = this;
    const sold = bill.detailItems.filter(({ num }) => num > 0);
    const worth = plus(0, ...sold.map(({ roundRealPrice, num }) => times(roundRealPrice, num)));
    const off = plus(0, ...reachedActs.map((act) => act.actMoney ?? 0));
    return bill.toPrice(Math.min(off, worth));
  }

  /** What activities and coupons take off the bill. */
  get money() {
    return plus(this.actMoney, this.coupMoney);
  }

  /** What the customer saves in all. Until the server has worked it out for the bill as it is, the device does. */
  get savings() {
    const { calculated, calculatedFor, bill } = this;
    // The whole bill as text takes a while: it isn't asked for where nothing can be equal.
    if (calculatedFor && calculatedFor === this.calculationForm)
      return Number(calculated?.benefits?.total) || 0;
    return plus(this.money, this.savedOn(bill.detailItems));
  }

  /** By their prices alone. Goods that come back bring theirs back too. */
  savedOn(lines: readonly BillDetailItem[]) {
    const off = lines.map(({ price, num, roundMoney }) => minus(times(price, num), roundMoney));
    return this.bill.toPrice(Math.max(0, plus(0, ...off)));
  }

  /** The ids of the activities that count; -1 tells the server that none does. */
  get actIds(): number[] {
    const ids = this.reachedActs.map(({ id }) => id);
    return ids.length ? ids : [-1];
  }

  /** Reads the activities of a kind. An edited bill keeps the prices that it was sold at. */
  async load(kind: ActKind) {
    const { bill } = this;
    if (bill.isOrder || (kind === 'timeLimit' && bill.type === 'edit')) return;
    const { data } = await LOADS[kind]();
    // The sale may have got another day meanwhile.
    if (bill.type !== 'edit' && !bill.isOfToday) return;
    const { shopId } = stores.commonStore;
    const rows = data?.rows ?? [];
    this.namesRead.set(kind, data?.offers);
    const acts = kind === 'fullReduction' ? rows.filter((act) => isInShop(act, shopId)) : rows;
    bill.prices.keepUsual(() => {
      this.acts = { ...this.acts, [kind]: acts };
    });
    if (bill.details.size) this.matchAnew();
  }

  /** None holds for the bill, or none of a kind. */
  end(kind?: ActKind) {
    this.acts = kind ? { ...this.acts, [kind]: [] } : NO_ACTS;
    if (kind) this.namesRead.delete(kind);
    else this.namesRead.clear();
  }

  /** Somebody has changed offers since they were read, or the time of one has come or gone. */
  get areOutdated() {
    const name = this.calculated?.offers;
    const read = [...this.namesRead.values()];
    return name !== undefined && read.some((former) => former !== undefined && former !== name);
  }

  // --- Time-limited discounts

  private get timeLimitRules() {
    return timeLimitRulesOf(this.acts.timeLimit);
  }

  /** What makes these goods cheaper for some time than they are otherwise. Those on special offer keep theirs. */
  timeLimitOf(goodsItem: GoodsItem, usual: number) {
    const rule = this.timeLimitRules.get(goodsItem.tenantSpuId);
    if (!rule || goodsItem.isSpecialPrice) return undefined;
    const price = this.bill.getPrice(goodsItem);
    if (!price) return rule;
    return isCheaper(rule, price) && timeLimitPrice(rule, price) <= usual ? rule : undefined;
  }

  /** The lines that a time-limited discount prices, by line key. */
  get timeLimitedLines() {
    const { bill } = this;
    const priced = new Map<string, BillDetailItem>();
    if (!this.timeLimitRules.size) return priced;
    for (const [key, line] of bill.details) {
      const rule = line.num > 0 && this.timeLimitOf(line.goodsItem, line.price);
      if (!rule) continue;
      const price = bill.toPrice(timeLimitPrice(rule, line.price));
      if (bill.toPrice(line.realPrice) === price) priced.set(key, line);
    }
    return priced;
  }

  /** Their styles, as text. */
  get timeLimitedStyles() {
    const lines = this.timeLimitedLines.values();
    return new Set(Array.from(lines, ({ goodsItem }) => String(goodsItem.spuID)));
  }

  // --- What the server works out

  /** Asks the server which activities the lines reach; a failure leaves what was known. */
  match() {
    this.lastMatch = this.matches.run((isNewest) => this.matchActivities(isNewest));
    return this.lastMatch;
  }

  /** The same when the user sees what he has scanned; of several pieces only the last one asks. */
  matchSoon() {
    this.calculatedFor = '';
    this.lastMatch = this.matches.run(async (isNewest) => {
      await new Promise<void>((resolve) => afterPaint(resolve));
      if (isNewest()) await this.matchActivities(isNewest);
    });
  }

  /** The answer for the bill as it is by then: more may be scanned while it is awaited. */
  private async matched() {
    let match: Promise<void> | undefined;
    while (match !== this.lastMatch) {
      match = this.lastMatch;
      await match;
    }
  }

  /** Waits for what the server is still working out, so that nobody pays an older amount. */
  async settle() {
    await this.matched();
    this.dropUnfit();
    if (this.usedCoups.length || this.coupMoney) await this.recalculate();
    // Another server may not know what is owed for them.
    else if (this.bill.takesBack) await askTwice(() => this.calculate()).catch(() => undefined);
  }

  /** An activity may have ended since it was matched. */
  matchAnew() {
    this.calculation = undefined;
    this.calculatedFor = '';
    return this.match();
  }

  /** Gives activities that couldn't be read another chance, and tells whether they are known. */
  async areKnown() {
    await this.matched();
    if (this.isUnmatched) await this.match();
    return !this.isUnmatched;
  }

  private async matchActivities(isNewest: () => boolean) {
    const { bill } = this;
    const renewed = bill.prices.renewReturns();
    if (renewed) {
      await renewed;
      if (!isNewest()) return;
    }
    bill.prices.renewExchanges();
    // What a changed bill was sold with may have ended since.
    const formerActs = (bill.type === 'edit' && bill.originData?.acts) || [];
    const hasActs = formerActs.length + this.billActs.length > 0;
    if (bill.isOrder || !hasActs || !bill.details.size) {
      this.isUnmatched = false;
      runInAction(() => {
        this.matchActs = [];
        this.switchedOff.clear();
      });
    } else {
      const jsonParam = {
        main: {
          proDate: bill.date,
          compId: bill.customer?.id ?? '',
          shopId: stores.commonStore.shopId,
          id: bill.savedBill?.id,
        },
        details: bill.detailItems.map((line) => ({
          ...wireLine(line),
          money: times(line.roundRealPrice, line.num),
        })),
      };
      const ask = () => ActivitySvc.match({ jsonParam });
      const reply = await askTwice(ask).catch(() => undefined);
      if (!isNewest()) return;
      this.isUnmatched = !reply;
      if (reply) {
        runInAction(() => {
          this.matchActs = reply.data?.rows ?? [];
          this.leaveNewActs();
        });
      }
    }
    await this.loadCoupons(isNewest);
  }

  /** What the server is to work out, as text. */
  private get calculationForm() {
    const { salesRoundoffMode: mode } = stores.commonStore;
    return JSON.stringify({
      ...this.question,
      couponKeys: this.couponKeys,
      // Other servers round to whole units or not at all.
      salesRoundOffMode: coinsPerUnit(mode) ? RoundMode.None : mode,
    });
  }

  /** Lets the server work out what activities and coupons take off the bill. */
  async calculate() {
    const content = this.calculationForm;
    if (content !== this.calculation?.content) {
      const reply = BillApiSvc.calculateSale({ jsonParam: JSON.parse(content) });
      this.calculation = { content, reply };
    }
    const { calculation } = this;
    try {
      const { data } = await calculation.reply;
      if (calculation !== this.calculation) return;
      runInAction(() => {
        this.coupMoney = data?.coupMoney ?? 0;
        this.calculated = data;
        this.calculatedFor = calculation.content;
      });
    } catch (error) {
      if (calculation === this.calculation) this.calculation = undefined;
      // What somebody else owed, or for other goods, is no matter of this bill.
      if (this.calculatedFor !== this.calculationForm) {
        runInAction(() => {
          this.calculated = undefined;
          this.calculatedFor = '';
        });
      }
      throw error;
    }
  }

  /** The goods, and for whom, where and when they are sold. */
  get question() {
    const { customer, savedBill, date, detailItems } = this.bill;
    return {
      actIds: this.actIds,
      main: {
        proDate: date,
        compId: customer?.id,
        shopId: stores.commonStore.shopId,
        vipId: customer?.vipId,
        id: savedBill?.id,
      },
      details: detailItems.map((line) => ({ ...wireLine(line), money: line.roundMoney })),
    };
  }

  /** Has the server tell what has changed. */
  async hearNews() {
    this.calculation = undefined;
    await this.recalculate();
  }

  private async recalculate() {
    try {
      await this.calculate();
    } catch (error) {
      if (isRefusal(error) && this.usedCoups.length && !this.bill.sent) {
        await this.matchAnew();
        this.dropRefused();
        await this.calculate().catch(() => undefined);
      }
      throw error;
    }
  }

  // --- Coupons

  /** The customer has some, and the bill can take them. */
  get hasCoupons() {
    return !this.bill.isOrder && Boolean(this.bill.customer?.haveCoup);
  }

  get usedCoups() {
    return this.fitting;
  }

  set usedCoups(chosen: UsedCoupon[]) {
    this.fitting = chosen;
    this.waiting = [];
  }

  get couponTitle(): string {
    const { length } = this.usedCoups;
    if (length === 1) return this.usedCoups[0].subTitle ?? '';
    return length ? t('selectedCouponCount', { usedCoupsLength: length }) : t('canSelCoupons');
  }

  get couponKeys() {
    return this.usedCoups.map(({ coupId, mineId }) => ({ coupId, mineId }));
  }

  /**
   * Those that the customer has no longer, or that don't fit the goods, would keep the bill from being saved. A sale without
   * an answer may have used them itself.
   */
  private dropUnfit() {
    const { usableCoups } = this.bill.customer ?? {};
    const isListed = usableCoups && this.listedFor === JSON.stringify(this.question);
    if (!isListed || this.bill.sent) return;
    const fitting = usableCoups.filter(({ usableFlag }) => usableFlag === 1);
    const ids = new Set(fitting.map(({ mineId }) => mineId));
    const unfit = this.fitting.filter(({ mineId }) => !ids.has(mineId));
    if (!unfit.length) return;
    this.waiting = [...this.waiting, ...unfit];
    this.fitting = this.fitting.filter((coupon) => !unfit.includes(coupon));
  }

  /** The server has refused them. Where each of them fits, they don't do so together: the first ones stay. */
  dropRefused() {
    const { usedCoups } = this;
    this.dropUnfit();
    if (this.usedCoups === usedCoups) this.fitting = usedCoups.slice(0, -1);
  }

  /** Makes sure that the customer's coupons are those for the bill as it is. */
  async readCoupons() {
    await this.matched();
    if (this.couponError) await this.match();
    if (this.couponError) throw this.couponError;
  }

  private async loadCoupons(isCurrent: () => boolean) {
    const { bill } = this;
    const { customer } = bill;
    this.couponError = undefined;
    // The last one that he had may have been used at another till.
    if (!customer || !(this.hasCoupons || this.usedCoups.length)) return;
    const jsonParam = this.question;
    const reply = await askTwice(() => BillApiSvc.fetchUsableCoupons({ jsonParam })).catch(
      (error: Error) => error,
    );
    if (!isCurrent() || bill.customer?.id !== customer.id) return;
    if (reply instanceof Error) {
      this.couponError = reply;
      return;
    }
    this.listedFor = JSON.stringify(jsonParam);
    const { usableCoups = [], optiCoup = [] } = reply.data ?? {};
    const sold = bill.detailItems.filter(({ num }) => num > 0);
    const couponNumLimit = couponLimitOf(
      stores.commonStore.businessParams.sales_bill_coupon_num_limit,
      plus(0, ...sold.map(({ num }) => num)),
    );
    runInAction(() => {
      Object.assign(bill.customer as BillCustomer, { usableCoups, optiCoup, couponNumLimit });
      const listed = new Map(usableCoups.map((coupon) => [coupon.mineId, coupon]));
      const fits = ({ mineId }: UsedCoupon) => listed.get(mineId)?.usableFlag === 1;
      const chosen = [...this.fitting, ...this.waiting.filter(fits)];
      this.waiting = this.waiting.filter((coupon) => !fits(coupon));
      // A draft has only their names.
      this.fitting = chosen.map((used) => listed.get(used.mineId) ?? used);
    });
  }
}
