import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  runInAction,
  toJS,
} from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { lowestDiscount } from '../../core/rights/lowestDiscount';
import { mayUsePriceType } from '../../core/rights/mayUsePriceType';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import type { GoodsItem } from '../../db/GoodsItem';
import type { ServerResponse } from '../../net/NetClient';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { assertDiscounts } from '../editor/assertDiscounts';
import { BillApiSvc, type SaveReply } from '../editor/BillApiSvc';
import { BillDetailItem } from '../editor/BillDetailItem';
import type { BillModel } from '../editor/BillModel';
import { notePreviousStaff } from '../editor/billStaff';
import { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { findWrongReturns } from '../editor/findWrongReturns';
import { goodsThen } from '../editor/goodsThen';
import type { DraftNotes, LoadedBill } from '../editor/LoadedBill';
import { asFormer, type PaymentChoice, saidOf } from '../editor/PaymentChoice';
import type { SentBill } from '../editor/SentBill';
import { SPUItem } from '../editor/SPUItem';
import { priceTypeInUse } from '../editor/salePriceType';
import { hidesStock } from '../hidesStock';
import { BillPayment } from '../payment/BillPayment';
import { openThen } from '../payment/openThen';
import { forAnother, isOwn, offDebt } from '../payment/paymentOf';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import type { SaleForm } from '../saleForm';
import { assertComplete, orderSpecials, scoreSpecials, specialGoods } from './buildSaleForm';
import { isRoundedApart } from './isRoundedApart';
import { LastSaleSearch } from './LastSaleSearch';
import { SaleBuyer } from './SaleBuyer';
import { SaleCashBack } from './SaleCashBack';
import { SaleFavor } from './SaleFavor';
import { SalePrices } from './SalePrices';
import { SalePromotions } from './SalePromotions';
import { SaleVouchers } from './SaleVouchers';
import { NO_SCORE, ScorePayment } from './ScorePayment';
import { askForRule, StoredPayment } from './StoredPayment';
import { areSameRows, lineSections, styleSections } from './saleSections';
import { saleSums } from './saleSums';
import { sendSale } from './sendSale';
import { guestDiscount, usualDiscount } from './usualDiscount';

declare module '../../core/stores' {
  interface Stores {
    saleEditorStore: SaleEditorStore;
  }
}

/** The sale or sale order that is being made, from its opening to the saved bill. */
export class SaleEditorStore extends CoreBillEditorStore {
  readonly billType = BillType.SALE;
  readonly priceType = 'sale';

  override readonly promotions = new SalePromotions(this);
  readonly prices = new SalePrices(this);
  readonly lastSale = new LastSaleSearch(this);
  readonly buyer = new SaleBuyer(this);
  readonly favor = new SaleFavor(this);
  readonly vouchers = new SaleVouchers(this);
  readonly cashBack = new SaleCashBack(this);
  override readonly accounts = new BillPayment({
    bill: () => this.toPay,
    offers: (account) =>
      (!this.isReturn && !this.isOrder) || !ScanPayGuard.isScanPayAccount(account),
    // The deposit of an order may have an account of its own, and a card's money goes back to the card.
    preferred: () => {
      if (this.isOrder) return stores.commonStore.systemParam.order_deposit_account;
      return this.isReturn ? this.refundAccount : undefined;
    },
  });
  readonly scorePayment = new ScorePayment(this);
  storedPayment = new StoredPayment(this);

  /** The sale earns points. */
  generateScore = true;
  giveCoupons = false;
  /** The cashier takes goods back past the allowed days. */
  backExpireDaysAffirm = false;
  isTotalSumDetailViewVisible = false;
  /** The discount of the whole bill while it is typed. */
  rateInField?: number = undefined;
  /** Whether money went back when the fee and what is let off were typed. */
  private wasReturn = false;
  private refundAccount?: string = undefined;
  private refundMoney?: number = undefined;

  constructor() {
    super();
    makeObservable<this, 'shownRate' | 'shownLines'>(this, {
      storedPayment: observableRef,
      generateScore: observable,
      giveCoupons: observable,
      backExpireDaysAffirm: observable,
      isTotalSumDetailViewVisible: observable,
      rateInField: observable,
      shownRate: computed,
      shownLines: computed,
      isRoundedApart: computed,
      billPriceType: computed,
      saleSections: computed({ equals: areSameRows }),
      saleSpuSections: computed({ equals: areSameRows }),
      isReturn: computed,
      totalMoney: computed,
      totalSumDetailItems: computed,
      setDefaultDiscount: action,
      typeDiscount: action,
      typeFavorMoney: action,
      typeOtherCost: action,
      forgetBuyer: action,
      payNothing: action,
      resetPay: action,
      payByAnother: action,
    });
  }

  protected get draftKind(): string {
    return this.isOrder ? 'SaleOrder' : 'Sale';
  }

  override get minDiscount() {
    return lowestDiscount();
  }

  override get enableGift() {
    return stores.commonStore.hasPermission(Features.sale.addGift);
  }

  override get showInv() {
    return hidesStock();
  }

  get staffDes() {
    return listed(this.staffs.map(({ name }) => name));
  }

  get totalSumDetailItems() {
    const { salesRoundoffMode, priceScale } = stores.commonStore;
    return saleSums(this.detailItems, salesRoundoffMode, priceScale);
  }

  get saleSections() {
    return lineSections(this);
  }

  get saleSpuSections() {
    return styleSections(this);
  }

  get scanSwitchOptions() {
    const options = [{ key: 'add', title: t('sale_product') }, { key: 'separator' }];
    const returns = [{ key: 'reduction', title: t('return') }, { key: 'separator' }];
    return [...options, ...(this.isOrder ? [] : returns), { key: 'gift', title: t('gift') }];
  }

  /** The coupons that the loaded bill gave. */
  get billGivenCoupons() {
    return this.originData?.billGivenCoupons;
  }

  setIsTotalSumDetailViewVisible(isVisible: boolean) {
    runInAction(() => {
      this.isTotalSumDetailViewVisible = isVisible;
    });
  }

  /** Offers hold for today only. */
  get isOfToday() {
    return this.date === DateUtl.dateStr();
  }

  resetDate() {
    runInAction(() => {
      this.date = DateUtl.dateStr();
    });
  }

  // --- Whichever way goods come onto the bill or change there, activities and coupons follow them.

  override commitGoodsItems() {
    super.commitGoodsItems();
    this.promotions.match();
  }

  override commitDetailItems(spuItem: SPUItem, isGift = false) {
    super.commitDetailItems(spuItem, isGift);
    this.promotions.match();
  }

  override updateDetailItem(line: BillDetailItem) {
    super.updateDetailItem(line);
    this.promotions.match();
  }

  override deleteDetailItem(key: string, isGift = false) {
    super.deleteDetailItem(key, isGift);
    this.promotions.match();
  }

  override deleteSPUItem(spuId: number | string, isGift = false) {
    super.deleteSPUItem(spuId, isGift);
    this.promotions.match();
  }

  /** Refuses goods that are cheaper than the user may sell them. */
  override async commitGoodsItemsAsync() {
    assertDiscounts(this.unConfirmDetailsItems, this);
    await super.commitGoodsItemsAsync();
  }

  /** One that went out without an answer stays as it may have been paid. */
  protected override followPrices(renew: () => void) {
    if (this.sent) return renew();
    const changes = this.prices.keepUsual(renew);
    this.promotions.match();
    // The customer may have been told another sum.
    if (changes.length) AppAlert.alert([t('pricesAreNew'), ...changes].join('\n'));
  }

  // --- Discount and price type

  /** The price type of the whole bill, by the name that it has now. */
  get billPriceType() {
    const { availablePriceList } = stores.priceTypeStore;
    const value = priceTypeInUse(this.goodsPriceType);
    const type = availablePriceList.find(({ codeValue }) => String(codeValue) === String(value));
    return { name: type?.codeName ?? '', value };
  }

  setDefaultPriceType() {
    this.setPriceType(stores.commonStore.sellingPriceType);
  }

  /** What somebody has priced stays. */
  setPriceType(code: number | string, agreed = this.prices.agreedLines(true)) {
    runInAction(() => {
      this.goodsPriceType = Number(code);
      this.prices.renew([], agreed);
    });
  }

  setDefaultDiscount() {
    this.ownDiscount = guestDiscount();
    this.typedDiscount = undefined;
  }

  /** Each piece that nobody has priced gets it, or what it has anyway, whichever is better. */
  override updateDiscount(rate: number) {
    const lines = [...this.detailItems, ...this.unConfirmDetailsItems];
    const costs = lines.map((line) => this.prices.priceAt(line, rate));
    super.updateDiscount(rate);
    for (const [index, line] of lines.entries()) line.realPrice = costs[index];
    this.promotions.match();
  }

  protected override discountOf(goodsItem: GoodsItem, isReturn: boolean, typedDiscount?: number) {
    const rate = super.discountOf(goodsItem, isReturn, typedDiscount);
    // Nobody gets more back than goods usually cost him because the bill says 200 %.
    return isReturn ? Math.min(rate, usualDiscount(this.customer)) : rate;
  }

  // --- What it comes to

  protected override moneyThen(exact: number) {
    const { type, originData, promotions, scorePayment } = this;
    const saved = type === 'edit' && originData;
    const isSame = saved && exact === plus(0, ...saved.details.map(({ money }) => Number(money)));
    if (!isSame) return undefined;
    const { totalMoney: due, otherCost, favorMoney } = saved.main;
    return goodsThen(exact, {
      due,
      otherCost,
      favorMoney,
      scoreMoney: scorePayment.savedMoney,
      off: this.isOrder ? 0 : promotions.money,
      verified: saved.fin?.verifyMoney,
    });
  }

  /** Money due by its sign, before earlier bills, fees, points and wiped-off change. */
  get signedMoney() {
    return this.isOrder ? this.salesMoney : minus(this.salesMoney, this.promotions.money);
  }

  /** Money goes out for goods that come back on a new bill, which names no sale. */
  private get paysForReturns() {
    return this.type !== 'edit' && !this.isOrder && this.salesMoney < 0;
  }

  /** Nothing else is on the bill yet: whoever exchanges has still to add it. */
  get onlyTakesBack() {
    return this.paysForReturns && this.detailItems.every(({ num }) => num < 0);
  }

  /** Why the user can't pay that out; others can go on with it. */
  get refundRefusal() {
    return this.paysForReturns && !this.mayRefund ? t('refundNeedsColleague') : undefined;
  }

  get mayRefund() {
    return stores.commonStore.hasPermission(Features.sale.refund);
  }

  /**
   * What the accounts give back. What a customer has from earlier bills stays his until somebody pays it out who may, and
   * what his own money had paid is his own money again.
   */
  private get mostBack() {
    const { isReturn, type, mayRefund, refundMoney, looseReturns, detailItems, verifyMoney } = this;
    if (!isReturn || type === 'edit') return Number.POSITIVE_INFINITY;
    if (!mayRefund) return 0;
    const gift = this.promotions.calculated?.giftForReturns;
    const money = gift ? minus(this.payableMoney, gift) : Number.POSITIVE_INFINITY;
    const isNamed = detailItems.some((line) => this.originOf(line));
    if (refundMoney === undefined || !isNamed) return money;
    const named = plus(refundMoney, -this.moneyOf(looseReturns), Math.max(0, verifyMoney));
    return Math.min(money, named);
  }

  /** Goods that come back with this save, and name no sale. */
  get looseReturns() {
    if (this.isOrder) return [];
    const wasBack = ({ isSaved, originData }: BillDetailItem) =>
      isSaved && Number(originData?.num) < 0;
    return this.detailItems.filter(
      (line) => line.num < 0 && !wasBack(line) && !this.originOf(line),
    );
  }

  /** Activities take more off than the goods cost. */
  get takesOffTooMuch() {
    return this.salesMoney > 0 && this.signedMoney < 0;
  }

  /** Earlier bills can be settled without any goods. */
  override get isEmpty() {
    return super.isEmpty && !this.verifySaleInfo.billIds;
  }

  /** The customer has come for nothing else. */
  get settlesOnly() {
    return super.isEmpty && !this.isEmpty;
  }

  /** The customer gets money back, after everything that lowers the bill. */
  override get isReturn() {
    return minus(this.signedMoney, this.verifyMoney) < 0;
  }

  /** The same without the earlier bills that this one settles. */
  get isNoVerifyReturn() {
    return this.signedMoney < 0;
  }

  override get totalMoney() {
    return this.amountDue(minus(this.signedMoney, this.verifyMoney));
  }

  get noVerifyTotalMoney() {
    return this.amountDue(this.signedMoney);
  }

  /** What the editor shows before anybody pays. */
  get billPageTotalMoney() {
    return this.pageTotalOf(this.signedMoney);
  }

  private pageTotalOf(signed: number) {
    return this.isOrder ? this.amountDue(signed) : this.toPrice(Math.abs(signed));
  }

  typeDiscount(rate?: number) {
    this.rateInField = rate;
  }

  /** Where offers take money off, or goods come back, what a typed discount comes to is known at its end only. */
  private get shownRate() {
    const { detailItems, promotions, rateInField } = this;
    const isUnknown = promotions.money || detailItems.some(({ num }) => num < 0);
    return isUnknown ? undefined : rateInField;
  }

  /** What each line is on the page, already at the discount that is being typed. */
  private get shownLines(): ReadonlyMap<BillDetailItem, BillDetailItem> {
    const { detailItems, shownRate: rate, prices } = this;
    const shown = (line: BillDetailItem) =>
      rate === undefined
        ? line
        : BillDetailItem.copy(line, { realPrice: prices.priceAt(line, rate) });
    return new Map(detailItems.map((line) => [line, shown(line)]));
  }

  shownLine(line: BillDetailItem) {
    // Unless somebody types, a row follows its own line alone.
    return this.shownRate === undefined ? line : (this.shownLines.get(line) ?? line);
  }

  /** The same of a style with its lines. */
  shownStyle(style: SPUItem) {
    if (this.shownRate === undefined) return style;
    const copy = SPUItem.copy(style);
    for (const [key, line] of style.details) copy.details.set(key, this.shownLine(line));
    return copy;
  }

  /** With what the offers take off. */
  override get shownGoodsMoney() {
    if (this.shownRate === undefined) return this.signedMoney;
    return this.moneyOf([...this.shownLines.values()]);
  }

  /** Whether its discount comes to something else than that of the whole. */
  get isRoundedApart() {
    return isRoundedApart([...this.shownLines.values()], this.shownRate ?? this.discount);
  }

  get shownSums() {
    const { promotions } = this;
    if (this.shownRate === undefined) {
      return { total: this.billPageTotalMoney, savings: promotions.savings };
    }
    return {
      total: this.pageTotalOf(this.shownGoodsMoney),
      savings: promotions.savedOn([...this.shownLines.values()]),
    };
  }

  /** What the earlier bills that are settled with this one leave. */
  get verifyMoney() {
    return this.isOrder ? 0 : Number(this.verifySaleInfo.balance) || 0;
  }

  private amountDue(signed: number) {
    const score = this.isOrder ? 0 : this.scorePayment.paid.money;
    const change = this.isReturn ? -score : score;
    const due = minus(plus(Math.abs(signed), this.otherCost), change, this.favorMoney);
    return this.toPrice(due);
  }

  /** Goods of an order: points, vouchers and earlier bills have no part in them. */
  get isDelivery() {
    return false;
  }

  /** What was paid in advance of the goods on this bill. */
  get prepaid() {
    return 0;
  }

  /** Who may not see balances reads none of it. */
  override get otherDebt() {
    const { buyer, endedDebt } = this;
    return buyer.seesBalance ? Math.min(0, plus(buyer.otherDebt, endedDebt)) : 0;
  }

  override get coveredMoney() {
    return plus(this.vouchers.money, this.endedDebt);
  }

  get hasReturns() {
    return this.detailItems.some(({ num }) => num < 0);
  }

  /** A customer brings goods back, for which he may still owe something. */
  get takesBack() {
    return Boolean(this.customer) && this.hasReturns;
  }

  /** What he owes for them pays a part of what he gets, unless this bill settles it anyway. */
  override get endedDebt() {
    if (!this.isReturn || !this.takesBack) return 0;
    const settled = this.verifySaleInfo.billIds.split(',');
    const owed = this.promotions.calculated?.owedForReturns ?? [];
    const open = owed.filter(({ id }) => !settled.includes(String(id)));
    return Math.min(this.totalMoney, this.toPrice(plus(0, ...open.map(({ money }) => money))));
  }

  override get storedMoney() {
    return plus(0, ...this.storedPayment.models.map(({ value }) => value));
  }

  override get creditMoney() {
    return this.storedPayment.paidLater;
  }

  /** An older debt that is repaid with it is asked for, too. Vouchers would pay of what is let off. */
  override get askedMoney() {
    const { vouchers, totalMoney, favorMoney, buyer } = this;
    const more = minus(vouchers.moneyOf(plus(totalMoney, favorMoney)), vouchers.money);
    return minus(plus(super.askedMoney, buyer.repaidMoney), more);
  }

  /** What the shop's accounts are to get. */
  override get restMoney() {
    return this.toPrice(plus(super.restMoney, this.buyer.repaidMoney));
  }

  // --- Opening

  override loadDraft(form: LoadedBill, originData?: BillModel) {
    // Loaded before anybody knew what comes.
    if (form.main.id && form.main.id === originData?.main.id) {
      this.promotions.end('timeLimit');
    }
    return super.loadDraft(form, originData);
  }

  /** What was to come by scanning hasn't come; what else was said of the payment stands. */
  override get asAnother(): LoadedBill {
    const bill = super.asAnother;
    if (!bill.draftNotes) return bill;
    const came = this.sent?.payAccounts.filter(
      ({ account }) => !ScanPayGuard.isScanPayAccount(account),
    );
    const typed = came?.map(({ account, value }): [number, number] => [account.id, value]) ?? [];
    const own = this.accounts.said.filter(isOwn);
    const said = [...own, ...typed.map(([way, money]) => ({ way, money }))];
    bill.draftNotes.payment = { ...this.choice, said, accounts: { typed } };
    return bill;
  }

  protected override get draftNotes(): DraftNotes {
    return {
      ...super.draftNotes,
      disabledActs: [...this.promotions.switchedOff],
      terms: this.buyer.terms,
      usualLines: this.prices.usualLines,
      typedDiscount: this.typedDiscount,
      typedLines: this.prices.typedLines,
      hasTypedFavor: this.favor.isTyped,
      erasure: this.favor.erasure,
      wasReturn: this.wasReturn,
      refundAccount: this.refundAccount,
      refundMoney: this.refundMoney,
      openedSale: this.lastSale.opened,
      foundSale: this.lastSale.followed,
      payment: this.choice,
    };
  }

  /** What somebody has said of the payment, to be taken up when he comes back to the draft. */
  private get choice(): PaymentChoice {
    const { accounts, scorePayment, buyer, customer } = this;
    const { said, wasReturn: isReturn } = accounts;
    const { repaysDebt } = buyer;
    return {
      said,
      ...asFormer(said),
      isReturn,
      customer: customer?.id,
      points: scorePayment.paid,
      repaysDebt,
    };
  }

  private takeUpChoice({ isReturn, customer, points, repaysDebt, ...said }: PaymentChoice) {
    // Drafts of before name a former customer, too.
    if (Number(customer ?? 0) !== Number(this.customer?.id ?? 0)) return;
    this.accounts.say(saidOf(said), isReturn);
    this.scorePayment.pay(points);
    this.buyer.repayDebt(repaysDebt);
  }

  // --- Returned goods

  /** The returned lines of which the customer bought less. Those with a receipt may be somebody else's. */
  async checkReturnGoodNum() {
    const check = BillApiSvc.checkAllGoodSalesNum;
    const lines = await findWrongReturns(this, check, ({ overFlag }) => overFlag);
    const wrong = lines?.filter((line) => !this.originOf(line));
    return wrong?.length ? wrong : undefined;
  }

  /** The returned lines of goods that the customer bought more than once. */
  checkRepReturnGood() {
    return findWrongReturns(
      this,
      BillApiSvc.checkRepGoodSalesReturn,
      ({ num, salesRecordNum }) => num < 0 && salesRecordNum >= 2,
    );
  }

  // --- Paying

  override typeFavorMoney(money: number) {
    this.favor.type(money);
    this.wasReturn = this.isReturn;
  }

  override typeOtherCost(money: number) {
    this.otherCost = money;
    this.wasReturn = this.isReturn;
  }

  /** What the customer was to pay besides would now be paid to him, and what he was let off be taken from him. */
  private dropTurnedAmounts() {
    if (this.isReturn === this.wasReturn) return;
    this.typeOtherCost(0);
    this.favor.forget();
  }

  /** Another customer has neither the vouchers of the former one nor his "no points". */
  forgetBuyer() {
    const saved: LoadedBill | null = this.type === 'edit' ? this.originData : null;
    this.generateScore = saved?.main.notProduceScore !== 1;
    this.vouchers.used = saved?.billGroupon?.coupons;
  }

  /** What its ways to pay are to bring, and what they have. */
  private get toPay() {
    const { isReturn, isOrder, customer, buyer, storedPayment, otherDebt, favor } = this;
    const { keepsBalances, keepsDebtApart } = stores.commonStore;
    const all = Math.max(0, minus(this.payableMoney, this.creditMoney));
    const due = Math.min(all, this.mostBack);
    // What nobody pays out lies on his balance, and is off his debt already.
    const owed = keepsDebtApart ? 0 : minus(0, otherDebt, all, -due);
    const { has, first, reserve } = storedPayment;
    const then = openThen(this);
    const credit = isReturn ? plus(then, this.endedDebt) : minus(0, then, buyer.repaidThen);
    return {
      due,
      repaid: buyer.repaidMoney,
      ...(isReturn ? offDebt(owed) : { has, first, reserve }),
      isReturn,
      isOrder,
      isLessOff: favor.isLess,
      credit: Math.max(0, credit),
      isKnown: Boolean(customer) && keepsBalances && (!isReturn || credit > 0),
    };
  }

  wipeChangeOff() {
    this.favor.wipeOff();
  }

  /** What the payment has to know, asked before anybody says that it may begin. */
  askForPayment() {
    return { rule: askForRule(), money: this.askForMoney() };
  }

  private async askForMoney() {
    const { customer, buyer } = this;
    // His money didn't load with him.
    if (customer && customer.balance === undefined) await buyer.load();
    else if (customer && !buyer.seesBalance) await buyer.renewBalance(customer.id);
  }

  override async preparePayment({ rule, money } = this.askForPayment()) {
    const { storedPayment } = this;
    await money;
    this.setPayAccounts();
    // Change is wiped off what remains after activities and coupons that were added just now, or couldn't be read before.
    await this.promotions.areKnown();
    await this.promotions.settle().catch(() => undefined);
    if (storedPayment !== this.storedPayment) return;
    this.dropTurnedAmounts();
    this.wipeChangeOff();
    this.scorePayment.fit();
    await storedPayment.loadStoredGiftDeductionRule(rule);
    if (storedPayment !== this.storedPayment) return;
    this.favor.eraseAgain();
    this.cashBack.check();
  }

  protected override repeatPayment(sent: SentBill) {
    // What money has to pay follows from the points.
    if (sent.points && this.isSameAs(sent)) this.scorePayment.pay(sent.points);
    else this.scorePayment.begin();
    super.repeatPayment(sent);
    const isHis = sent.content.customer === String(this.customer?.id ?? 0);
    if (!isHis || !sent.storedWays) return;
    this.storedPayment.repeat(sent.storedWays);
    this.buyer.repayDebt(Boolean(sent.repaysDebt));
  }

  protected override asSent(form: SaleForm): SentBill {
    const { storedPayment, buyer, scorePayment } = this;
    const { payways: storedWays } = storedPayment;
    const { repaysDebt } = buyer;
    return { ...super.asSent(form), storedWays, repaysDebt, points: scorePayment.paid };
  }

  /** The payment ends, or waits until somebody comes back to it: the goods are shown without it. */
  override resetPay() {
    super.resetPay();
    // A sale whose answer was lost may be saved with it.
    if (!this.sent) this.accounts.change = 0;
    this.buyer.spareDeposit(0);
    this.storedPayment = new StoredPayment(this);
  }

  /** Another customer has neither the purse nor the points and debts of the former one. */
  payByAnother() {
    const { accounts, savedPayways } = this;
    accounts.say(savedPayways ? [] : forAnother(accounts.said));
    this.scorePayment.begin();
    this.buyer.repayDebt();
  }

  override payNothing() {
    this.scorePayment.pay(NO_SCORE);
    this.buyer.repayDebt(false);
    this.buyer.spareDeposit(0);
    super.payNothing();
  }

  override get payTexts() {
    const stored = this.storedPayment.models
      .filter(({ value }) => value)
      .map(({ title, value }) => `${title} ${moneyText(Number(value))}`);
    const { money } = this.vouchers;
    const vouchers = money ? [`${t('Check of certificate')} ${moneyText(money)}`] : [];
    return [...super.payTexts, ...stored, ...vouchers];
  }

  // --- Saving

  override formData(): SaleForm {
    const form = super.formData();
    const { isReturn, isOrder, staffs, scorePayment, promotions, vouchers } = this;
    const isShared = stores.commonStore.enableKPIAverage;
    const stored = isReturn || isOrder ? [] : this.storedPayment.payways;
    const paysWithGift = stored.some(
      ({ typeId }) => typeId === BillCustomPayModelType.storedGiftPay,
    );
    const coupons = toJS(vouchers.used);
    const { billIds, balance } = this.verifySaleInfo;
    return {
      ...form,
      main: {
        ...form.main,
        ...(isShared && { ownerId: staffs[0]?.id }),
        priceType: this.billPriceType.value,
        discount: this.discount,
        usedScore: scorePayment.paid.score,
        notProduceScore: this.generateScore ? 0 : 1,
        ...(isOrder && { expectDate: this.expectDate }),
        ...(this.copyOf && { copyOf: this.copyOf }),
      },
      payways: [...form.payways, ...stored],
      specials: scorePayment.paid.money ? scoreSpecials(scorePayment.paid.money) : [],
      ...(billIds && { fin: { ...form.fin, verifyBillIds: billIds, verifyMoney: balance } }),
      useGiftPay: paysWithGift ? 1 : 0,
      ...(this.accounts.change && { change: this.accounts.change }),
      actIds: promotions.actIds,
      couponKeys: promotions.couponKeys,
      ...(coupons?.length &&
        vouchers.money > 0 && { billGroupon: { deductionMoney: vouchers.money, coupons } }),
    };
  }

  /** The form of a sale with what the shop's special goods and the paying screen add. */
  async saleForm(): Promise<SaleForm> {
    if (this.scorePayment.paid.money) await specialGoods();
    const form = this.formData();
    assertComplete(form.details);
    return {
      ...form,
      giveCoupons: this.giveCoupons ? 1 : 0,
      giveBilledCash: this.cashBack.isGiven ? 1 : 0,
      billedCashAmount: this.cashBack.amount,
      ...(this.backExpireDaysAffirm && { backExpireDaysAffirm: 1 }),
    };
  }

  async orderForm(): Promise<SaleForm> {
    const form = await this.saleForm();
    const specials = await orderSpecials(this.favorMoney, this.otherCost);
    return specials.length ? { ...form, specials } : form;
  }

  /** The form to be saved, when the bill still comes to what the cashier sees. */
  protected override async finalForm(): Promise<SaleForm> {
    try {
      if (this.isOrder) return await this.orderForm();
      const { totalMoney, restMoney } = this;
      await this.promotions.settle();
      if (this.totalMoney !== totalMoney || this.restMoney !== restMoney)
        throw new Error(t('billMoneyChanged'));
      return await this.saleForm();
    } catch (error) {
      // No bill was sent yet: this must not pass for a save without an answer.
      throw new Error((error as Error).message);
    }
  }

  override async save(verifyCode?: string) {
    if (this.accounts.scanPaySubmitted && stores.commonStore.scanPayClosed) {
      throw new Error(ScanPayGuard.SCAN_PAY_SUBMITTED);
    }
    const { type, staff } = this;
    const response = await super.save(verifyCode);
    if (type === 'add' && staff && !this.isOrder) {
      notePreviousStaff(staff.id);
    }
    return response;
  }

  /** Coupons don't wait with it, and nobody is promised their money. One that can't be put aside keeps them. */
  override suspend() {
    const { promotions } = this;
    const { usedCoups, coupMoney } = promotions;
    return runInAction(() => {
      Object.assign(promotions, { usedCoups: [], coupMoney: 0 });
      const response = super.suspend();
      Object.assign(promotions, { usedCoups, coupMoney });
      return response;
    });
  }

  protected override send(form: SaleForm) {
    const isOrder = this.isOrder && form.isPend !== 1;
    return isOrder ? BillApiSvc.saveSaleOrder({ jsonParam: form }) : sendSale(this, form);
  }

  override updateList(response: Pick<ServerResponse<SaveReply>, 'data'>) {
    const { saleBillHistoryStore, partyLists } = stores;
    if (this.isOrder) {
      EventBus.emit(EventTypes.SYNC_SALE_ORDER);
      EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
      saleBillHistoryStore?.reloadBillWithBillSubType(BillSubType.SALE);
    } else if (this.type === 'edit') {
      saleBillHistoryStore?.updateBill(response.data.val, BillSubType.SALE);
      EventBus.emit(EventTypes.SYNC_SALE);
    } else {
      EventBus.emit(EventTypes.SYNC_SALE);
      saleBillHistoryStore?.showNewest(BillSubType.SALE);
      saleBillHistoryStore?.showNewest(BillSubType.SALE_DETAILS);
    }
    if (this.type === 'pending') {
      loadInBackground(async () => saleBillHistoryStore?.pendingStore?.loadPendingBill());
    }
    const { customer } = this;
    if (customer) partyLists?.renewParty(customer.id, 'customer');
  }

  override billResult(response?: { data?: Partial<SaveReply> }) {
    const result = super.billResult(response);
    const { money } = this.scorePayment.paid;
    if (money) {
      const text = `${t('scoreDeduction')} ${moneyText(money)}`;
      result.payway += (result.payway ? ', ' : ' ') + text;
    }
    const { accounts, endedDebt } = this;
    const nums = [...this.details.values(), ...this.giftDetails.values()].map(({ num }) => num);
    return Object.assign(result, {
      salesNum: plus(0, ...nums.filter((num) => num > 0)),
      backNum: plus(0, ...nums.filter((num) => num < 0)),
      totalMoney: minus(result.totalMoney, endedDebt),
      totalSum: minus(result.totalSum, endedDebt),
      change: accounts.change,
      customerItem: toJS(this.customer) ?? undefined,
    });
  }

  protected override answerFields(reply: Partial<SaveReply> = {}) {
    const { balance, giftBalance, orderRestMoney, score, createdDate } = reply;
    const asText = (value: unknown) =>
      typeof value === 'number' ? String(this.toPrice(value)) : '';
    return {
      ...super.answerFields(reply),
      createdDate,
      balance: asText(balance),
      giftBalance: asText(giftBalance),
      orderRestMoney,
      score: stores.commonStore.useScore ? asText(score) : '',
    };
  }

  override reset() {
    super.reset();
    this.promotions.reset();
    this.prices.reset();
    this.lastSale.reset();
    this.vouchers.reset();
    this.cashBack.reset();
    this.generateScore = true;
    this.favor.forget();
    this.wasReturn = false;
    this.refundAccount = undefined;
    this.refundMoney = undefined;
    this.scorePayment.pay(NO_SCORE);
    this.buyer.reset();
    this.backExpireDaysAffirm = false;
    this.setDefaultDiscount();
  }

  /** What was agreed with the saved bill's customer isn't for the next one. */
  override async keepAdded() {
    const { sent, customer } = this;
    if (!(await super.keepAdded())) return false;
    const typed = new Set(this.detailItems.filter(({ isTyped }) => isTyped));
    if (sent?.content.customer === String(customer?.id ?? 0)) await this.buyer.choose(null);
    runInAction(() => {
      if (!this.customer) this.goodsPriceType = stores.commonStore.sellingPriceType;
      this.typedDiscount = undefined;
      this.favor.forget();
      this.vouchers.reset();
      this.cashBack.reset();
      this.generateScore = true;
      this.accounts.close();
      this.prices.renew([], typed);
    });
    return true;
  }

  override async goOnAsNew() {
    const message = await super.goOnAsNew();
    this.buyer.finIoId = 0;
    await this.buyer.load();
    return message;
  }

  /** The saved bill counts neither against its own customer nor against itself. */
  override async continueSavedBill(reply: SaveReply) {
    await super.continueSavedBill(reply);
    this.buyer.finIoId = reply.val;
    await this.buyer.load();
    await this.promotions.matchAnew();
  }

  protected override async loadContent(
    bill: LoadedBill,
    isSameBill: boolean,
    isCurrent: () => boolean,
  ) {
    await super.loadContent(bill, isSameBill, isCurrent);
    if (!isCurrent()) return;
    const { main, draftNotes } = bill;
    const hasPrices = bill.details?.some(({ price }) => price !== undefined);
    const agreed = !main.isFromCopy || hasPrices ? main.discount : undefined;
    const former = draftNotes?.discount ?? agreed;
    // Whoever scans another piece meanwhile waits for no answer.
    runInAction(() => this.takeUpDiscount(former, draftNotes));
    await this.prices.readSold();
    // They were read for today, before anybody knew the day of this sale.
    if (this.type !== 'edit' && !this.isOfToday) this.promotions.end();
    await this.buyer.load();
    await this.promotions.match();
    if (!isCurrent()) return;
    runInAction(() => {
      this.takeUpDiscount(former, draftNotes);
      if (isSameBill || draftNotes) this.promotions.takeUpChoice(bill);
      if (this.type === 'edit') this.buyer.noteTerms();
      else this.buyer.followTerms(draftNotes?.terms);
      this.prices.takeUp(draftNotes);
    });
    if (!bill.details?.some(({ price }) => price === undefined)) {
      await this.prices.readReturns().catch(() => undefined);
      return;
    }
    // A copy that says no prices gets those of its customer, who is known only now.
    await this.prices.loadLastPrices().catch(() => undefined);
    const typed = draftNotes ? this.detailItems.filter(({ isTyped }) => isTyped) : [];
    if (isCurrent()) this.prices.renew([], new Set(typed));
  }

  /** Saved sales say only what their goods had: less than the customer got anyway was typed. */
  private takeUpDiscount(former?: number, { terms, typedDiscount }: Partial<DraftNotes> = {}) {
    const own = terms?.discount ?? usualDiscount(this.customer);
    const isTyped = former !== undefined && (former < own || former > 1);
    this.ownDiscount = isTyped ? own : (former ?? own);
    const typed = typedDiscount ?? (isTyped ? former : undefined);
    // Who goes on with a colleague's bill gives no more on other goods than he may.
    this.typedDiscount = Number(typed) >= this.minDiscount ? typed : undefined;
  }

  protected override takeOverParts(bill: LoadedBill, isSameBill: boolean) {
    super.takeOverParts(bill, isSameBill);
    const { main } = bill;
    // Who goes on with a colleague's bill adds goods at prices that he may give.
    const type = Number(main.priceType);
    if (type && (type === this.buyer.ownPriceType || mayUsePriceType(type))) {
      this.goodsPriceType = type;
    }
    this.refundAccount = bill.draftNotes?.refundAccount ?? main.refundAccount;
    this.refundMoney = bill.draftNotes?.refundMoney ?? main.refundMoney;
    this.lastSale.opened = bill.draftNotes?.openedSale;
    this.lastSale.sale = bill.draftNotes?.foundSale;
    this.favor.takeUp(bill);
    this.wasReturn = bill.draftNotes?.wasReturn ?? Number(main.totalMoney) < 0;
    if (isSameBill) this.takeOverSame(bill);
    else this.promotions.usedCoups = bill.coups ?? [];
    if (bill.draftNotes?.payment) this.takeUpChoice(bill.draftNotes.payment);
  }

  private takeOverSame(bill: LoadedBill) {
    const { main, coups, couponKeys } = bill;
    this.buyer.finIoId = main.finIoId ?? this.savedBill?.id ?? 0;
    // Whoever puts a sale aside is told that its coupons don't wait with it.
    const isFromList = this.type === 'pending' && bill === this.originData;
    this.promotions.usedCoups = isFromList ? [] : (coups ?? couponKeys ?? []);
    this.applySavedDeductions(bill);
  }

  private applySavedDeductions(bill: LoadedBill) {
    const { main, fin = {} } = bill;
    this.generateScore = main.notProduceScore !== 1;
    this.scorePayment.takeUp(bill);
    this.verifySaleInfo = {
      billIds: fin.verifyBillIds ?? '',
      balance: fin.verifyMoney ?? 0,
    };
    this.vouchers.used = bill.billGroupon?.coupons;
  }
}
