import type { ShownStep } from '../../components/guide/newbie/newbieTaskSteps';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { amountText, moneyText } from '../../core/texts/moneyText';
import { bracketed, listed } from '../../core/texts/punctuation';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';
import { refundTexts, staysOnBalance, surplusTexts } from '../editor/payTexts';
import type { PayItem } from '../payment/payItems';
import { balanceText, storedBalanceText } from './balanceText';
import { isSaleBill } from './isSaleBill';

/** What a page says about the payment of a bill. The bill itself belongs to its editor. */
export abstract class PayingStore {
  constructor(readonly store: CoreBillEditorStore) {}

  // --- What is due

  abstract get title(): string;

  abstract get totalSumTitle(): string;

  get totalSum() {
    return amountText(this.dueMoney);
  }

  /** What was paid in advance, with the order of the goods. */
  protected get deposit() {
    return this.store.coveredMoney;
  }

  /** What is to be paid of it now. */
  get dueMoney() {
    return minus(this.store.totalMoney, this.deposit, this.store.endedDebt);
  }

  /** What is still open; below 0 more is paid than due. Money that repays an older debt isn't. */
  get owe() {
    return plus(this.openOfBill, this.repaid);
  }

  /** The same of this bill alone. */
  get openOfBill() {
    return minus(0, this.store.balance, this.store.creditMoney);
  }

  /** The old debt that is repaid on purpose. */
  get repaid() {
    return isSaleBill(this.store) ? this.store.buyer.repaidMoney : 0;
  }

  /** What becomes of what is still open. */
  get openText() {
    const { isReturn, otherDebt, customer, billType } = this.store;
    if (!isReturn) return `${t('stillToPay')} ${moneyText(minus(this.owe, this.openRest))}`;
    return refundTexts(this.owe, { otherDebt, endedDebt: 0, customer, billType }).join(', ');
  }

  /** What he owes beside this bill, and doesn't repay with it on purpose. */
  get debtBesides() {
    return -plus(this.store.otherDebt, this.repaid);
  }

  /** Where that money goes: to the customer, or by him. */
  get overpaidText() {
    const { customer, isReturn } = this.store;
    const money = -this.owe;
    if (customer && !isReturn) return surplusTexts(money, this.debtBesides).join(', ');
    const title = isReturn ? (customer ? 'takenFromBalance' : 'refundedTooMuch') : 'paidTooMuch';
    return `${t(title)} ${moneyText(money)}`;
  }

  /** What his own money pays of that without a word from anybody. */
  get openRest() {
    return this.store.accounts?.openRest ?? 0;
  }

  /** What a changed bill was paid with before, beside vouchers; a former customer has his own money back. */
  get paidBefore(): number {
    const { type, originData, isReturn } = this.store;
    if (type !== 'edit') return 0;
    const paid = (originData?.payways ?? []).filter(({ payFlag }) => Number(payFlag) === 1);
    const all = plus(0, ...paid.map(({ money }) => Number(money) || 0));
    const money = minus(all, this.formerMoney);
    return isReturn ? -money : money;
  }

  /** What the former customer of a changed sale has back from its payment. */
  get formerMoney() {
    return isSaleBill(this.store) ? this.store.storedPayment.formerMoney : 0;
  }

  /** What changes hands now, below 0 the other way. Stored money pays too. */
  get takenMoney() {
    return minus(plus(this.dueMoney, this.store.balance), this.paidBefore);
  }

  /** What an order's deposit pays, beside the ways to pay. */
  get depositValue() {
    const { deposit, store } = this;
    const isOffered = isSaleBill(store) && store.prepaid > 0;
    return deposit > 0 || isOffered ? moneyText(deposit) : '';
  }

  get creditValue() {
    const { creditMoney } = this.store;
    return creditMoney ? moneyText(creditMoney) : '';
  }

  /** What of returned goods was never paid: nobody gets that back. */
  get unpaidValue() {
    const { endedDebt } = this.store;
    return endedDebt ? moneyText(endedDebt) : '';
  }

  // --- What the customer has

  /** Whether his gift money is told beside it; nothing where no balance is told. */
  protected get showsGift(): boolean | undefined {
    return undefined;
  }

  get balanceTitle() {
    return t(stores.commonStore.keepsDebtApart ? 'balanceOfPayment' : 'customerBalance');
  }

  get balanceValue() {
    const { showsGift, store } = this;
    if (!store.customer || showsGift === undefined) return '';
    return balanceText(store.customer, showsGift && !stores.commonStore.keepsDebtApart);
  }

  /** What he recharged, where the shop keeps that apart. */
  get storedBalanceTitle() {
    return stores.commonStore.keepsDebtApart ? t('rechargeBalance') : '';
  }

  get storedBalanceValue() {
    const { showsGift, store } = this;
    if (!store.customer || showsGift === undefined) return '';
    return storedBalanceText(store.customer, showsGift && stores.commonStore.keepsDebtApart);
  }

  // --- Buttons

  abstract get confirmButtonTitle(): string;

  /** In its place where a changed bill costs less than was paid. */
  get backButtonTitle() {
    return t(this.store.isReturn ? 'confirmPayment' : 'confirmRefund');
  }

  /** The same with how much goes back, and from where. */
  backButton(money: number, ways: readonly PayItem[]) {
    const from = listed(ways.map(({ account }) => account.name));
    return `${this.backButtonTitle} ${moneyText(money)}${from && bracketed(from)}`;
  }

  /** In its place while no money changes hands. */
  get laterButtonTitle() {
    const { isReturn, isOrder, otherDebt } = this.store;
    // Who owes something gets no money later: less is owed at once.
    if (isReturn && otherDebt < 0) return t('confirmOffDebt');
    if (isReturn) return t(staysOnBalance(this.store) ? 'confirmOnBalance' : 'confirmRefundLater');
    // Nobody owes for goods that he hasn't got yet.
    return t(isOrder ? 'confirmToBePaid' : 'confirmOnCredit');
  }

  /** The same with what is left open. */
  laterButton(money: string) {
    return `${this.laterButtonTitle} ${money}`;
  }

  /** Leaves all of it to be paid later. */
  get noPayTitle() {
    if (!this.store.isReturn) return t('noPay');
    return t(staysOnBalance(this.store) ? 'keepOnBalance' : 'noRefund');
  }

  /** The step of a first job that this is. */
  get noPayStep(): ShownStep | undefined {
    return undefined;
  }
}
