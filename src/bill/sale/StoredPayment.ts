import { makeAutoObservable, observable, observableRef, runInAction } from 'mobx';
import { Toast } from '../../components/popup/Toast';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { askTwice } from '../../net/askTwice';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { BillFullPayWay } from '../details/BillFullRecord';
import { BillApiSvc } from '../editor/BillApiSvc';
import type { StoredChoice } from '../editor/PaymentChoice';
import { PayModeUtl } from '../payment/PayModeUtl';
import type { CustomPayModel } from '../payment/payItems';
import { PayMode, PayPriority, PayType, type StoredPayRule } from '../StoredPayRules';
import type { SaleFormPayWay } from '../saleForm';
import type { SaleEditorStore } from './SaleEditorStore';
import { maxStoredPay, type StoredPay, shareStoredMoney, usableStoredPay } from './storedPay';

const { balancePay, storedGiftPay } = BillCustomPayModelType;

const storedIn = (payways: readonly BillFullPayWay[], type: BillCustomPayModelType) =>
  payways.find(({ typeId, money }) => typeId === type && money > 0)?.money ?? 0;

/** Can be asked before anybody knows what is due. */
export const askForRule = () =>
  askTwice(() => BillApiSvc.fetchRechargePayMode()).catch(() => undefined);

/** What the cashier said of one kind of money. */
interface Said {
  /** So much at most; nothing where he left it to the switch. */
  amount?: number;
  /** What accounts had got before, and it leaves them. */
  beside: number;
}

/**
 * What the customer pays of a sale with money that the shop keeps for him: what he recharged, and what
 * he got as a gift. The paying screen begins with a new one.
 */
export class StoredPayment {
  /** Unknown until it is read: gift money can't pay then. */
  rechargePayMode?: Partial<StoredPayRule> = undefined;
  /** The switches of what is deducted by the shop's rule. */
  enableStoredValuePay = false;
  enableStoredGiftPay = false;

