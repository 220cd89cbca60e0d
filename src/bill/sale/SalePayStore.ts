import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { minus, plus } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import { stores } from '../../core/stores';
import type { BillCustomPayModelType } from '../BillCustomPayModelType';
import { PayAccounts } from '../payment/PayAccounts';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { SalePriceStore } from './SalePriceStore';
import { ScorePayment } from './ScorePayment';
import { StoredPayment } from './StoredPayment';

const toNumber = (value: unknown) => Number(value) || 0;

/** What a sale comes to, and what pays it beside the shop's accounts. */
export abstract class SalePayStore extends SalePriceStore {
  override readonly accounts = new PayAccounts({
    due: () => this.restMoney,
    isReturn: () => this.isReturn,
    offers: (account) =>
      (!this.isReturn && !this.isOrder) || !ScanPayGuard.isScanPayAccount(account),
    // The deposit of an order may have an account of its own.
    preferred: () =>
      this.isOrder ? stores.commonStore.systemParam.order_deposit_account : undefined,
  });
  scorePayment = new ScorePayment(this);
  storedPayment = new StoredPayment(this);
  /** The sale earns points. */
  generateScore = true;
  /** The customer's whole debt is repaid with this bill. */
  isAllReturn = false;
  /** Cash back is still possible, and what the server worked out for this bill. */
  billedCashRuleOpen = true;
  billedCashAmount = 0;
  billedCashCalcProcessDigest: string[] = [];

  constructor() {
    super();
    makeObservable(this, {
      scorePayment: observableRef,
      storedPayment: observableRef,
      generateScore: observable,
      isAllReturn: observable,
      customPayModels: computed,
      billedCashRuleOpen: observable,
      billedCashAmount: observable,
      billedCashCalcProcessDigest: observableRef,
      totalMoney: computed,
      setAllReturn: action,
      clearPayMoney: action,
      resetPay: action,
    });
  }

  // --- Totals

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
    return this.isOrder ? this.totalMoney : this.toPrice(Math.abs(this.signedMoney));
  }

  /** What the earlier bills that are settled with this one leave. */
  get verifyMoney() {
    return this.isOrder ? 0 : toNumber(this.verifySaleInfo.balance);
  }

  /** Recharged money: kept apart from the balance where the shop verifies its use. */
  private get purse() {
    const { balance, storedBalance } = this.customer ?? {};
    return toNumber(this.isDebtApart ? storedBalance : balance);
  }

  protected get isDebtApart() {
    return stores.commonStore.systemParam.rofa_enable_verification === '1';
  }

  /**
   * What of it can pay this bill. In one purse lies also the credit of earlier bills, which those that are
   * settled with this one use up, and the deposits of orders that wait for their goods.
   */
  get principal() {
    const { purse } = this;
    if (this.isDebtApart) return purse;
    const free = minus(purse, Math.max(0, this.verifyMoney), this.otherDeposits);
    return Math.min(purse, Math.max(0, free));
  }

  /** Deposits that belong to other goods. */
  protected get otherDeposits() {
    return toNumber(this.customer?.orderRestMoney);
  }

  /** What was paid in advance of the goods on this bill, and how much of it lies with the principal. */
  get depositMoney() {
    return 0;
  }

  get depositInPrincipal() {
    return 0;
  }

  /** Goods of an order: points, vouchers and earlier bills have no part in them. */
  get isDelivery() {
    return false;
  }

  /** Somebody whose balance couldn't be read hasn't got nothing. */
  get isMoneyKnown() {
    return this.customer?.balance !== undefined;
  }

  /** What the customer can still spend beside open orders. */
  get availableBalance() {
    const { giftBalance, orderRestMoney } = this.customer ?? {};
    return minus(plus(this.purse, toNumber(giftBalance)), toNumber(orderRestMoney));
  }

  // --- Vouchers of outside platforms

  get platformCouponsEnable() {
    return !this.isOrder && !this.isDelivery && !this.isReturn && this.fovarPlatforms.length > 0;
  }

  /** What the vouchers are worth. */
  get platformCouponsEnableDecuMoney() {
    const worth = (this.platformCoupons ?? []).map(
      ({ coupon, useCount }) => toNumber(coupon?.dealMarketPrice) * toNumber(useCount),
    );
    return this.toPrice(plus(0, ...worth));
  }

  get platformCouponsTotalMoney() {
    if (this.isOrder || this.isReturn) return 0;
    return Math.max(0, Math.min(this.platformCouponsEnableDecuMoney, this.totalMoney));
  }

  override get coveredMoney() {
    return this.platformCouponsTotalMoney;
  }

  // --- Ways to pay

  /** With money that the shop keeps for the customer. */
  get customPayModels() {
    return this.storedPayment.sortedCustomPayModels;
  }

  customPayValue(type: BillCustomPayModelType) {
    return this.customPayModels.find((model) => model.type === type)?.value ?? 0;
  }

  override get storedMoney() {
    return plus(0, ...this.customPayModels.map(({ value }) => value));
  }

  /** What the shop's accounts are to get. */
  override get restMoney() {
    return this.toPrice(plus(super.restMoney, this.repaidMoney));
  }

  /** What the customer owes beside the earlier bills that this one settles: nobody pays a debt twice. */
  get otherDebt() {
    return this.toPrice(Math.min(0, minus(this.customerBalance, this.verifyMoney)));
  }

  /** He can pay it back together with this bill. */
  get mayRepay() {
    return !this.isReturn && !this.isOrder && !this.isDelivery && this.otherDebt < 0;
  }

  get repaidMoney() {
    return this.isAllReturn && this.mayRepay ? -this.otherDebt : 0;
  }

  /** Repays the customer's whole debt with this bill, or doesn't. */
  setAllReturn(isOn: boolean) {
    const { accounts, totalSum, restMoney } = this;
    this.isAllReturn = isOn;
    if (totalSum !== restMoney) accounts.add(minus(this.restMoney, restMoney));
  }

  clearPayMoney() {
    if (this.type !== 'edit') this.scorePayment.switchOff();
    this.storedPayment.payNothing();
    this.isAllReturn = false;
    this.accounts.payNothing();
  }

  override resetPay() {
    super.resetPay();
    this.isAllReturn = false;
    this.scorePayment = new ScorePayment(this);
    this.storedPayment = new StoredPayment(this);
  }

  get showBilledCash() {
    return (
      Boolean(this.customer && this.billedCashRuleOpen) && !this.isOrder && this.type !== 'edit'
    );
  }

  override get payTexts() {
    const models = this.customPayModels
      .filter(({ value }) => value)
      .map(({ title, value }) => `${title} ${moneyText(Number(value))}`);
    const { platformCouponsTotalMoney: covered } = this;
    const vouchers = covered ? [`${t('Check of certificate')} ${moneyText(covered)}`] : [];
    return [...super.payTexts, ...models, ...vouchers];
  }

  override reset() {
    super.reset();
    this.billedCashRuleOpen = true;
    this.billedCashCalcProcessDigest = [];
    this.billedCashAmount = 0;
  }

  // --- Inner working

  /** Money due by its sign, before earlier bills, fees, points and wiped-off change. */
  protected get signedMoney() {
    if (this.isOrder) return this.salesMoney;
    return minus(this.salesMoney, this.actMoney, this.coupMoney);
  }

  private amountDue(signed: number) {
    const score = this.isOrder ? 0 : this.scorePayment.scoreDeductionMoney;
    const change = this.isReturn ? -score : score;
    const due = minus(plus(Math.abs(signed), this.otherCost), change, this.favorMoney);
    return this.toPrice(due);
  }
}
