import { makeAutoObservable, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { NewestAnswer } from '../../core/loading/NewestAnswer';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { saveStep } from '../../core/saving/saveStep';
import { stores } from '../../core/stores';
import { AppLogger } from '../../core/usage/AppLogger';
import { CustomerApiSvc } from '../../customer/CustomerApiSvc';
import type { CustomerFigures } from '../../customer/CustomerFigures';
import { VipCardApi } from '../../customer/card/VipCardApi';
import { customerProviderLookup } from '../../customer/customerProviderLookup';
import { freeBalance } from '../../customer/heldMoney';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { askTwice } from '../../net/askTwice';
import type { BillCustomer } from '../editor/BillCustomer';
import type { BillDetailItem } from '../editor/BillDetailItem';
import type { DraftNotes } from '../editor/LoadedBill';
import { priceTypeInUse } from '../editor/salePriceType';
import { openThen } from '../payment/openThen';
import type { SaleEditorStore } from './SaleEditorStore';
import { usualDiscount } from './usualDiscount';

const CUSTOMER = { traderKind: 2, traderCap: 2 };
const PRICE_TYPES = 5;

/** The same function each time: where that fails for every customer, it is asked for again once. */
const readPointsRules = () => stores.commonStore.loadScoreGenerateRules();

/** Money that nobody could tell isn't 0. */
const UNKNOWN = {
  balance: undefined,
  storedBalance: undefined,
  giftBalance: undefined,
  deposits: undefined,
  unpaidOrders: undefined,
  score: undefined,
  vipId: 0,
  cardNo: '',
  haveAct: false,
  haveCoup: false,
  vipFlag: false,
};

function figuresOf(data: CustomerFigures = {}) {
  return {
    balance: data.balance,
    storedBalance: data.storedBalance,
    giftBalance: data.giftBalance ?? 0,
    score: data.score,
    orderRestMoney: data.orderRestMoney ?? '0',
    deposits: data.deposits,
    unpaidOrders: data.unpaidOrders,
    vipId: data.vipId ?? 0,
    cardNo: data.cardNo ?? '',
    haveAct: data.haveAct ?? false,
    haveCoup: data.haveCoup ?? false,
    vipFlag: Number(data.vipFlag ?? 0) === 1,
  };
}

const logFailure = ({ message }: Error) =>
  AppLogger.logDefault(`销售开单用户基础数据获取失败：${message}`);

type Id = number | string;
type Terms = NonNullable<DraftNotes['terms']>;
type Lines = ReadonlySet<BillDetailItem>;
type Confirm = () => Promise<boolean>;
type Check = (customer: BillCustomer) => Promise<boolean>;

const yes = async () => true;
const toNumber = (value: unknown) => Number(value) || 0;

/** How the customer of a sale is chosen, which prices he gets, and what of his money can pay it. */
export class SaleBuyer {
  /** The finance record of an edited bill: balances are told as if it had never been. */
  finIoId = 0;
  /** So much of what his deposit covers is to be paid otherwise. */
  private sparedDeposit = 0;
  /** Whether his debt is repaid with this bill, as soon as somebody says so. */
  private saysRepayment?: boolean = undefined;
  /** What the server called his favours when his terms were read, which it may not do. */
  private favours?: string = undefined;
  /** The terms that the bill has from him; none while he is being chosen. */
  private knownTerms?: Terms = undefined;
  private readonly balances = new NewestAnswer();

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'favours' | 'knownTerms' | 'balances'>(this, {
      bill: false,
      finIoId: false,
      favours: false,
      knownTerms: false,
      balances: false,
    });
  }

  reset() {
    this.finIoId = 0;
    this.knownTerms = undefined;
    this.saysRepayment = undefined;
  }

  // --- Who buys

  /**
   * Chooses the customer, or none. `check` may refuse him; `confirm` says whether the goods that are
   * on the bill get his prices, and is asked only where these are others. Goods that come while his
   * terms still load were meant for him.
   */
  async choose(
    customer: BillCustomer | null | undefined,
    confirm: Confirm = yes,
    check: Check = yes,
  ) {
    const { bill } = this;
    const next = customer?.id ? customer : null;
    if (next && !(await check(next))) return;
    const hasGoods = bill.details.size > 0;
    const isOther = String(bill.customer?.id) !== String(next?.id);
    const agreed = bill.prices.agreedLines(isOther);
    const isFirst = !bill.customer;
    const formerType = this.terms.priceType;
    this.knownTerms = undefined;
    runInAction(() => {
      const { customer } = bill;
      bill.customer = next && { ...next };
      // Who has no price type of his own pays by the one that somebody has chosen for the bill.
      const isUsual = bill.goodsPriceType === formerType;
      if (this.ownPriceType || isUsual) bill.goodsPriceType = this.terms.priceType;
      // Whoever shows his card as well has all that was chosen for him.
      if (!isOther) return;
      bill.prices.forgetFormer();
      if (customer) bill.forgetBuyer();
      bill.promotions.usedCoups = [];
      bill.verifySaleInfo = { billIds: '', balance: 0 };
      bill.payByAnother();
    });
    await this.load();
    if (bill.customer?.id !== next?.id) return;
    runInAction(() => {
      bill.ownDiscount = this.terms.discount;
    });
    this.noteTerms();
    await this.offerPrices(hasGoods ? confirm : yes, agreed, isFirst);
  }

  /** Who has fetched what he came for isn't the customer of a sale that has nothing yet. */
  async leave(customerId?: Id) {
    const { type, isEmpty, isFilling, customer } = this.bill;
    const isIdle = type === 'add' && isEmpty && !isFilling;
    if (isIdle && String(customer?.id) === String(customerId)) await this.choose(null);
  }

  /** Makes a customer for a membership card and chooses him. */
  async createForCard(cardNo: string, confirm?: Confirm) {
    const { data } = await saveStep(`card ${cardNo}`, 'create', (hashKey) =>
      VipCardApi.createCustomer({ jsonParam: { cardNo }, hashKey }),
    );
    await DbSyncSvc.execTask('sc_user_cust', true);
    await this.choose(await customerProviderLookup.fetchCustomerItem(data.val), confirm);
  }

  /** Chooses the holder of a membership card; answers false when nobody holds it. */
  async chooseByCard(cardNo: string, confirm?: Confirm, check?: Check) {
    const { data } = await VipCardApi.fetchCustomer({ jsonParam: { cardNo } });
    if (!data?.id) return false;
    const local = await customerProviderLookup.fetchCustomerItem(data.id);
    await this.choose(local.id ? local : data, confirm, check);
    return true;
  }

  /** The one that he has for himself. */
  get ownPriceType() {
    const type = Number(this.bill.customer?.priceType);
    return type >= 1 && type <= PRICE_TYPES ? priceTypeInUse(type) : undefined;
  }

  /**
   * Gives the goods that are on the bill his prices, if the cashier wants it. What was agreed stays. Nobody is asked about
   * the first name on a bill, where it makes nothing dearer.
   */
  private async offerPrices(confirm: Confirm, agreed: Lines, isFirst = false) {
    const { bill } = this;
    const { customer, prices } = bill;
    const isCurrent = () => bill.customer?.id === customer?.id;
    await prices.loadLastPrices(undefined, agreed).catch(() => undefined);
    if (!isCurrent()) return;
    // Another size costs what he had paid.
    prices.renewExchanges();
    if (!prices.areOthers(agreed)) return;
    const isWanted = (isFirst && !prices.areDearer(agreed)) || (await confirm());
    if (!isCurrent()) return;
    if (isWanted) prices.renew([], agreed);
    else prices.keep(agreed);
  }

  /** Somebody has changed his discount, his prices or his coupons since they were read, or nobody could read them. */
  get isOutdated() {
    const now = this.bill.promotions.calculated?.favours;
    return now !== undefined && now !== this.favours;
  }

  /** What the customer gets before anybody agrees on something else. */
  get terms() {
    const { enableMultiplePrice, sellingPriceType } = stores.commonStore;
    return {
      discount: usualDiscount(this.bill.customer),
      priceType: enableMultiplePrice
        ? (this.ownPriceType ?? sellingPriceType)
        : this.bill.goodsPriceType,
    };
  }

  /** The bill has his terms as they are now. */
  noteTerms() {
    this.knownTerms = this.terms;
  }

  /** It gets them where it had the former ones. Tells whether they are others. */
  followTerms(former: Terms = this.terms) {
    const { bill } = this;
    const { discount, priceType } = this.terms;
    this.noteTerms();
    if (discount === former.discount && priceType === former.priceType) return false;
    if (bill.ownDiscount === former.discount) bill.ownDiscount = discount;
    if (bill.goodsPriceType === former.priceType) bill.goodsPriceType = priceType;
    return true;
  }

  /** The goods on the bill get his new discount. */
  takeDiscount(discount: number) {
    const { bill } = this;
    const agreed = bill.prices.agreedLines();
    bill.ownDiscount = discount;
    bill.prices.renew([], agreed);
  }

  /** The shop gives other terms than when he was chosen. */
  followSettings() {
    const { knownTerms, bill } = this;
    // While he is being chosen they are read anyway.
    if (knownTerms && bill.type !== 'edit') this.followTerms(knownTerms);
  }

  /**
   * The customer on the bill may have other terms by now. They hold as those of another customer would,
   * except for a discount or a price type that the cashier has chosen himself.
   */
  async renew(confirm: Confirm = yes, check: Check = yes) {
    const { bill } = this;
    const { customer } = bill;
    // While he is being chosen they are read anyway.
    if (!customer || !this.knownTerms) return;
    const [record, { data }] = await Promise.all([
      customerProviderLookup.fetchCustomerItem(customer.id),
      this.readFigures(customer.id),
    ]);
    const former = this.knownTerms;
    if (bill.customer?.id !== customer.id || !former) return;
    const agreed = bill.prices.agreedLines();
    this.applyFavours(customer.id, data);
    bill.promotions.match();
    const hasOtherType = record.id > 0 && record.priceType !== customer.priceType;
    if (hasOtherType && (await check(record))) {
      this.apply(customer.id, { priceType: record.priceType });
    }
    if (bill.type === 'edit') this.noteTerms();
    else if (this.followTerms(former)) {
      await this.offerPrices(bill.details.size ? confirm : yes, agreed);
    }
  }

  // --- What he has

  /** Who may not see what the customer has is told only whether it pays this bill. */
  get seesBalance() {
    return stores.commonStore.hasGeneralPermission(Generals.customerBalance);
  }

  /**
   * Brings the customer's money and membership up to date. Without an answer the discount stays that
   * the device knows, and his money is unknown.
   */
  async load() {
    const { bill } = this;
    const { customer } = bill;
    if (!customer) return;
    const { useScore, scoreDeductionRule } = stores.commonStore;
    const rules = useScore && !scoreDeductionRule && loadInBackground(readPointsRules);
    this.apply(customer.id, UNKNOWN);
    this.favours = undefined;
    try {
      const { data } = await this.readFigures(customer.id);
      this.applyFavours(customer.id, data);
      bill.promotions.match();
      // His prices don't wait for it.
      this.loadLastDays(customer.id).catch(logFailure);
    } catch (error) {
      logFailure(error as Error);
    }
    await rules;
  }

  private async loadLastDays(compId: Id) {
    const { shopId } = stores.commonStore;
    const { data } = await CustomerApiSvc.fetchLastSaleDays({ compId, shopId });
    this.apply(compId, { lastDays: data?.days });
  }

  /** The balances changed elsewhere; only the chosen customer's are of interest. */
  async renewBalance(customerId: Id) {
    if (String(this.bill.customer?.id) !== String(customerId)) return;
    await this.readBalance(customerId).catch(() => this.apply(customerId, UNKNOWN));
  }

  /** The same where nothing can go on without an answer: what was known stays. */
  readBalance(customerId: Id, figures = this.fetchFigures(customerId)) {
    return this.balances.apply(figures, ({ data }) => this.apply(customerId, figuresOf(data)));
  }

  /** Gives also what his balance doesn't tell, for `applyFavours`. */
  private async readFigures(customerId: Id) {
    const figures = this.fetchFigures(customerId);
    await this.readBalance(customerId, figures);
    return figures;
  }

  private applyFavours(customerId: Id, { discount = 1, svip, favours }: CustomerFigures) {
    this.apply(customerId, { discount, svip });
    this.favours = favours;
  }

  private apply(customerId: Id, values: Partial<BillCustomer>) {
    const { customer } = this.bill;
    if (customer && String(customer.id) === String(customerId)) Object.assign(customer, values);
  }

  private fetchFigures(traderId: number | string) {
    const { finIoId, seesBalance, bill } = this;
    // Coupons and points may still be taken off the bill again.
    const due = plus(Math.abs(bill.salesMoney), bill.otherCost);
    const { shopId } = stores.commonStore;
    const who = { ...CUSTOMER, traderId, shopId, finIoId, showGiftBalance: true };
    const form = seesBalance ? who : { ...who, due };
    return askTwice(() => CustomerApiSvc.fetchScoreAndBalance(form));
  }

  /** Somebody whose balance couldn't be read hasn't got nothing. */
  get isMoneyKnown() {
    return this.bill.customer?.balance !== undefined;
  }

  /** Recharged money: kept apart from the balance where the shop verifies its use. */
  private get purse() {
    const { balance, storedBalance } = this.bill.customer ?? {};
    return toNumber(stores.commonStore.keepsDebtApart ? storedBalance : balance);
  }

  /**
   * What of it can pay this bill. In one purse lies also the credit of earlier bills, which those that are
   * settled with this one use up, and the deposits of orders: each pays its own goods.
   */
  get principal() {
    const { purse, bill } = this;
    if (stores.commonStore.keepsDebtApart) return purse;
    const deposits = Math.max(toNumber(bill.customer?.orderRestMoney), bill.prepaid);
    const free = minus(purse, Math.max(0, bill.verifyMoney), deposits, bill.creditMoney);
    return Math.min(purse, Math.max(0, free));
  }

  /** What the customer can still spend beside open orders. */
  get availableBalance() {
    return minus(plus(this.purse, this.gifts), toNumber(this.bill.customer?.orderRestMoney));
  }

  /** Gifts that he has spent and lost since don't lessen his own money. */
  private get gifts() {
    return Math.max(0, toNumber(this.bill.customer?.giftBalance));
  }

  /** His open orders, but for those that are named with their deposits to whoever may see these. */
  get ordersToDeliver() {
    const { deposits = [], unpaidOrders = [] } = this.bill.customer ?? {};
    const others = unpaidOrders.filter((order) => !deposits.some(({ id }) => id === order.id));
    return this.seesBalance ? others : [...deposits, ...others];
  }

  /** What his deposit can pay of this bill. */
  private get coverable() {
    const { prepaid, totalMoney } = this.bill;
    return Math.max(0, Math.min(prepaid, totalMoney));
  }

  /** So much of that waits for other goods. */
  get sparedMoney() {
    return Math.min(this.sparedDeposit, this.coverable);
  }

  /** What his deposit pays of this bill. */
  get depositMoney() {
    return minus(this.coverable, this.sparedMoney);
  }

  /** All of it waits, unless somebody says otherwise. */
  spareDeposit(money = Number.POSITIVE_INFINITY) {
    this.sparedDeposit = money;
  }

  // --- What he owes

  /** Beside the earlier bills that this one settles: nobody pays a debt twice. Deposits of orders pay none. */
  get otherDebt() {
    const { bill } = this;
    const free = freeBalance(bill.customer ?? {});
    return bill.toPrice(Math.min(0, minus(free, bill.verifyMoney)));
  }

  /** He can pay it back together with this bill. */
  get mayRepay() {
    const { isReturn, isOrder, isDelivery } = this.bill;
    return !isReturn && !isOrder && !isDelivery && this.otherDebt < 0;
  }

  /**
   * What the changed sale took beyond its own money, as far as that was for debts. Who may not see them leaves all of it
   * where it is.
   */
  get repaidThen(): number {
    const { bill, seesBalance, otherDebt } = this;
    if (bill.type !== 'edit' || bill.isReturn || bill.isOrder) return 0;
    const surplus = Math.max(0, -openThen(bill));
    return seesBalance ? Math.min(surplus, -otherDebt) : surplus;
  }

  /** All that he owes, or of it what a changed sale has repaid. */
  get repayableMoney(): number {
    return this.repaidThen || (this.mayRepay ? -this.otherDebt : 0);
  }

  /** What a saved sale took for debts is paid with it in whichever way it is paid now. */
  get repaysDebt(): boolean {
    return this.saysRepayment ?? this.repaidThen > 0;
  }

  get repaidMoney() {
    return this.repaysDebt ? this.repayableMoney : 0;
  }

  /** Repays the customer's debt with this bill, or doesn't. What was typed stays. */
  repayDebt(isOn?: boolean) {
    this.saysRepayment = isOn;
  }
}