  private readonly said = observable.map<BillCustomPayModelType, Said>();
  private firstUsable = { principal: 0, gift: 0 };

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill' | 'firstUsable'>(this, {
      bill: false,
      rechargePayMode: observableRef,
      firstUsable: observableRef,
    });
  }

  get balancePayVisible() {
    const { isReturn, isOrder, buyer } = this.bill;
    if (isReturn || isOrder) return false;
    return Boolean(this.savedMoney(balancePay)) || (!buyer.repaidMoney && this.purse > 0);
  }

  get storedGiftPayVisible() {
    const { isReturn, isOrder, customer } = this.bill;
    if (isReturn || isOrder) return false;
    if (this.savedMoney(storedGiftPay)) return true;
    return Boolean(this.rule?.giftPayMode) && Number(customer?.giftBalance) > 0;
  }

  /** What the row of the principal can take. Both kinds of money may be one purse; a debt takes no gift. */
  get purse() {
    const principal = Math.max(0, this.bill.buyer.principal);
    return this.rule ? principal : plus(principal, this.gift);
  }

  get maxStoredValuePayMoney() {
    return maxStoredPay(this.principalPay, this.due);
  }

  get maxStoredGiftPayMoney() {
    return maxStoredPay(this.giftPay, this.due);
  }

  /** What a deduction takes, or would take. */
  get realStoredValuePayMoney() {
    if (this.enableStoredValuePay) return this.balancePayMoney;
    return usableStoredPay(this.principalPay, this.due, minus(this.due.due, this.shares.gift));
  }

  get realStoredGiftPayMoney() {
    if (this.enableStoredGiftPay) return this.storedGiftPayMoney;
    return usableStoredPay(this.giftPay, this.due, minus(this.due.due, this.shares.principal));
  }

  /** The amount due has changed a deduction since the payment began. */
  get showStoredValuePayMoneyChangedTip() {
    const isDeduction = PayModeUtl.isDeduction(this.rule?.storeValuePayMode);
    return isDeduction && this.realStoredValuePayMoney !== this.firstUsable.principal;
  }

  get showStoredGiftPayMoneyChangedTip() {
    const isDeduction = PayModeUtl.isDeduction(this.rule?.giftPayMode);
    return isDeduction && this.realStoredGiftPayMoney !== this.firstUsable.gift;
  }

  get balancePayMoney() {
    return this.moneyOf(balancePay);
  }

  get storedGiftPayMoney() {
    return this.moneyOf(storedGiftPay);
  }

  moneyOf(type: BillCustomPayModelType) {
    return this.models.find((model) => model.type === type)?.value ?? 0;
  }

  get payways(): SaleFormPayWay[] {
    return [balancePay, storedGiftPay]
      .map((typeId) => ({ typeId, money: this.moneyOf(typeId), payFlag: 1, tallyType: 1 }))
      .filter(({ money }) => money > 0);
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
    const { rule, shares } = this;
    const models: CustomPayModel[] = [];
    if (this.balancePayVisible) {
      const payMode = rule?.storeValuePayMode ?? PayType.CustomAmount;
      const isTyped = PayModeUtl.isCustomAmount(payMode);
      const ownTitle = isTyped ? 'storedPrincipalPayment' : 'storedValueDeduction';
      const title = t(rule ? ownTitle : 'rechargePay');
      models.push({ type: balancePay, title, payMode, value: shares.principal });
    }
    if (this.storedGiftPayVisible) {
      const payMode = rule?.giftPayMode ?? PayType.ByReceivableRatio;
      const title = t(PayModeUtl.isCustomAmount(payMode) ? 'giftPayment' : 'storedGiftDeduction');
      models.push({ type: storedGiftPay, title, payMode, value: shares.gift });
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
      const { storeValuePayMode, giftPayMode } = this.rule ?? {};
      this.enableStoredValuePay = this.startsOn(balancePay, storeValuePayMode);
      this.enableStoredGiftPay = this.startsOn(storedGiftPay, giftPayMode);
      this.firstUsable = {
        principal: this.realStoredValuePayMoney,
        gift: this.realStoredGiftPayMoney,
      };
    });
  }

  /** The cashier says how much of it pays. It stays so, as far as it is due, whatever is typed on accounts. */
  pay(type: BillCustomPayModelType, amount: number) {
    this.say(type, { amount, beside: 0 });
  }

  /**
   * It pays what is typed nowhere else: so much at most, or what its switch lets it. Where that is nothing, the notes stay
   * in the cashier's hand, and change goes back.
   */
  payRest(type: BillCustomPayModelType, amount?: number) {
    const beside = this.openFor(type) > 0 ? this.bill.accounts.typedMoney : 0;
    this.say(type, { amount, beside });
  }

  private say(type: BillCustomPayModelType, said: Said) {
    this.said.set(type, said);
    this.bill.accounts.makeRoom();
  }

  /** What nobody has typed elsewhere. */
  private openFor(type: BillCustomPayModelType) {
    const others = this.models.filter((model) => model.type !== type);
    return minus(this.due.due, this.bill.accounts.typedMoney, ...others.map(({ value }) => value));
  }

  /**
   * In one purse with his debts, his money pays what is left open, but for what later payments of his debts have paid of a
   * changed sale.
   */
  get openRest() {
    const { bill, shares } = this;
    const { keepsDebtApart, keepsBalances } = stores.commonStore;
    if (keepsDebtApart || !keepsBalances || !this.balancePayVisible) return 0;
    const { main } = (bill.type === 'edit' && !this.hasOtherBuyer && bill.originData) || {};
    const paidSince = main ? Math.max(0, minus(bill.owedThen, main.unpaidMoney ?? 0)) : 0;
    const most = PayModeUtl.isDeduction(this.rule?.storeValuePayMode)
      ? usableStoredPay(this.principalPay, this.due)
      : bill.buyer.principal;
    return Math.max(0, Math.min(minus(-bill.balance, paidSince), minus(most, shares.principal)));
  }

  /** What he has paid of a changed sale since: that is no less paid than what it was saved with. */
  get paidLater() {
    const { type, isReturn, isOrder, buyer, originData } = this.bill;
    const isHis = type === 'edit' && !this.hasOtherBuyer;
    if (!isHis || isReturn || isOrder || buyer.repaidMoney) return 0;
    return originData?.main.settledLater ?? 0;
  }

  /** So that he agrees to it and reads it on the bill. */
  payOpenRest() {
    const { openRest, shares } = this;
    if (openRest) this.pay(balancePay, plus(shares.principal, openRest));
  }

  /** What the cashier has said of it. */
  get choice(): StoredChoice {
    const { said, enableStoredValuePay, enableStoredGiftPay } = this;
    return {
      typed: [...said].map(([type, { amount, beside }]) => [type, amount ?? null, beside]),
      isPrincipalOn: enableStoredValuePay,
      isGiftOn: enableStoredGiftPay,
    };
  }

  /** It stands again. */
  choose({ typed, isPrincipalOn, isGiftOn }: StoredChoice) {
    if (!typed.length) return;
    this.said.replace(
      typed.map(([type, amount, beside = 0]) => [type, { amount: amount ?? undefined, beside }]),
    );
    this.enableStoredValuePay = isPrincipalOn;
    this.enableStoredGiftPay = isGiftOn;
  }

  /** The sale went out so. */
  repeat(payways: readonly SaleFormPayWay[]) {
    for (const type of [balancePay, storedGiftPay]) {
      this.said.set(type, { amount: storedIn(payways, type), beside: 0 });
    }
  }

  payNothing() {
    this.enableStoredValuePay = false;
    this.enableStoredGiftPay = false;
    this.repeat([]);
  }

  /** The shop's rule where both kinds of money have one of their own. */
  private get rule() {
    const { rechargePayMode } = this;
    return rechargePayMode?.payMode === PayMode.SeparatePay ? rechargePayMode : undefined;
  }

  private get gift() {
    return this.rechargePayMode ? Number(this.bill.customer?.giftBalance) || 0 : 0;
  }

  private get shares() {
    const { principalPay, giftPay } = this;
    const { principal, gift } = shareStoredMoney({
      ...this.due,
      rule: this.rule ?? { payMode: PayMode.Unopened },
      principal: principalPay,
      gift: giftPay,
      isFirst: Boolean(stores.commonStore.storedPayFirst),
    });
    return { principal, gift };
  }

  /** What is left for stored money. */
  private get due() {
    const { totalMoney, vouchers, buyer } = this.bill;
    const due = Math.max(0, minus(totalMoney, vouchers.money, buyer.depositMoney));
    return { due, priceScale: stores.commonStore.priceScale };
  }

  private get principalPay(): StoredPay {
    const { rule } = this;
    return {
      payMode: rule?.storeValuePayMode,
      payValue: Number(rule?.storeValuePayValue) || 0,
      roundMode: rule?.storeValuePayMoneyRoundMode ?? 0,
      balance: Math.max(this.bill.buyer.principal, this.savedMoney(balancePay) ?? 0),
      isOn: this.enableStoredValuePay,
      given: this.given(balancePay),
      beside: this.beside(balancePay),
    };
  }

  private get giftPay(): StoredPay {
    const { rule } = this;
    return {
      payMode: rule?.giftPayMode,
      payValue: Number(rule?.giftPayValue) || 0,
      roundMode: rule?.giftPayMoneyRoundMode ?? 0,
      balance: Math.max(this.gift, this.savedMoney(storedGiftPay) ?? 0),
      isOn: this.enableStoredGiftPay,
      given: this.given(storedGiftPay),
      beside: this.beside(storedGiftPay),
    };
  }

  private given(type: BillCustomPayModelType) {
    const said = this.said.get(type);
    return said ? said.amount : this.savedMoney(type);
  }

  /** Only what nobody has said gives way to what is typed on accounts. */
  private beside(type: BillCustomPayModelType) {
    const isGiven = this.given(type) !== undefined;
    return this.said.get(type)?.beside ?? (isGiven ? 0 : this.bill.accounts.typedMoney);
  }

  /** What the bill that is edited was paid with. It was the purse of whom it was sold to. */
  private savedMoney(type: BillCustomPayModelType): number | undefined {
    const { savedPayways } = this.bill;
    if (!savedPayways || this.hasOtherBuyer) return undefined;
    return storedIn(savedPayways, type);
  }

  /** The edited bill was sold to somebody else. */
  get hasOtherBuyer() {
    const { type, originData, customer } = this.bill;
    return type === 'edit' && Number(originData?.main.compId) !== Number(customer?.id);
  }

  /** What the former buyer of a changed bill paid from his purse, and has again. */
  get formerMoney() {
    const { savedPayways = [] } = this.bill;
    if (!this.hasOtherBuyer) return 0;
    return plus(storedIn(savedPayways, balancePay), storedIn(savedPayways, storedGiftPay));
  }

  private startsOn(type: BillCustomPayModelType, payMode?: number) {
    if (!PayModeUtl.isDeduction(payMode)) return false;
    return Boolean(this.given(type) ?? stores.commonStore.storedPayFirst);
  }
}
