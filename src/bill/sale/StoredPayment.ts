import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { Toast } from '../../components/popup/Toast';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { askTwice } from '../../net/askTwice';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { BillFullPayWay } from '../details/BillFullRecord';
import { BillApiSvc } from '../editor/BillApiSvc';
import { isHis, openThen } from '../payment/openThen';
import { PayModeUtl } from '../payment/PayModeUtl';
import type { CustomPayModel } from '../payment/payItems';
import { GIFTS, PURSE, type Way } from '../payment/paymentOf';
import { PayMode, PayPriority, PayType, type StoredPayRule } from '../StoredPayRules';
import type { SaleFormPayWay } from '../saleForm';
import type { SaleEditorStore } from './SaleEditorStore';
import { maxStoredPay, type StoredPay, usableStoredPay } from './storedPay';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

const TYPES = [balancePay, storedGiftPay];
const wayOf = (type: BillCustomPayModelType) => (type === balancePay ? PURSE : GIFTS);

const storedIn = (payways: readonly BillFullPayWay[], type: BillCustomPayModelType) =>
  payways.find(({ typeId, money }) => typeId === type && money > 0)?.money ?? 0;

/** Can be asked before anybody knows what is due. */
export const askForRule = () =>
  askTwice(() => BillApiSvc.fetchRechargePayMode()).catch(() => undefined);

/**
 * What the customer pays of a sale with money that the shop keeps for him: what he recharged, and what
 * he got as a gift. The paying screen begins with a new one.
 */
