import { makeAutoObservable, observableRef, reaction, runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import type { Account } from '../../finance/accountApi';
import { AccountsTypes } from '../AccountsTypes';
import { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { BillFullPayWay } from '../details/BillFullRecord';
import type { SaleFormPayWay } from '../saleForm';
import { isGivenBack, isUnpaidOnline } from './onlineWays';
import { type PayItem, payWayOf } from './payItems';
import {
  GIFTS,
  isAccount,
  isOwn,
  isTypedNow,
  LATER,
  lessen,
  OPEN,
  type PaidBill,
  PURSE,
  paymentOf,
  type Said,
  savedAs,
  settled,
  stop,
  tap,
  type,
  WAITING,
  type Way,
} from './paymentOf';
import { ScanPayGuard } from './ScanPayGuard';

interface Options {
  bill: () => Omit<PaidBill, 'usual' | 'scans' | 'cash'>;
  /** Whether an account of the shop can take part. */
  offers?: (account: Account) => boolean;
  /** The id of the account that has the money at first, where it isn't the shop's default one. */
  preferred?: () => string | undefined;
}

const MALL_KIND = 16;
/** Stands for an account in drafts: of money whose account can't take it any more. */
const NOWHERE = 0;
const OWN_WAYS: Partial<Record<string, Way>> = {
  [BillCustomPayModelType.balancePay]: PURSE,
  [BillCustomPayModelType.storedGiftPay]: GIFTS,
};

const { isScanPayAccount } = ScanPayGuard;
const isClosed = (account: Account) =>
  stores.commonStore.scanPayClosed && isScanPayAccount(account);
const isCash = ({ chanId }: Account) => chanId === AccountsTypes.CASH;
const idsOf = (accounts: readonly Account[]) => accounts.map(({ id }) => id);

/** What somebody has said of a bill's payment, and how much each of the shop's accounts gets by that. */
export class BillPayment {
  /** A bill with a scan payment was sent, and perhaps paid. */
  scanPaySubmitted = false;
  isOpen = false;
  /** It stays while the page is closed. */
  said: readonly Said[] = [];
  /** Money went back when that was said. */
  wasReturn = false;
  /** The notes that the cashier got, where he had the change worked out. */
  private notes = 0;
  /** The names of accounts that were stopped beside the payment, with money on them; empty if unknown. */
  private stopped = '';
  /** The shop's accounts when the bill went out, until it is answered. */
  private sentWith?: Account[] = undefined;
  /** How the bill that is edited was paid. */
  private savedPayways?: BillFullPayWay[] = undefined;

  constructor(private readonly options: Options) {
    makeAutoObservable<BillPayment, 'options' | 'sentWith' | 'savedPayways'>(this, {
      options: false,
      said: observableRef,
      sentWith: observableRef,
      savedPayways: observableRef,
    });
  }

  // --- What follows from it

  private get bill(): PaidBill {
    const { offered, otherMoney } = this;
    const bill = this.options.bill();
    const isFree = bill.isReturn || this.savedPayways?.some(isUnpaidOnline);
    return {
      ...bill,
      due: minus(bill.due, otherMoney),
      usual: this.firstWay,
      // Only a refund goes back there, which charges nobody; and what no phone has paid can still change.
      scans: isFree ? [] : idsOf(offered.filter(isScanPayAccount)),
      cash: idsOf(offered.filter(isCash)),
    };
  }

  /** What was said of ways that can pay this bill. */
  private get list() {
    if (!this.isOpen) return this.said;
    const { has } = this.bill;
    const ids = new Set<Way>(idsOf(this.offered));
    return this.said.filter((one) => (isOwn(one) ? has : !isAccount(one) || ids.has(one.way)));
  }

  private get payment() {
    return paymentOf(this.list, this.bill);
  }

  /** Nothing while nobody pays. */
  moneyOn(way: Way) {
    return this.isOpen ? (this.payment.gets.get(way) ?? 0) : 0;
  }

  /** What her purse pays without a word from anybody. */
  get fromPurse() {
    return this.isOpen ? this.payment.fromPurse : 0;
  }

  /** What comes the usual way beside a part of her purse that somebody has typed: that may be the price. */
  get besidePurse() {
    return this.isOpen ? this.payment.besidePurse : 0;
  }

  /** What her purse pays where somebody has typed how much, and that stays as typed. */
  get openRest() {
    return this.isOpen ? this.payment.openRest : 0;
  }

  /** The accounts with what each of them gets; none before the payment begins. */
  get items(): PayItem[] {
    return this.offered.map((account) => ({ account, value: this.moneyOn(account.id) }));
  }

  amountOn({ id }: Account) {
    return this.moneyOn(id);
  }

  get filled() {
    return this.items.filter(({ value }) => value !== 0);
  }

  /** Came off scan pay when the shop closed it, or off a stopped account, and is still to be placed. */
  get unplaced() {
    return this.payment.gets.get(WAITING) ?? 0;
  }

  /** Which account was stopped, as long as its money has no other one. */
  get stoppedNote() {
    const { stopped: name, unplaced, said } = this;
    if (!unplaced || !said.some(({ way }) => way === WAITING)) return undefined;
    const money = moneyText(unplaced);
    return name ? t('accountStoppedMeanwhile', { name, money }) : t('moneyToPlace', { money });
  }

  /** How the edited bill was paid where nobody can pay now: on a stopped account, or by the mall. */
  get otherWays(): BillFullPayWay[] {
    const offered = new Set(idsOf(this.offered));
    const ways = this.savedPayways?.filter((way) => way.accountId && !isUnpaidOnline(way)) ?? [];
    return ways.filter(({ accountId = 0 }) => !offered.has(accountId));
  }

  get total() {
    return plus(this.unplaced, this.otherMoney, ...this.items.map(({ value }) => value));
  }

  /** What the accounts are to get beside the customer's own money. */
  get due() {
    const { due, repaid = 0 } = this.bill;
    return minus(plus(due, repaid), this.moneyOn(PURSE), this.moneyOn(GIFTS));
  }

  private get cash() {
    return plus(0, ...this.filled.map(({ account, value }) => (isCash(account) ? value : 0)));
  }

  /** What goes back of the notes, with a discount that comes later. Notes that go back whole are no change. */
  get change() {
    return this.cash > 0 ? Math.max(0, minus(this.notes, this.cash)) : 0;
  }

  set change(money: number) {
    this.notes = money && plus(this.cash, money);
  }

  /** What is to come by scanning the customer's code. */
  get scanMoney() {
    const ways = this.payways.filter(isUnpaidOnline);
    return plus(0, ...ways.map(({ money }) => money));
  }

  /** What comes to accounts beside what the saved bill had there; below 0 it leaves them. */
  get changes(): PayItem[] {
    const { savedPayways = [], sign } = this;
    return this.items.map(({ account, value }) => {
      const way = savedPayways.find(({ accountId }) => accountId === account.id);
      const had = sign * (Number(way?.payFlag === 1 && way.money) || 0);
      return { account, value: minus(value, had) };
    });
  }

  /** The accounts that get something, as a form carries them. */
  get payways(): SaleFormPayWay[] {
    const { savedPayways } = this;
    const { priceScale } = stores.commonStore;
    const { isReturn = false } = this.options.bill();
    const ways = this.filled.map((item) => payWayOf(item, { isReturn, priceScale, savedPayways }));
    const others = this.otherWays.map(({ vxCaption: _caption, ...way }) => way as SaleFormPayWay);
    return [...ways, ...others];
  }

  private get sign() {
    return this.options.bill().isReturn ? -1 : 1;
  }

  private get otherMoney() {
    return this.sign * plus(0, ...this.otherWays.map(({ money }) => Number(money)));
  }

  private get offered() {
    if (!this.isOpen) return [];
    const accounts = this.sentWith ?? stores.accountsStore.availableAccounts;
    return accounts.filter(
      (account) =>
        account.chanId !== AccountsTypes.MALL &&
        account.acctType !== MALL_KIND &&
        (this.options.offers?.(account) ?? true),
    );
  }

  get usual(): Account | undefined {
    const open = this.offered.filter((account) => !isClosed(account));
    const preferred = this.options.preferred?.();
    return (
      open.find(({ id }) => String(id) === preferred) ??
      open.find(({ defaultFlag }) => defaultFlag === 1)
    );
  }

  private get firstWay(): Way {
    return this.usual?.id ?? (this.offered.some(isClosed) ? WAITING : LATER);
  }

  /** Somebody has typed an amount. */
  get hasEntries() {
    const typed = this.said.filter(({ money, yields }) => money !== undefined && !yields);
    return typed.some((one) => isAccount(one) || one.way === WAITING);
  }

  /** Somebody has typed just that on an account, beside what a saved bill has there. */
  hasTyped(amount: number) {
    return this.list.some((one) => isTypedNow(one) && one.money === amount);
  }

  /** What somebody has entered, as it stands now: a draft keeps it by the ids of the accounts. */
  get entered(): ReadonlyMap<number, number> {
    const amounts = this.hasEntries ? [...this.payment.gets] : [];
    return new Map(
      amounts.flatMap(([way, money]) =>
        money ? [[way === WAITING ? NOWHERE : Number(way), money] as const] : [],
      ),
    );
  }

  /** The entries of a draft stand again. */
  takeUp(entered: ReadonlyMap<number, number>) {
    const typed = [...entered].map(([id, money]) => ({ way: id || WAITING, money }));
    if (typed.length) this.say(typed);
  }

  // --- What is said

  /** So much is typed there. */
  setAmount(account: Account, amount: number) {
    if (isClosed(account)) return;
    this.notes = 0;
    this.type(account.id, amount);
  }

  type(way: Way, money: number) {
    this.said = type(this.list, way, money, this.bill);
  }

  tap(way: Way) {
    const isShut = this.offered.some((account) => account.id === way && isClosed(account));
    if (isShut) return;
    // The notes go back to the customer, who pays in another way. His own money may pay a part beside them.
    if (!this.moneyOn(way) && !isOwn({ way })) this.notes = 0;
    this.said = tap(this.list, way, this.bill).map(settled);
  }

  takeMost(way: Way) {
    this.said = this.said.map((one) => (one.way === way ? { way, takes: 'most' } : one));
  }

  /** A touch of an empty amount is a tap until something is typed there. */
  touch(way: Way) {
    const before = this.list;
    this.tap(way);
    this.said = this.said.map((one) => (one.way === way ? { ...one, before } : one));
  }

  /** Each account has for good what it has now. */
  keepAmounts() {
    const others = this.said.filter((one) => !isAccount(one));
    const typed = this.filled.map(({ account: { id: way }, value: money }) => {
      const before = this.said.find((one) => one.way === way)?.before;
      return { way, money, ...(before && { before }) };
    });
    this.said = [...others, ...typed];
  }

  /** All of it comes later, however much it will be. */
  payNothing() {
    // What he gets for goods goes off his debt all the same.
    const own = this.sign > 0 ? [PURSE, GIFTS] : [];
    this.said = [OPEN, ...own.map((way) => ({ way, money: 0 }))];
  }

  /** How so much of what a saved bill costs less leaves the accounts: as it was paid. */
  waysBack(money: number): PayItem[] {
    const had = this.filled.map(({ account: { id: way }, value }) => {
      return { way, money: value, isSaved: true };
    });
    const left = new Map<Way, number>();
    for (const { way, money: value } of lessen(had, money, this.bill)) {
      left.set(way, plus(left.get(way) ?? 0, value));
    }
    const changes = this.items.map(({ account, value }) => {
      return { account, value: minus(left.get(account.id) ?? 0, value) };
    });
    return changes.filter(({ value }) => value < 0);
  }

  giveBack(money: number) {
    for (const { account, value } of this.waysBack(money)) {
      if (!isClosed(account)) this.type(account.id, plus(this.amountOn(account), value));
    }
  }

  say(said: readonly Said[], wasReturn = this.sign < 0) {
    this.said = said;
    this.wasReturn = wasReturn;
    this.takeOffStopped();
    this.handleClosedScanPay();
  }

  // --- From the opening of the payment to the saved bill

  /** Begins a payment, or goes on with one: that of a saved bill with how it was paid. */
  open(savedPayways?: BillFullPayWay[], rest?: Said, isHis = true) {
    this.isOpen = true;
    // What came online and went back pays nothing.
    this.savedPayways ??= savedPayways?.filter((way) => !isGivenBack(way));
    const isTurned = this.wasReturn !== this.sign < 0;
    this.say(this.said.length && !isTurned ? this.said : this.firstSaid(rest, isHis));
  }

  private firstSaid(rest: Said | undefined, isHis: boolean): Said[] {
    const { savedPayways, sign } = this;
    if (savedPayways) {
      const amounts = savedPayways
        .map(({ accountId, typeId, money }): [Way, number] => [
          accountId || (OWN_WAYS[String(typeId)] ?? LATER),
          sign * (Number(money) || 0),
        ])
        .filter(([way]) => way !== LATER);
      return savedAs(amounts, rest, isHis);
    }
    const online = this.isOnlineFirst && this.offered.find(isScanPayAccount);
    return online ? [{ way: online.id, takes: 'rest', yields: true }] : [];
  }

  private get isOnlineFirst() {
    const { scanPayClosed, systemParam } = stores.commonStore;
    return !scanPayClosed && this.sign > 0 && systemParam.rofa_online_pay_first === '1';
  }

  /**
   * The bill went out so: it stays, whatever the page would propose when it opens again. With what was
   * due then, the rest stays open, too; without it, one of the accounts takes what is due now.
   */
  repeat(items: readonly PayItem[], due?: number) {
    const usual = items.find(({ account }) => account.defaultFlag === 1) ?? items[0];
    const isOpen = due === undefined || due > plus(0, ...items.map(({ value }) => value));
    const rest = isOpen && (due === undefined ? usual?.account.id : LATER);
    const typed = items.map(({ account, value }): Said => ({ way: account.id, money: value }));
    this.said = rest
      ? [...typed.filter(({ way }) => way !== rest), { way: rest, takes: 'rest' }]
      : typed;
    this.wasReturn = this.sign < 0;
    this.takeOff(items);
  }

  /** The bill goes out: should its answer get lost, it is asked for and repeated as it was sent. */
  hold() {
    this.sentWith ??= stores.accountsStore.availableAccounts;
  }

  /** What was stopped since the bill went out counts now. */
  release() {
    this.sentWith = undefined;
  }

  /** The page closes. */
  leave() {
    this.isOpen = false;
    this.release();
    this.stopped = '';
    this.savedPayways = undefined;
  }

  /** The next payment begins anew. */
  close() {
    this.leave();
    this.said = [];
    this.notes = 0;
  }

  // --- Accounts that can't be used any more

  /** The usual account takes over what is to come by scan pay, which has closed. Without one it waits to be placed. */
  handleClosedScanPay() {
    const closed = this.filled.filter(({ account }) => isClosed(account));
    if (!closed.length || this.scanPaySubmitted || this.savedPayways) return;
    AppAlert.alert(t('hint'), ScanPayGuard.SCAN_PAY_UNAVAILABLE, [{ text: t('iKnow') }]);
    const ids = idsOf(closed.map(({ account }) => account));
    const here = this.said.filter(({ way }) => ids.includes(way as number));
    const to = this.firstWay;
    const typed = this.said.filter(({ way, money }) => way === to && money);
    const money = plus(0, ...[...here, ...typed].map((one) => one.money ?? 0));
    const isRest = here.some(({ takes }) => takes);
    this.said = [
      ...this.said.filter((one) => !here.includes(one) && (isRest || !typed.includes(one))),
      isRest ? { way: to, takes: 'rest' } : { way: to, money },
    ];
  }

  /** Tells whoever pays which account is stopped beside it, until the page that calls this ends it. */
  watchStopped() {
    return reaction(
      () => this.filled,
      (_filled, before) => {
        if (!this.isOpen || !runInAction(() => this.takeOff(before))) return;
        const { stoppedNote } = this;
        if (stoppedNote) AppAlert.alert(t('hint'), stoppedNote, [{ text: t('iKnow') }]);
      },
    );
  }

  /** Accounts may have been stopped while no page was open. Empty ones aren't even listed then. */
  private takeOffStopped() {
    const places = this.said.filter((one) => isAccount(one) && (one.money || one.takes));
    this.takeOff(
      places.map(({ way, money = 0, takes }) => {
        const id = way as number;
        const account = stores.accountsStore.getAccountInfo(id) ?? { id, name: '' };
        return { account, value: takes ? 1 : money };
      }),
    );
  }

  /** What stood on those that are stopped waits to be placed, but for what a saved bill has there. Tells whether any is. */
  private takeOff(
    places: readonly { account: Pick<Account, 'id' | 'name'>; value: number }[],
  ): boolean {
    const usable = new Set(idsOf(stores.accountsStore.availableAccounts));
    const stopped = places.filter(({ account }) => !usable.has(account.id));
    // Whoever logs out, or isn't told of any, stops none.
    if (!stopped.length || !usable.size || this.sentWith) return false;
    for (const { account, value } of stopped) {
      const saved = this.otherWays.filter(({ accountId }) => accountId === account.id);
      const had = this.sign * plus(0, ...saved.map(({ money }) => Number(money)));
      this.said = stop(this.said, account.id, minus(value, had));
    }
    this.stopped = listed(stopped.flatMap(({ account }) => account.name || []));
    return true;
  }
}
