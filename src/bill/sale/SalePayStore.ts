import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { AppLogger } from '../../core/AppLogger';
import { minus, plus, round } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { CustomPayModel } from '../editor/payAccounts';
import { PayModeUtl } from '../payment/PayModeUtl';
import {
  PayMode,
  PayMoneyRoundMode,
  PayPriority,
  PayType,
  type StoredPayRule,
} from '../StoredPayRules';
import { SalePriceStore } from './SalePriceStore';
import {
  affordableGrades,
  bestDeduction,
  deductionOf,
  deductionSteps,
  hasGrades,
  lowerMoneyLimit,
  type ScoreGrade,
  scoreDeductionItemOf,
  unlimitedScore,
  upperMoneyLimit,
} from './scoreDeduction';
import { maxStoredPay, type StoredPay, shareStoredMoney, usableStoredPay } from './storedPay';

const { balancePay, storedGiftPay, allReturn } = BillCustomPayModelType;
const NO_SCORE: ScoreGrade = { money: 0, score: 0 };

const toNumber = (value: unknown) => Number(value) || 0;

/** What a sale comes to, and what the customer pays of it with stored money and points. */
export abstract class SalePayStore extends SalePriceStore {
  enableScoreDeduction = false;
  scoreDeductionMoney = 0;
  scoreDeductionScore = 0;
  optimalDeductionRule = NO_SCORE;
  /** The sale earns points. */
  generateScore = true;

  rechargePayMode?: StoredPayRule = undefined;
  enableStoredValuePay = false;
  enableStoredGiftPay = false;
  /** The cashier has touched the switch. */
  changeEnableStoredValuePay = false;
  changeEnableStoredGiftPay = false;
  storedValuePayMode: number = PayType.ByReceivableRatio;
  storedGiftPayMode: number = PayType.ByReceivableRatio;
  storedValuePayValue = 0;
  storedGiftPayValue = 0;
  storedValuePayMoneyRoundMode: number = PayMoneyRoundMode.None;
  giftPayMoneyRoundMode: number = PayMoneyRoundMode.None;
  firstUsableStoredValuePayMoney = 0;
  firstUsableStoredGiftPayMoney = 0;
  showStoredValuePayMoneyChangedTip = false;
  showStoredGiftPayMoneyChangedTip = false;
  /** The customer's whole debt is repaid with this bill. */
  isAllReturn = false;

  /** Stands for one stay on the paying page; what is asked there mustn't reach the next one. */
  protected payment = {};