export class StoredPayment {
  /** Unknown until it is read: gift money can't pay then. */
  rechargePayMode?: Partial<StoredPayRule> = undefined;
  private firstDeductions: ReadonlyMap<BillCustomPayModelType, number> = new Map();

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'firstDeductions'>(this, {
      bill: false,
      rechargePayMode: observableRef,
      firstDeductions: observableRef,
    });
  }

  private get balancePayVisible() {
    const { isReturn, isOrder, buyer } = this.bill;
    if (isReturn || isOrder) return false;
    return Boolean(this.savedMoney(balancePay)) || (!buyer.repaidMoney && this.purse > 0);
  }

  private get storedGiftPayVisible() {
    const { isReturn, isOrder, customer } = this.bill;
    if (isReturn || isOrder) return false;
    if (this.savedMoney(storedGiftPay)) return true;
    return Boolean(this.rule?.giftPayMode) && Number(customer?.giftBalance) > 0;
  }

  /** What the row of the principal can take. Both kinds of money may be one purse; a debt takes no gift. */
  private get purse() {
    const principal = Math.max(0, this.bill.buyer.principal);
    return this.rule ? principal : plus(principal, this.gift);
  }

  /** Whether it pays, or would as soon as something is due. */
  isOn(type: BillCustomPayModelType) {
    const way = wayOf(type);
    const said = this.bill.accounts.said.find((one) => one.way === way);
    return said ? Boolean(said.money || said.takes) : this.first.includes(way);
  }

  /** What a deduction takes, or would take. */
  deductionOf(type: BillCustomPayModelType) {
    if (this.isOn(type)) return this.moneyOf(type);
    const other = this.moneyOf(type === balancePay ? storedGiftPay : balancePay);
    return usableStoredPay(this.payOf(type), this.due, minus(this.due.due, other));
  }

  /** The amount due has changed a deduction since the payment began. */
  hasChanged(type: BillCustomPayModelType) {
    const isDeduction = PayModeUtl.isDeduction(this.payOf(type).payMode);
    return isDeduction && this.deductionOf(type) !== this.firstDeductions.get(type);
  }

  moneyOf(type: BillCustomPayModelType) {
    return this.models.find((model) => model.type === type)?.value ?? 0;
  }

  get payways(): SaleFormPayWay[] {
    return TYPES.map((typeId) => ({
      typeId,
      money: this.moneyOf(typeId),
      payFlag: 1,
      tallyType: 1,
    })).filter(({ money }) => money > 0);
  }

  /** Money of the customer may only go with a code that he got. Not every server tells to how much he has agreed. */
  get balancePayShouldCheck() {
    const { storedMoney, originData } = this.bill;
    const isWanted = stores.commonStore.systemParam.sales_pay_stored_value_need_verify === '1';
    const { storedPaid = 0, giftPaid = 0 } = originData?.main ?? {};
    const agreed = this.hasOtherBuyer ? 0 : Math.max(0, plus(storedPaid, giftPaid));
    return isWanted && storedMoney > agreed;
  }

  /** What the customer can pay with, and what it pays. */
  get models(): CustomPayModel[] {
    const { rule } = this;
    const { accounts } = this.bill;
    const models: CustomPayModel[] = [];
    if (this.balancePayVisible) {
      const payMode = rule?.storeValuePayMode ?? PayType.CustomAmount;
      const isTyped = PayModeUtl.isCustomAmount(payMode);
      const ownTitle = isTyped ? 'storedPrincipalPayment' : 'storedValueDeduction';
      const title = t(rule ? ownTitle : 'rechargePay');
      models.push({ type: balancePay, title, payMode, value: accounts.moneyOn(PURSE) });
    }
    if (this.storedGiftPayVisible) {
      const payMode = rule?.giftPayMode ?? PayType.ByReceivableRatio;
      const title = t(PayModeUtl.isCustomAmount(payMode) ? 'giftPayment' : 'storedGiftDeduction');
      models.push({ type: storedGiftPay, title, payMode, value: accounts.moneyOn(GIFTS) });
    }
    return rule?.payPriority === PayPriority.StoreValue ? models : models.reverse();
  }

  /** Loads how the shop lets stored money pay; without an answer his gift money can't. */
  async loadStoredGiftDeductionRule(asked = askForRule()) {
    const { bill } = this;
    const reply = await asked;
    if (bill.storedPayment !== this) return;
    if (!reply) {
      if (Number(bill.customer?.giftBalance)) Toast.show(t('storedPayUnread'));
      return;
    }
    runInAction(() => {
      this.rechargePayMode = reply.data ?? {};
      this.firstDeductions = new Map(TYPES.map((type) => [type, this.deductionOf(type)]));
    });
  }

  /** The cashier says how much of it pays. It stays so, as far as it is due, whatever is typed on accounts. */
  pay(type: BillCustomPayModelType, amount: number) {
    this.bill.accounts.type(wayOf(type), amount);
  }

  /** It pays what it can of what no amount names. */
  payRest(type: BillCustomPayModelType) {
    const { accounts } = this.bill;
    const way = wayOf(type);
    accounts.tap(way);
    // A share of the sale is never all of it for good.
    if (PayModeUtl.isDeduction(this.payOf(type).payMode)) accounts.takeMost(way);
  }

  /** The switch of a deduction: nothing happens where that couldn't pay. */
  turn(type: BillCustomPayModelType, isOn: boolean) {
    if (!isOn) this.pay(type, 0);
    else if (maxStoredPay(this.payOf(type), this.due)) this.payRest(type);
  }

  /** How much less it pays as a share of the sale, where so much less is due. */
  lostWith(money: number) {
    const { due, priceScale } = this.due;
    const then = { due: minus(due, money), priceScale };
    const lost = TYPES.map((type) => {
      const pay = this.payOf(type);
      if (!PayModeUtl.isDeduction(pay.payMode)) return 0;
      // What it pays without a word isn't due any more.
      const unsaid = type === balancePay ? this.bill.accounts.fromPurse : 0;
      return Math.max(0, minus(this.moneyOf(type), unsaid, usableStoredPay(pay, then)));
    });
    return plus(0, ...lost);
  }

  /** What the customer has of it; one purse may hold both kinds. */
  spendable(type: BillCustomPayModelType) {
    return type === balancePay ? this.purse : Number(this.bill.customer?.giftBalance) || 0;
  }

  /** What each kind of it can pay. One purse may hold both. */
  get has() {
    const { bill, rule } = this;
    if (bill.isReturn || bill.isOrder) return undefined;
    const saved = this.savedMoney(storedGiftPay) ?? 0;
    const gifts = rule ? this.usable(storedGiftPay) : saved;
    // A changed sale says nothing of whose money in the one purse had paid it.
    const both = Math.max(this.purse, plus(this.savedMoney(balancePay) ?? 0, saved));
    const purse = rule ? this.usable(balancePay) : minus(both, gifts);
    return {
      [PURSE]: this.balancePayVisible ? purse : 0,
      [GIFTS]: this.storedGiftPayVisible ? gifts : 0,
    };
  }

  private usable(type: BillCustomPayModelType) {
    const pay = this.payOf(type);
    return PayModeUtl.isDeduction(pay.payMode) ? usableStoredPay(pay, this.due) : pay.balance;
  }

  /** What pays a new sale where the shop wants his money first. */
  get first(): Way[] {
    if (!stores.commonStore.storedPayFirst) return [];
    if (!this.rule) return [PURSE];
    return this.rule.payPriority === PayPriority.StoreValue ? [PURSE, GIFTS] : [GIFTS, PURSE];
  }

  /** How much of his purse pays what is left open. */
  get reserve() {
    const { bill, balancePayVisible, rule } = this;
    const { keepsDebtApart, keepsBalances } = stores.commonStore;
    if (keepsDebtApart || !keepsBalances || !balancePayVisible) return 0;
    const main = bill.savedPayways && isHis(bill) ? bill.originData?.main : undefined;
    // He may have paid since what that left open.
    if (main && main.unpaidMoney === undefined && openThen(bill) > 0) return 0;
    return PayModeUtl.isDeduction(rule?.storeValuePayMode)
      ? this.usable(balancePay)
      : bill.buyer.principal;
  }

  /** What he has paid of a changed sale since: that is no less paid than what it was saved with. */
  get paidLater() {
    const { savedPayways, isReturn, isOrder, buyer, originData } = this.bill;
    if (isReturn || isOrder || buyer.repaidMoney || !savedPayways || !isHis(this.bill)) return 0;
    return originData?.main.settledLater ?? 0;
  }

  /** So that he agrees to it and reads it on the bill. */
  payOpenRest() {
    const { openRest } = this.bill.accounts;
    if (openRest) this.pay(balancePay, plus(this.moneyOf(balancePay), openRest));
  }

  /** The sale went out so. */
  repeat(payways: readonly SaleFormPayWay[]) {
    for (const type of TYPES) this.pay(type, storedIn(payways, type));
  }

  /** The shop's rule where both kinds of money have one of their own. */
  private get rule() {
    const { rechargePayMode } = this;
    return rechargePayMode?.payMode === PayMode.SeparatePay ? rechargePayMode : undefined;
  }

  private get gift() {
    return this.rechargePayMode ? Number(this.bill.customer?.giftBalance) || 0 : 0;
  }

  /** What is left for stored money. */
  private get due() {
    const { totalMoney, vouchers, buyer } = this.bill;
    const due = Math.max(0, minus(totalMoney, vouchers.money, buyer.depositMoney));
    return { due, priceScale: stores.commonStore.priceScale };
  }

  private payOf(type: BillCustomPayModelType): StoredPay {
    const { rule, bill } = this;
    const saved = this.savedMoney(type) ?? 0;
    if (type === balancePay) {
      return {
        payMode: rule?.storeValuePayMode,
        payValue: Number(rule?.storeValuePayValue) || 0,
        roundMode: rule?.storeValuePayMoneyRoundMode ?? 0,
        balance: Math.max(bill.buyer.principal, saved),
      };
    }
    return {
      payMode: rule?.giftPayMode,
      payValue: Number(rule?.giftPayValue) || 0,
      roundMode: rule?.giftPayMoneyRoundMode ?? 0,
      balance: Math.max(this.gift, saved),
    };
  }

  /** What the bill that is edited was paid with. It was the purse of whom it was sold to. */
  private savedMoney(type: BillCustomPayModelType): number | undefined {
    const { savedPayways } = this.bill;
    if (!savedPayways || this.hasOtherBuyer) return undefined;
    return storedIn(savedPayways, type);
  }

  /** The edited bill was sold to somebody else. */
  get hasOtherBuyer() {
    return Boolean(this.bill.savedPayways) && !isHis(this.bill);
  }

  /** What the former buyer of a changed bill paid from his purse, and has again. */
  get formerMoney() {
    const { savedPayways = [] } = this.bill;
    if (!this.hasOtherBuyer) return 0;
    return plus(storedIn(savedPayways, balancePay), storedIn(savedPayways, storedGiftPay));
  }
}
