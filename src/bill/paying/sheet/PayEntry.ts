import { makeAutoObservable } from 'mobx';
import { plus } from '../../../core/DecimalMath';
import { t } from '../../../core/i18n';
import { moneyText } from '../../../core/moneyText';
import { NumberUtl } from '../../../core/NumberUtl';
import { stores } from '../../../core/stores';
import { AccountsTypes } from '../../AccountsTypes';
import type { CustomPayModel, PayItem } from '../../payment/payItems';
import { ScanPayGuard } from '../../payment/ScanPayGuard';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { isSaleBill } from '../isSaleBill';
import { spendableMoney } from '../stored/spendableMoney';

type Payment = PayItem | CustomPayModel;

const MAX_DIGITS = 8;

const isAccount = (payment: Payment): payment is PayItem => 'account' in payment;
const idOf = (payment: Payment) =>
  isAccount(payment) ? `account ${payment.account.id}` : `stored ${payment.type}`;

/** The payment whose amount is being typed. Every key counts at once, so that what is left follows. */
export class PayEntry {
  /** Why the last key wasn't taken. */
  error = '';
  refusals = 0;

  private chosen?: string = undefined;
  /** What was typed of the amount; nothing before the first key, which replaces the old amount. */
  private typed?: string = undefined;

  constructor(private readonly page: BillPayingScreenStore) {
    makeAutoObservable<this, 'page'>(this, { page: false });
  }

  /** The chosen one, or the account that holds the amount. */
  get current(): Payment | undefined {
    const { customPayModels, bill } = this.page;
    const { items, filled } = bill.accounts;
    const chosen = [...items, ...customPayModels].find((item) => idOf(item) === this.chosen);
    return chosen ?? filled[0] ?? items[0];
  }

  get title() {
    if (!this.current) return '';
    return isAccount(this.current) ? this.current.account.name : this.current.title;
  }

  /** What the current payment takes in notes, out of which change may be given. */
  get cash() {
    const { current } = this;
    const isCash = current && isAccount(current) && current.account.chanId === AccountsTypes.CASH;
    return isCash ? Number(current.value) : 0;
  }

  get text() {
    const amount = Number(this.current?.value) || 0;
    return this.typed ?? (amount ? String(amount) : '');
  }

  isCurrent = (payment: Payment) =>
    this.current !== undefined && idOf(payment) === idOf(this.current);

  /** Whoever has typed a part wants to pay the rest elsewhere; otherwise the whole amount moves there. */
  choose(payment: Payment) {
    const { page } = this;
    const rest = this.typed === undefined ? 0 : Math.max(0, -page.openBalance);
    this.end();
    this.chosen = idOf(payment);
    if (!isAccount(payment)) {
      if (!Number(payment.value)) page.fillStoredMoney(payment);
    } else if (rest) page.setAmount(payment, plus(payment.value, rest));
    else page.payItemOnPress(payment);
  }

  press(key: string) {
    this.type(this.typed === undefined ? key : this.typed + key);
  }

  erase() {
    this.type(this.text.slice(0, -1));
  }

  clear() {
    this.type('');
  }

  /** The whole text, as a field of the keyboard's own has it. */
  change(text: string) {
    const old = this.text;
    const isAdded = this.typed === undefined && text.length > old.length && text.startsWith(old);
    this.type(isAdded ? text.slice(old.length) : text);
  }

  /** The next key begins anew. */
  end() {
    this.typed = undefined;
    this.error = '';
  }

  refuse(reason: string) {
    this.error = reason;
    this.refusals += 1;
  }

  private type(text: string) {
    // The field keeps the focus while the bill is on its way, and must not change it any more.
    if (this.page.isBusy || this.page.stage !== 'ready') return;
    const { priceScale } = stores.commonStore;
    const isAmount = new RegExp(`^\\d{0,${MAX_DIGITS}}(\\.\\d{0,${priceScale}})?$`).test(text);
    if (!this.current || !isAmount) return;
    const refusal = this.pay(this.current, NumberUtl.toFixed(Number(text) || 0, priceScale));
    if (refusal) {
      this.refuse(refusal);
      return;
    }
    this.error = '';
    this.typed = text;
  }

  /** Gives the reason if so much can't be paid there. */
  private pay(payment: Payment, amount: number): string | undefined {
    const { page } = this;
    const { bill } = page;
    if (!isAccount(payment)) {
      if (!isSaleBill(bill)) return undefined;
      const money = spendableMoney(bill, payment);
      if (amount > money) return t('storedMoneyNotEnough', { money: moneyText(money) });
      payment.value = amount;
      page.storedMoneyChanged();
      return undefined;
    }
    const isClosed =
      stores.commonStore.scanPayClosed && ScanPayGuard.isScanPayAccount(payment.account);
    if (isClosed) return t('accountUnavailable');
    page.setAmount(payment, amount);
    if (this.typed === undefined) page.amountTyped();
    else page.checkAllReturn();
    return undefined;
  }
}