  constructor() {
    super();
    makeObservable(this, {
      enableScoreDeduction: observable,
      scoreDeductionMoney: observable,
      scoreDeductionScore: observable,
      optimalDeductionRule: observableRef,
      generateScore: observable,
      rechargePayMode: observableRef,
      enableStoredValuePay: observable,
      enableStoredGiftPay: observable,
      changeEnableStoredValuePay: observable,
      changeEnableStoredGiftPay: observable,
      storedValuePayMode: observable,
      storedGiftPayMode: observable,
      storedValuePayValue: observable,
      storedGiftPayValue: observable,
      storedValuePayMoneyRoundMode: observable,
      giftPayMoneyRoundMode: observable,
      firstUsableStoredValuePayMoney: observable,
      firstUsableStoredGiftPayMoney: observable,
      showStoredValuePayMoneyChangedTip: observable,
      showStoredGiftPayMoneyChangedTip: observable,
      isAllReturn: observable,
      totalMoney: computed,
      scoreDeductionItem: computed,
      updateStoredValueOrGiftPayItem: action,
      updateStoredGiftPay: action,
      updateBalancePayItem: action,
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

  /** What the customer can still spend beside open orders. */
  get availableBalance() {
    const { giftBalance, orderRestMoney } = this.customer ?? {};
    return minus(plus(this.principal, toNumber(giftBalance)), toNumber(orderRestMoney));
  }

  // --- Vouchers of outside platforms

  get platformCouponsEnable() {
    return !this.isOrder && !this.isReturn && this.fovarPlatforms.length > 0;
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

  // --- Stored money

  get balancePayVisiable() {
    if (this.isReturn || this.isOrder || this.isAllReturn) return false;
    return this.wasPaidWith(balancePay) || this.principal > 0;
  }

  get storedGiftPayVisiable() {
    if (this.isReturn || this.isOrder || !this.storedGiftPayMode) return false;
    return this.wasPaidWith(storedGiftPay) || toNumber(this.customer?.giftBalance) > 0;
  }

  get maxStoredValuePayMoney() {
    return maxStoredPay(this.principalPay, this.due);
  }

  get maxStoredGiftPayMoney() {
    return maxStoredPay(this.giftPay, this.due);
  }

  get realStoredValuePayMoney() {
    const isFirst = this.enableStoredValuePay && this.payPriority === PayPriority.StoreValue;
    const taken = isFirst ? 0 : this.customPayValue(storedGiftPay);
    return usableStoredPay(this.principalPay, this.due, minus(this.due.due, taken));
  }

  get realStoredGiftPayMoney() {
    const isFirst = this.enableStoredGiftPay && this.payPriority === PayPriority.Gift;
    const taken = isFirst ? 0 : this.customPayValue(balancePay);
    return usableStoredPay(this.giftPay, this.due, minus(this.due.due, taken));
  }

  get balancePayMoney() {
    return this.customPayValue(balancePay);
  }

  get storedGiftPayMoney() {
    return this.customPayValue(storedGiftPay);
  }

  /** Money of the customer may only go with a code that he got. */
  get balancePayShouldCheck() {
    const isWanted = stores.commonStore.systemParam.sales_pay_stored_value_need_verify === '1';
    return isWanted && this.storedMoney > 0;
  }

  get sortedCustomPayModels(): CustomPayModel[] {
    const isGiftFirst = this.payPriority !== PayPriority.StoreValue;
    const order: number[] = isGiftFirst
      ? [storedGiftPay, balancePay, allReturn]
      : [balancePay, storedGiftPay, allReturn];
    return [...this.customPayModels].sort((a, b) => order.indexOf(a.type) - order.indexOf(b.type));
  }

  get allReturnMoney() {
    const model = this.customPayModelsMap.get(allReturn);
    if (model) return toNumber(model.value);
    return this.toPrice(Math.min(0, this.customerBalance));
  }

  /** Loads how the shop lets stored money pay; a failure leaves the rule as it was. */
  async loadStoredGiftDeducitonRule() {
    const { payment } = this;
    const reply = await BillApiSvc.fetchRechargePayMode().catch(() => undefined);
    if (!reply || payment !== this.payment) return;
    runInAction(() => {
      this.rechargePayMode = reply.data ?? undefined;
      if (this.rechargePayMode?.payMode === PayMode.SeparatePay)
        this.applyRule(this.rechargePayMode);
      this.setPayAccounts();
      this.updateStoredValueOrGiftPayItem();
    });
  }

  override setPayAccounts() {
    super.setPayAccounts();
    const isSeparate = this.rechargePayMode?.payMode === PayMode.SeparatePay;
    const principalMode = isSeparate ? this.storedValuePayMode : PayType.CustomAmount;
    const principalTitles = PayModeUtl.isCustomAmount(principalMode)
      ? 'storedPrincipalPayment'
      : 'storedValueDeduction';
    const giftTitle = PayModeUtl.isCustomAmount(this.storedGiftPayMode)
      ? 'giftPayment'
      : 'storedGiftDeduction';
    this.offer(this.balancePayVisiable, {
      type: balancePay,
      title: t(isSeparate ? principalTitles : 'rechargePay'),
      payMode: principalMode,
    });
    const hasGift = isSeparate && this.storedGiftPayVisiable;
    this.offer(hasGift || this.wasPaidWith(storedGiftPay), {
      type: storedGiftPay,
      title: t(giftTitle),
      payMode: this.storedGiftPayMode,
    });
    const hasDebt = !this.isReturn && !this.isOrder && this.customerBalance < 0;
    this.offer(hasDebt, { type: allReturn, title: t('repayment') });
  }

  /** Works out anew what stored money pays. */
  updateStoredValueOrGiftPayItem(done?: () => void) {
    if (this.type === 'edit') return;
    AppLogger.logDefault('--- 开始更新自定义支付模型 ---');
    const shares = shareStoredMoney({
      ...this.due,
      rule: this.rechargePayMode ?? { payMode: PayMode.Unopened, payPriority: 0 },
      principal: this.principalPay,
      gift: this.giftPay,
      isFirst: Boolean(stores.commonStore.storedPayFirst),
    });
    this.setCustomPay(balancePay, shares.principal);
    if (this.rechargePayMode?.payMode !== PayMode.SeparatePay) return;
    this.setCustomPay(storedGiftPay, shares.gift);
    this.checkTips();
    AppLogger.logDefault(`--- 更新自定义支付模型为 :>> ${JSON.stringify(this.customPayModels)}`);
    done?.();
  }

  /** The cashier typed how much principal pays: gift money follows. */
  updateStoredGiftPay() {
    const isFollowing =
      PayModeUtl.isCustomAmount(this.customPayModelsMap.get(balancePay)?.payMode) &&
      !PayModeUtl.isCustomAmount(this.customPayModelsMap.get(storedGiftPay)?.payMode);
    if (!stores.commonStore.storedPayFirst || !isFollowing) return;
    this.setCustomPay(storedGiftPay, this.enableStoredGiftPay ? this.realStoredGiftPayMoney : 0);
  }

  updateBalancePayItem(value: number) {
    this.setCustomPay(balancePay, value);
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
      model.value = this.toPrice(Math.min(0, this.customerBalance));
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
    if (this.type !== 'edit') this.switchScoreOff();
    for (const model of this.customPayModels) model.value = 0;
    this.isAllReturn = false;
    // What stands on the accounts follows the stored money, so it goes last.
    setTimeout(() => runInAction(() => super.clearPayMoney()));
  }

  override resetPay() {
    super.resetPay();
    this.payment = {};
    this.isAllReturn = false;
    this.switchScoreOff();
    this.optimalDeductionRule = NO_SCORE;
    this.rechargePayMode = undefined;
    this.enableStoredValuePay = false;
    this.enableStoredGiftPay = false;
    this.changeEnableStoredValuePay = false;
    this.changeEnableStoredGiftPay = false;
    this.storedValuePayMode = PayType.ByReceivableRatio;
    this.storedGiftPayMode = PayType.ByReceivableRatio;
    this.storedValuePayValue = 0;
    this.storedGiftPayValue = 0;
    this.storedValuePayMoneyRoundMode = PayMoneyRoundMode.None;
    this.giftPayMoneyRoundMode = PayMoneyRoundMode.None;
    this.firstUsableStoredValuePayMoney = 0;
    this.firstUsableStoredGiftPayMoney = 0;
    this.showStoredValuePayMoneyChangedTip = false;
    this.showStoredGiftPayMoneyChangedTip = false;
  }

  // --- Points

  /** The points rule for this bill; nothing where points can't pay it. */
  get scoreDeductionItem() {
    const { useScore, businessParams, scoreDeductionRule } = stores.commonStore;
    const isOpen =
      useScore &&
      this.customer &&
      !this.isOrder &&
      !this.isNoVerifyReturn &&
      this.salesMoney !== 0 &&
      !this.verifySaleInfo.billIds;
    if (!isOpen) return undefined;
    return scoreDeductionItemOf({
      modeText: businessParams.sale_bill_score_mode,
      configText: businessParams.sale_bill_score_config,
      baseRule: scoreDeductionRule,
      allScore: toNumber(this.customer?.score),
    });
  }

  /** The most that points could pay on this bill. */
  get maxDeductionMoney() {
    if (this.isNoVerifyReturn && this.salesMoney === 0) return 0;
    const lines = plus(0, ...this.detailItems.map((line) => line.roundMoney));
    const fee = this.isNoVerifyReturn ? -this.otherCost : this.otherCost;
    const sum = plus(Math.abs(lines), fee);
    const left = Math.abs(minus(sum, this.actMoney, this.coupMoney, this.verifyMoney));
    return this.toPrice(minus(left, this.favorMoney));
  }

  get lowerLimitDeductionMoneyByRule() {
    const item = this.scoreDeductionItem;
    return item ? lowerMoneyLimit(item, stores.commonStore.priceScale) : 0;
  }

  get upperLimitDeductionMoneyByRule() {
    const item = this.scoreDeductionItem;
    return item ? upperMoneyLimit(item, this.maxDeductionMoney) : 0;
  }

  get upperNolimitedDeductionScoreByRule() {
    const item = this.scoreDeductionItem;
    return item ? unlimitedScore(item, this.maxDeductionMoney) : 0;
  }

  getPerRuleDeductionNum() {
    const item = this.scoreDeductionItem;
    return item
      ? deductionSteps(item, this.maxDeductionMoney)
      : { perScore: 1, perMoney: 1, num: 0 };
  }

  calculateMaxDeductionByRule(num: number, perMoney: number, perScore: number, capped = true) {
    const limit = capped ? this.upperLimitDeductionMoneyByRule : undefined;
    return deductionOf(num, perMoney, perScore, limit);
  }

  /** Fits the points to the bill as it is now, and the stored money and accounts after them. */
  reCalcuMaxDeductionMoney() {
    this.fitScore();
    this.updateStoredValueOrGiftPayItem();
    this.setPayAccounts();
  }

  // --- Inner working

  /** Money due by its sign, before earlier bills, fees, points and wiped-off change. */
  protected get signedMoney() {
    if (this.isOrder) return this.salesMoney;
    return minus(this.salesMoney, this.actMoney, this.coupMoney);
  }

  protected switchScoreOff() {
    this.enableScoreDeduction = false;
    this.scoreDeductionMoney = 0;
    this.scoreDeductionScore = 0;
  }

  private get verifyMoney() {
    return this.isOrder ? 0 : toNumber(this.verifySaleInfo.balance);
  }

  private amountDue(signed: number) {
    const score = this.isOrder ? 0 : this.scoreDeductionMoney;
    const change = this.isReturn ? -score : score;
    const due = minus(plus(Math.abs(signed), this.otherCost), change, this.favorMoney);
    return this.toPrice(due);
  }

  /** Recharged money: kept apart from the balance where the shop verifies its use. */
  private get principal() {
    const { balance, storedBalance } = this.customer ?? {};
    const isApart = stores.commonStore.systemParam.rofa_enable_verification === '1';
    return toNumber(isApart ? storedBalance : balance);
  }

  private get payPriority() {
    return this.rechargePayMode?.payPriority;
  }

  /** What is left for stored money. */
  private get due() {
    const due = Math.max(0, minus(this.totalMoney, this.platformCouponsTotalMoney));
    return { due, priceScale: stores.commonStore.priceScale };
  }

  private get principalPay(): StoredPay {
    return {
      payMode: this.customPayModelsMap.get(balancePay) && this.storedValuePayMode,
      payValue: this.storedValuePayValue,
      roundMode: this.storedValuePayMoneyRoundMode,
      balance: this.principal,
      isOn: this.enableStoredValuePay,
    };
  }

  private get giftPay(): StoredPay {
    return {
      payMode: this.customPayModelsMap.get(storedGiftPay) && this.storedGiftPayMode,
      payValue: this.storedGiftPayValue,
      roundMode: this.giftPayMoneyRoundMode,
      balance: toNumber(this.customer?.giftBalance),
      isOn: this.enableStoredGiftPay,
    };
  }

  private wasPaidWith(typeId: number) {
    return (this.savedPayways ?? []).some((payway) => payway.typeId === typeId && payway.money > 0);
  }

  private setCustomPay(type: CustomPayModel['type'], value: number) {
    const model = this.customPayModelsMap.get(type);
    if (model) model.value = value;
  }

  /** A way to pay keeps its amount as long as it is offered. */
  private offer(isOffered: boolean, values: Pick<CustomPayModel, 'type' | 'title' | 'payMode'>) {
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

  private applyRule(rule: StoredPayRule) {
    this.storedGiftPayMode = rule.giftPayMode;
    this.storedGiftPayValue = toNumber(rule.giftPayValue);
    this.giftPayMoneyRoundMode = rule.giftPayMoneyRoundMode;
    this.storedValuePayMode = rule.storeValuePayMode;
    this.storedValuePayValue = toNumber(rule.storeValuePayValue);
    this.storedValuePayMoneyRoundMode = rule.storeValuePayMoneyRoundMode;
    // The rows must exist before their usable amounts can be known.
    this.setPayAccounts();
    const isOn = (payMode: number, typeId: number) =>
      PayModeUtl.isDeduction(payMode) &&
      (this.savedPayways ? this.wasPaidWith(typeId) : Boolean(stores.commonStore.storedPayFirst));
    this.enableStoredValuePay = isOn(this.storedValuePayMode, balancePay);
    this.enableStoredGiftPay = isOn(this.storedGiftPayMode, storedGiftPay);
    this.firstUsableStoredGiftPayMoney = this.realStoredGiftPayMoney;
    this.firstUsableStoredValuePayMoney = this.realStoredValuePayMoney;
    this.showStoredValuePayMoneyChangedTip = false;
    this.showStoredGiftPayMoneyChangedTip = false;
  }

  private checkTips() {
    const { isDeduction } = PayModeUtl;
    const gift = this.customPayModelsMap.get(storedGiftPay);
    const principal = this.customPayModelsMap.get(balancePay);
    if (
      isDeduction(gift?.payMode) &&
      this.realStoredGiftPayMoney !== this.firstUsableStoredGiftPayMoney
    ) {
      this.showStoredGiftPayMoneyChangedTip = true;
    }
    if (
      isDeduction(principal?.payMode) &&
      this.realStoredValuePayMoney !== this.firstUsableStoredValuePayMoney
    ) {
      this.showStoredValuePayMoneyChangedTip = true;
    }
  }

  private fitScore() {
    const item = this.scoreDeductionItem;
    if (!item) {
      if (this.type === 'edit') return;
      this.switchScoreOff();
      this.optimalDeductionRule = NO_SCORE;
      return;
    }
    const max = this.maxDeductionMoney;
    const best = bestDeduction(item, max, stores.commonStore.priceScale);
    this.optimalDeductionRule = best;
    if (!best.money) this.switchScoreOff();
    if (!this.enableScoreDeduction) return;
    if (hasGrades(item)) {
      const chosen = affordableGrades(item, max).find(
        ({ money }) => String(money) === String(this.scoreDeductionMoney),
      );
      this.scoreDeductionMoney = (chosen ?? best).money;
      this.scoreDeductionScore = (chosen ?? best).score;
    } else if (this.scoreDeductionMoney > Math.min(max, upperMoneyLimit(item, max))) {
      this.switchScoreOff();
    }
  }
}
