import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { AppLogger } from '../../core/AppLogger';
import { minus, plus } from '../../core/DecimalMath';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import { BillApiSvc } from '../editor/BillApiSvc';
import { PayModeUtl } from '../payment/PayModeUtl';
import type { CustomPayModel } from '../payment/payItems';
import {
  PayMode,
  PayMoneyRoundMode,
  PayPriority,
  PayType,
  type StoredPayRule,
} from '../StoredPayRules';
import type { SalePayStore } from './SalePayStore';
import { maxStoredPay, type StoredPay, shareStoredMoney, usableStoredPay } from './storedPay';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

/**
 * What the customer pays of a sale with money that the shop keeps for him: what he recharged, and what
 * he got as a gift. The paying screen begins with a new one.
 */
export class StoredPayment {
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

  constructor(private readonly bill: SalePayStore) {
    makeAutoObservable<this, 'bill'>(this, { bill: false, rechargePayMode: observableRef });
  }

  get balancePayVisiable() {
    const { isReturn, isOrder, isAllReturn, principal } = this.bill;
    if (isReturn || isOrder || isAllReturn) return false;
    return this.wasPaidWith(balancePay) || principal > 0;
  }

  get storedGiftPayVisiable() {
    const { isReturn, isOrder, customer } = this.bill;
    if (isReturn || isOrder || !this.storedGiftPayMode) return false;
    return this.wasPaidWith(storedGiftPay) || Number(customer?.giftBalance) > 0;
  }

  get maxStoredValuePayMoney() {
    return maxStoredPay(this.principalPay, this.due);
  }

  get maxStoredGiftPayMoney() {
    return maxStoredPay(this.giftPay, this.due);
  }

  get realStoredValuePayMoney() {
    const isFirst = this.enableStoredValuePay && this.payPriority === PayPriority.StoreValue;
    const taken = isFirst ? 0 : this.storedGiftPayMoney;
    return usableStoredPay(this.principalPay, this.due, minus(this.due.due, taken));
  }

  get realStoredGiftPayMoney() {
    const isFirst = this.enableStoredGiftPay && this.payPriority === PayPriority.Gift;
    const taken = isFirst ? 0 : this.balancePayMoney;
    return usableStoredPay(this.giftPay, this.due, minus(this.due.due, taken));
  }

  get balancePayMoney() {
    return this.bill.customPayValue(balancePay);
  }

  get storedGiftPayMoney() {
    return this.bill.customPayValue(storedGiftPay);
  }

  /** Money of the customer may only go with a code that he got. */
  get balancePayShouldCheck() {
    const isWanted = stores.commonStore.systemParam.sales_pay_stored_value_need_verify === '1';
    return isWanted && this.bill.storedMoney > 0;
  }

  get sortedCustomPayModels(): CustomPayModel[] {
    const isGiftFirst = this.payPriority !== PayPriority.StoreValue;
    const order: number[] = isGiftFirst ? [storedGiftPay, balancePay] : [balancePay, storedGiftPay];
    return [...this.bill.customPayModels].sort(
      (a, b) => order.indexOf(a.type) - order.indexOf(b.type),
    );
  }

  /** Loads how the shop lets stored money pay; a failure leaves the rule as it was. */
  async loadStoredGiftDeducitonRule() {
    const { bill } = this;
    const reply = await BillApiSvc.fetchRechargePayMode().catch(() => undefined);
    if (!reply || bill.storedPayment !== this) return;
    runInAction(() => {
      this.rechargePayMode = reply.data ?? undefined;
      if (this.rechargePayMode?.payMode === PayMode.SeparatePay) {
        this.applyRule(this.rechargePayMode);
      }
      bill.setPayAccounts();
      this.updateStoredValueOrGiftPayItem();
    });
  }

  /** Lists both kinds of stored money among the ways to pay, where they are. */
  offer() {
    const { bill } = this;
    const isSeparate = this.rechargePayMode?.payMode === PayMode.SeparatePay;
    const principalMode = isSeparate ? this.storedValuePayMode : PayType.CustomAmount;
    const principalTitle = PayModeUtl.isCustomAmount(principalMode)
      ? 'storedPrincipalPayment'
      : 'storedValueDeduction';
    const giftTitle = PayModeUtl.isCustomAmount(this.storedGiftPayMode)
      ? 'giftPayment'
      : 'storedGiftDeduction';
    bill.offer(this.balancePayVisiable, {
      type: balancePay,
      title: t(isSeparate ? principalTitle : 'rechargePay'),
      payMode: principalMode,
    });
    const hasGift = isSeparate && this.storedGiftPayVisiable;
    bill.offer(hasGift || this.wasPaidWith(storedGiftPay), {
      type: storedGiftPay,
      title: t(giftTitle),
      payMode: this.storedGiftPayMode,
    });
  }

