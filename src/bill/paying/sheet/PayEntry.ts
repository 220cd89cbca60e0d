import { makeAutoObservable } from 'mobx';
import { MOST_AMOUNT } from '../../../core/numbers/mostAmount';
import { NumberUtl } from '../../../core/numbers/NumberUtl';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { AccountsTypes } from '../../AccountsTypes';
import type { CustomPayModel, PayItem } from '../../payment/payItems';
import { ScanPayGuard } from '../../payment/ScanPayGuard';
import type { BillPayingScreenStore } from '../BillPayingScreenStore';
import { isSaleBill } from '../isSaleBill';
import { newlyTyped } from './newlyTyped';
import { withKey } from './withKey';

type Payment = PayItem | CustomPayModel;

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

  /** The current payment, if it takes notes, out of which change may be given. */
  get cash(): PayItem | undefined {
    const { current } = this;
    const isCash = current && isAccount(current) && current.account.chanId === AccountsTypes.CASH;
    return isCash && current.value ? current : undefined;
  }

  get text() {
    return this.entry ?? String(this.current?.value || '');
  }

  /** What was typed, as long as the bill still has it. */
  private get entry() {
    const amount = this.current?.value ?? 0;
    return (Number(this.typed) || 0) === amount ? this.typed : undefined;
  }

  isCurrent = (payment: Payment) =>
    this.current !== undefined && idOf(payment) === idOf(this.current);

  /** Whoever has typed a part wants to pay the rest elsewhere; otherwise the whole amount moves there. */
  choose(payment: Payment) {
    const { page } = this;
    this.end();
    this.chosen = idOf(payment);
    if (!isAccount(payment)) {
      if (!payment.value) page.fillStoredMoney(payment);
    } else page.moveTo(payment);
  }

  press(key: string) {
    this.type(withKey(this.entry ?? '', key));
  }

  erase() {
    this.type(this.text.slice(0, -1));
  }

  clear() {
    this.type('');
  }

  /** The next key replaces the amount. */
  get isNew() {
    return this.entry === undefined;
  }

  /** The whole text, as a field of the keyboard's own has it. */
  change(text: string, replacesAll = false) {
    this.type(this.isNew && !replacesAll ? newlyTyped(this.text, text) : text);
  }

  /** The next key begins anew. */
  end() {
    if (this.typed !== undefined) this.page.amountTyped();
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
    const isAmount = new RegExp(`^\\d*(\\.\\d{0,${priceScale}})?$`).test(text);
    const { current } = this;
    if (!current || !isAmount || Number(text) > MOST_AMOUNT) return;
    const refusal = this.pay(current, NumberUtl.toFixed(Number(text) || 0, priceScale));
    if (refusal) {
      this.refuse(refusal);
      return;
    }
    this.error = '';
    this.typed = text;
    // It stays the one that is typed in, whatever it has.
    this.chosen = idOf(current);
  }

  /** Gives the reason if so much can't be paid there. */
  private pay(payment: Payment, amount: number): string | undefined {
    const { page } = this;
    const { bill } = page;
    if (!isAccount(payment)) {
      if (!isSaleBill(bill)) return undefined;
      const money = bill.storedPayment.spendable(payment.type);
      if (amount > money) return t('storedMoneyNotEnough', { money: moneyText(money) });
      page.payStored(payment, amount);
      return undefined;
    }
    const isClosed =
      stores.commonStore.scanPayClosed && ScanPayGuard.isScanPayAccount(payment.account);
    if (isClosed) return t('accountUnavailable');
    page.setAmount(payment, amount);
    return undefined;
  }
}
