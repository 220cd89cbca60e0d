import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { minus, plus, round } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { CustomPayModel } from '../editor/payAccounts';
import { SalePriceStore } from './SalePriceStore';
import { ScorePayment } from './ScorePayment';
import { StoredPayment } from './StoredPayment';

const { allReturn } = BillCustomPayModelType;

const toNumber = (value: unknown) => Number(value) || 0;

/** What a sale comes to, and what pays it beside the shop's accounts. */
export abstract class SalePayStore extends SalePriceStore {
  scorePayment = new ScorePayment(this);
  storedPayment = new StoredPayment(this);
  /** The sale earns points. */
  generateScore = true;
  /** The customer's whole debt is repaid with this bill. */
  isAllReturn = false;

  constructor() {
    super();
    makeObservable(this, {
      scorePayment: observableRef,
      storedPayment: observableRef,
      generateScore: observable,
      isAllReturn: observable,
      totalMoney: computed,
      setAllReturn: action,
      reCalcuMaxDeductionMoney: action,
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

  override get platformCouponsTotalMoney() {
    if (this.isOrder || this.isReturn) return 0;
    return Math.max(0, Math.min(this.platformCouponsEnableDecuMoney, this.totalMoney));
  }

  // --- Ways to pay

  /** The deposit of an order may have an account of its own. */
  override getDefaultPayAccount() {
    const { order_deposit_account: deposit } = stores.commonStore.systemParam;
    const own = this.payAccounts.find(
      ({ account }) => String(account.id) === deposit && !this.isClosed(account),
    );
    return (this.isOrder && own) || super.getDefaultPayAccount();
  }

  override setPayAccounts() {
    super.setPayAccounts();
    this.storedPayment.offer();
    const hasDebt = !this.isReturn && !this.isOrder && !this.isDelivery && this.otherDebt < 0;
    this.offer(hasDebt, { type: allReturn, title: t('repayment') });
  }

  /** A way to pay keeps its amount as long as it is offered. */
  offer(isOffered: boolean, values: Pick<CustomPayModel, 'type' | 'title' | 'payMode'>) {
    const model = this.customPayModelsMap.get(values.type);
    if (!isOffered) {
      if (model) this.customPayModels = this.customPayModels.filter((one) => one !== model);
    } else if (model) {
      Object.assign(model, values);
    } else {
      const saved = this.savedPayways?.find(({ typeId }) => typeId === values.type);
      this.customPayModels.push({ ...values, value: Math.abs(saved?.money ?? 0), editable: true });
    }
  }

  /** Fits the points to the bill as it is now, and the stored money and accounts after them. */
  reCalcuMaxDeductionMoney() {
    this.scorePayment.fit();
    this.storedPayment.updateStoredValueOrGiftPayItem();
    this.setPayAccounts();
  }

  get allReturnMoney() {
    const model = this.customPayModelsMap.get(allReturn);
    return model ? toNumber(model.value) : this.otherDebt;
  }

  /** What the customer owes beside the earlier bills that this one settles: nobody pays a debt twice. */
  get otherDebt() {
    return this.toPrice(Math.min(0, minus(this.customerBalance, this.verifyMoney)));
  }

  /** Repays the customer's whole debt with this bill, or doesn't. */
  setAllReturn(isOn: boolean) {
    this.isAllReturn = isOn;
    const model = this.customPayModelsMap.get(allReturn);
    if (!this.customer || !model) return;
    const account = this.getDefaultPayAccount();
    const filled = this.payAccounts.filter(
      (item) => Number(item.value) !== 0 && !this.isClosed(item.account),
    );
    if (isOn) {
      model.value = this.otherDebt;
      const hasDefault = !filled.length || filled.some((item) => item.account.defaultFlag === 1);
      const other = filled[0] ?? this.payAccounts.find((item) => !this.isClosed(item.account));
      const target = account && hasDefault ? account : other;
      if (target) target.value = round(plus(target.value, Math.abs(model.value)), 2);
      return;
    }
    let left = Math.abs(toNumber(model.value));
    const sources = account && account.value >= left ? [account] : filled;
    for (const item of sources) {
      const taken = Math.min(left, item.value);
      item.value = round(minus(item.value, taken), 2);
      left = minus(left, taken);
    }
    model.value = 0;
  }

  override clearPayMoney() {
    if (this.type !== 'edit') this.scorePayment.switchOff();
    for (const model of this.customPayModels) model.value = 0;
    this.isAllReturn = false;
    // What stands on the accounts follows the stored money, so it goes last.
    setTimeout(() => runInAction(() => super.clearPayMoney()));
  }

  override resetPay() {
    super.resetPay();
    this.isAllReturn = false;
    this.scorePayment = new ScorePayment(this);
    this.storedPayment = new StoredPayment(this);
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