  /** Works out anew what stored money pays. */
  updateStoredValueOrGiftPayItem() {
    const { bill } = this;
    if (bill.type === 'edit') return;
    AppLogger.logDefault('--- 开始更新自定义支付模型 ---');
    const shares = shareStoredMoney({
      ...this.due,
      rule: this.rechargePayMode ?? { payMode: PayMode.Unopened, payPriority: 0 },
      principal: this.principalPay,
      gift: this.giftPay,
      isFirst: Boolean(stores.commonStore.storedPayFirst),
    });
    this.updateBalancePayItem(plus(shares.principal, this.depositPay));
    if (this.rechargePayMode?.payMode !== PayMode.SeparatePay) return;
    this.setPay(storedGiftPay, shares.gift);
    this.checkTips();
    AppLogger.logDefault(`--- 更新自定义支付模型为 :>> ${JSON.stringify(bill.customPayModels)}`);
  }

  /** The cashier typed how much principal pays: gift money follows. */
  updateStoredGiftPay() {
    const { customPayModelsMap } = this.bill;
    const isFollowing =
      PayModeUtl.isCustomAmount(customPayModelsMap.get(balancePay)?.payMode) &&
      !PayModeUtl.isCustomAmount(customPayModelsMap.get(storedGiftPay)?.payMode);
    if (!stores.commonStore.storedPayFirst || !isFollowing) return;
    this.setPay(storedGiftPay, this.enableStoredGiftPay ? this.realStoredGiftPayMoney : 0);
  }

  updateBalancePayItem(value: number) {
    this.setPay(balancePay, value);
  }

  /** An order's deposit lies with the principal, where that is one purse, and pays first. */
  private get depositPay() {
    const { customPayModelsMap, depositInPrincipal } = this.bill;
    const isTyped = PayModeUtl.isCustomAmount(customPayModelsMap.get(balancePay)?.payMode);
    return isTyped ? depositInPrincipal : 0;
  }

  private get payPriority() {
    return this.rechargePayMode?.payPriority;
  }

  /** What is left for stored money. */
  private get due() {
    const { totalMoney, platformCouponsTotalMoney, depositMoney } = this.bill;
    const due = Math.max(0, minus(totalMoney, platformCouponsTotalMoney, depositMoney));
    return { due, priceScale: stores.commonStore.priceScale };
  }

  private get principalPay(): StoredPay {
    return {
      payMode: this.bill.customPayModelsMap.get(balancePay) && this.storedValuePayMode,
      payValue: this.storedValuePayValue,
      roundMode: this.storedValuePayMoneyRoundMode,
      balance: minus(this.bill.principal, this.bill.depositInPrincipal),
      isOn: this.enableStoredValuePay,
    };
  }

  private get giftPay(): StoredPay {
    return {
      payMode: this.bill.customPayModelsMap.get(storedGiftPay) && this.storedGiftPayMode,
      payValue: this.storedGiftPayValue,
      roundMode: this.giftPayMoneyRoundMode,
      balance: Number(this.bill.customer?.giftBalance) || 0,
      isOn: this.enableStoredGiftPay,
    };
  }

  private wasPaidWith(typeId: number) {
    const { savedPayways = [] } = this.bill;
    return savedPayways.some((payway) => payway.typeId === typeId && payway.money > 0);
  }

  private setPay(type: CustomPayModel['type'], value: number) {
    const model = this.bill.customPayModelsMap.get(type);
    if (model) model.value = value;
  }

  private applyRule(rule: StoredPayRule) {
    this.storedGiftPayMode = rule.giftPayMode;
    this.storedGiftPayValue = Number(rule.giftPayValue) || 0;
    this.giftPayMoneyRoundMode = rule.giftPayMoneyRoundMode;
    this.storedValuePayMode = rule.storeValuePayMode;
    this.storedValuePayValue = Number(rule.storeValuePayValue) || 0;
    this.storedValuePayMoneyRoundMode = rule.storeValuePayMoneyRoundMode;
    // The rows must exist before their usable amounts can be known.
    this.bill.setPayAccounts();
    const isOn = (payMode: number, typeId: number) =>
      PayModeUtl.isDeduction(payMode) &&
      (this.bill.savedPayways
        ? this.wasPaidWith(typeId)
        : Boolean(stores.commonStore.storedPayFirst));
    this.enableStoredValuePay = isOn(this.storedValuePayMode, balancePay);
    this.enableStoredGiftPay = isOn(this.storedGiftPayMode, storedGiftPay);
    this.firstUsableStoredGiftPayMoney = this.realStoredGiftPayMoney;
    this.firstUsableStoredValuePayMoney = this.realStoredValuePayMoney;
    this.showStoredValuePayMoneyChangedTip = false;
    this.showStoredGiftPayMoneyChangedTip = false;
  }

  private checkTips() {
    const { customPayModelsMap } = this.bill;
    const isDeducted = (type: CustomPayModel['type']) =>
      PayModeUtl.isDeduction(customPayModelsMap.get(type)?.payMode);
    if (
      isDeducted(storedGiftPay) &&
      this.realStoredGiftPayMoney !== this.firstUsableStoredGiftPayMoney
    ) {
      this.showStoredGiftPayMoneyChangedTip = true;
    }
    if (
      isDeducted(balancePay) &&
      this.realStoredValuePayMoney !== this.firstUsableStoredValuePayMoney
    ) {
      this.showStoredValuePayMoneyChangedTip = true;
    }
  }
}
