import { makeAutoObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import type { Account } from '../../finance/accountApi';
import { AccountsTypes } from '../AccountsTypes';
import type { BillFullPayWay } from '../details/BillFullRecord';
import type { SaleFormPayWay } from '../saleForm';
import { AmountTaps } from './AmountTaps';
import { dealOut, shiftAmount } from './dealOut';
import { isGivenBack, isUnpaidOnline } from './onlineWays';
import { type PayItem, payWayOf } from './payItems';
import { ScanPayGuard } from './ScanPayGuard';

interface Options {
  /** What is to come on the accounts; without it, what is typed is all. */
  due?: () => number | undefined;
  /** The money goes back; the amounts have no sign. */
  isReturn?: () => boolean;
  /** Whether an account of the shop can take part. */
  offers?: (account: Account) => boolean;
  /** The id of the account that has the money at first, where it isn't the shop's default one. */
  preferred?: () => string | undefined;
}

/** What somebody said of a payment, by the ids of the accounts. */
export interface PayChoice {
  typed: [id: number, amount: number][];
  /** The account that he chose for what he typed nowhere. */
  restOn?: number;
  /** Missing in choices of before. */
  isTyped?: boolean;
  proposal?: Proposal;
}

/** What nobody typed on an account, and what stood there before. */
interface Proposal {
  id: number;
  former: number;
  proposed: number;
}

const MALL_KIND = 16;
/** Stand for accounts: of money whose account can't take it any more, and of what nobody pays now. */
const NOWHERE = 0;
const LATER = -1;

const { isScanPayAccount } = ScanPayGuard;
const isClosed = (account: Account) =>
  stores.commonStore.scanPayClosed && isScanPayAccount(account);

/**
 * How much money goes on which of the shop's accounts. What somebody typed or chose is kept apart from what
 * follows from it: what is due has its place until he types a part of it. The rest stays open then, unless he chooses an
 * account for it.
 */
export class PayAccounts {
  /** A bill with a scan payment was sent, and perhaps paid. */
  scanPaySubmitted = false;

  /** Something was entered that a draft keeps. */
  hasEntries = false;

  /** Somebody has dealt the money out himself: a tap leaves it so. */
  isTyped = false;

  isOpen = false;
  private readonly typed = observable.map<number, number>();
  /** A bill that went out and was never answered said how it is paid. */
  private isRepeated = false;
  private readonly taps = new AmountTaps<number>();
  /** What nobody typed on an account: it gives way to what is typed elsewhere, until `former` stands there again. */
  private proposal?: Proposal = undefined;
  /** The account that takes what nobody typed. */
  private restOn?: number = undefined;
  /** Somebody has said so; otherwise it has all of the money until an amount is typed. */
  private isRestChosen = false;
  /** The names of accounts that were stopped beside the payment, with money on them; empty if unknown. */
  private stopped?: string = undefined;
  /** The shop's accounts when the bill went out, until it is answered. */
  private sentWith?: Account[] = undefined;
  /** How the bill that is edited was paid. */
  private savedPayways?: BillFullPayWay[] = undefined;

  constructor(private readonly options: Options = {}) {
    makeAutoObservable<PayAccounts, 'options' | 'taps' | 'sentWith' | 'savedPayways'>(this, {
      options: false,
      taps: false,
      sentWith: observableRef,
      savedPayways: observableRef,
    });
  }

  /** The accounts with what each of them gets; none before the payment begins. */
  get items(): PayItem[] {
    const { offered, amounts } = this;
    return offered.map((account) => ({ account, value: amounts.get(account.id) ?? 0 }));
  }

  amountOn({ id }: Account) {
    return this.amounts.get(id) ?? 0;
  }

  get filled() {
    return this.items.filter(({ value }) => value !== 0);
  }

  /** Came off scan pay when the shop closed it, or off a stopped account, and is still to be placed. */
  get unplaced() {
    return this.amounts.get(NOWHERE) ?? 0;
  }

  /** Which account was stopped, as long as its money has no other one. */
  get stoppedNote() {
    const { stopped: name, unplaced } = this;
    if (name === undefined || !unplaced) return undefined;
    const money = moneyText(unplaced);
    return name ? t('accountStoppedMeanwhile', { name, money }) : t('moneyToPlace', { money });
  }

  /** How the edited bill was paid where nobody can pay now: on a stopped account, or by the mall. */
  get otherWays(): BillFullPayWay[] {
    const offered = new Set(this.offered.map(({ id }) => id));
    const ways = this.savedPayways?.filter((way) => way.accountId && !isUnpaidOnline(way)) ?? [];
    return ways.filter(({ accountId = 0 }) => !offered.has(accountId));
  }

  get total() {
    return plus(this.unplaced, this.otherMoney, ...this.items.map(({ value }) => value));
  }

  /** What doesn't follow from anything else. */
  get typedMoney() {
    return plus(0, ...this.typed.values());
  }

  /** What is to come by scanning the customer's code. */
  get scanMoney() {
    const ways = this.payways.filter(isUnpaidOnline);
    return plus(0, ...ways.map(({ money }) => money));
  }

  private get sign() {
    return this.options.isReturn?.() ? -1 : 1;
  }

  /** How much comes to accounts and leaves them, beside what the saved bill had there. */
  get moved() {
    const { savedPayways, sign } = this;
    if (!savedPayways) return 0;
    const changes = this.items.map(({ account, value }) => {
      const way = savedPayways.find(({ accountId }) => accountId === account.id);
      return Math.abs(minus(value, sign * (Number(way?.payFlag === 1 && way.money) || 0)));
    });
    return plus(0, ...changes);
  }

  /** The accounts that get something, as a form carries them. */
  get payways(): SaleFormPayWay[] {
    const { savedPayways } = this;
    const { priceScale } = stores.commonStore;
    const isReturn = Boolean(this.options.isReturn?.());
    const ways = this.filled.map((item) => payWayOf(item, { isReturn, priceScale, savedPayways }));
    const others = this.otherWays.map(({ vxCaption: _caption, ...way }) => way as SaleFormPayWay);
    return [...ways, ...others];
  }

  /** Where money goes as long as nobody says otherwise. */
  get usual(): Account | undefined {
    const open = this.offered.filter((account) => !isClosed(account));
    const preferred = this.options.preferred?.();
    return (
      open.find(({ id }) => String(id) === preferred) ??
      open.find(({ defaultFlag }) => defaultFlag === 1)
    );
  }

  /** Begins a payment, or goes on with one: that of a saved bill with how it was paid. */
  open(savedPayways?: BillFullPayWay[]) {
    this.isOpen = true;
    this.takeOffStopped();
    if (!savedPayways) {
      const { firstChoice, usual } = this;
      // The usual one is another where a refund becomes a payment. Scan pay may close meanwhile.
      const isFollowed = usual?.id === firstChoice && !(usual && isScanPayAccount(usual));
      if (!isFollowed) this.restOn ??= firstChoice;
      return;
    }
    if (this.savedPayways) return;
    // What came online and went back pays nothing.
    const paid = savedPayways.filter((way) => !isGivenBack(way));
    this.savedPayways = paid;
    // A save whose answer was lost has changed it already.
    if (this.isRepeated) return;
    // The bill may have been a return, or be one only now: what was paid then was no refund.
    for (const { id } of this.offered) {
      const money = Number(paid.find(({ accountId }) => accountId === id)?.money) || 0;
      this.typed.set(id, money && this.sign * money);
    }
  }

  /**
   * The bill went out so: it stays, whatever the page would propose when it opens again. With what was
   * due then, the rest stays open, too; without it, one of the accounts takes what is due now.
   */
  repeat(items: readonly PayItem[], due?: number) {
    for (const { account, value } of items) this.typed.set(account.id, value);
    this.isTyped = true;
    this.isRepeated = true;
    if (due === undefined) this.giveWay();
    // It was left for later, or a part of it.
    else if (due > this.typedMoney) this.chooseRest(LATER);
    this.takeOff(items);
  }

  /** What was typed on one account is no more than the rest there. */
  private giveWay() {
    const places = [...this.typed].flatMap(([id, money]) => (money ? id : []));
    const usual = this.usual?.id;
    const place = places.find((id) => id === usual) ?? places[0];
    if (place === undefined) return;
    this.typed.delete(place);
    this.chooseRest(place);
  }

  private chooseRest(place: number) {
    this.restOn = place;
    this.isRestChosen = true;
  }

  /** What somebody has typed, and where he wants the rest. */
  get choice(): PayChoice {
    const { typed, restOn, isRestChosen, firstChoice, isTyped, proposal } = this;
    const isSaid = isRestChosen || restOn !== firstChoice;
    return { typed: [...typed], isTyped, proposal, ...(isSaid && { restOn }) };
  }

  /** It stands again, whatever is due by now; what was proposed fits that. */
  choose({ typed, restOn, isTyped = typed.length > 0, proposal }: PayChoice) {
    this.typed.replace(typed);
    this.hasEntries = typed.length > 0;
    this.isTyped = isTyped;
    this.proposal = proposal;
    this.makeRoom();
    const rest = restOn ?? (typed.length ? LATER : undefined);
    if (rest !== undefined) this.chooseRest(rest);
    if (restOn === NOWHERE || this.typed.has(NOWHERE)) this.stopped = '';
    this.takeOffStopped();
    this.handleClosedScanPay();
  }

  /** What somebody has entered, as it stands now: a draft keeps it. */
  get entered(): ReadonlyMap<number, number> {
    if (!this.hasEntries) return new Map();
    if (!this.isOpen) return new Map(this.typed);
    const { filled, unplaced } = this;
    const entered = new Map(filled.map(({ account, value }) => [account.id, value]));
    return unplaced ? entered.set(NOWHERE, unplaced) : entered;
  }

  /** The entries of a draft stand again. */
  takeUp(entered: ReadonlyMap<number, number>) {
    if (entered.size) this.choose({ typed: [...entered] });
  }

  /** The bill goes out: should its answer get lost, it is asked for and repeated as it was sent. */
  hold() {
    this.sentWith ??= stores.accountsStore.availableAccounts;
  }

  /** What was stopped since the bill went out counts now. */
  release() {
    this.sentWith = undefined;
  }

  /** The next payment begins anew. */
  close() {
    this.isOpen = false;
    this.release();
    this.hasEntries = false;
    this.isTyped = false;
    this.stopped = undefined;
    this.savedPayways = undefined;
    this.payNothing();
    this.isRepeated = false;
    this.restOn = undefined;
    this.isRestChosen = false;
  }

  /** An amount that nobody typed: a tap may still move it. */
  propose(account: Account, proposed: number) {
    const { isTyped, proposal } = this;
    const former = proposal?.id === account.id ? proposal.former : this.amountOn(account);
    // Only what somebody types takes it back.
    this.taps.end();
    this.setAmount(account, proposed);
    this.isTyped = isTyped;
    // A discount that comes later lowers it, too.
    this.restOn = account.id;
    this.proposal = { id: account.id, former, proposed };
  }

  /** What was proposed on another account than this one, below 0 what was taken off there. */
  proposedBeside(account?: Account) {
    const { proposal } = this;
    if (!proposal || proposal.id === account?.id) return 0;
    return minus(this.amounts.get(proposal.id) ?? 0, proposal.former);
  }

  /** What was proposed on another account gives way to what pays by now. */
  makeRoom(typedOn?: Account, due = this.due) {
    const { proposal, typed } = this;
    if (proposal && proposal.id === typedOn?.id) this.proposal = undefined;
    else if (proposal && due !== undefined && typed.has(proposal.id)) {
      const { id, former, proposed } = proposal;
      const rest = minus(due, this.typedMoney, -(typed.get(id) ?? 0));
      const [least, most] = [former, proposed].sort((one, other) => one - other);
      typed.set(id, Math.min(most, Math.max(least, rest)));
    }
  }

  setAmount(account: Account, amount: number) {
    if (isClosed(account)) return;
    this.taps.typeOn(account.id);
    this.isTyped = true;
    // The customer's own money gives way to what is typed: by then more would be due.
    const { due } = this;
    const added = minus(amount, this.amountOn(account));
    this.leaveClosed();
    // Whoever places a part of what a stopped account had may leave the rest open.
    if (this.stopped !== undefined) this.typed.delete(NOWHERE);
    if (!this.isRestChosen || this.restOn === NOWHERE) this.chooseRest(LATER);
    // One payment is charged once.
    if (amount && isScanPayAccount(account)) {
      for (const { id } of this.offered.filter(isScanPayAccount)) this.typed.set(id, 0);
    }
    this.typed.set(account.id, amount);
    this.makeRoom(account, due);
    this.hasEntries = true;
    const waiting = this.typed.get(NOWHERE) ?? 0;
    if (waiting * added <= 0) return;
    const left = Math.abs(added) < Math.abs(waiting) ? minus(waiting, added) : 0;
    this.typed.set(NOWHERE, left);
  }

  /** A tap on an empty amount. */
  tapAmount(account: Account, tap: () => void) {
    const { restOn, isRestChosen, filled } = this;
    const typed = new Map(this.typed);
    const [only] = filled;
    // Money that stands on one account alone gives way to what is typed here, unless what is due decides.
    const proposal =
      !this.followsDue && filled.length === 1 && typed.has(only.account.id)
        ? { id: only.account.id, former: 0, proposed: only.value }
        : this.proposal;
    const undo = () => {
      this.typed.replace(typed);
      Object.assign(this, { restOn, isRestChosen, proposal });
    };
    const places = filled.map((item) => item.account.id);
    this.taps.run(account.id, places, tap, undo);
  }

  /** A tap on an account: it gets what waits for one, or all that stands on others, as far as it is due. */
  switchToPayItem(account: Account) {
    this.taps.end();
    const { unplaced } = this;
    const filled = [...this.amounts].filter(([id, money]) => money && id !== LATER);
    const isDealtOut = filled.length > 1;
    if (unplaced && isDealtOut) {
      this.setAmount(account, plus(this.amountOn(account), unplaced));
      return;
    }
    // Another tap on what a changed bill costs more or less leaves alone how the rest was paid.
    const isHere = account.id === (isDealtOut ? this.proposal?.id : filled[0]?.[0]);
    if (isClosed(account) || isHere) return;
    const money = plus(0, ...filled.map(([, value]) => value));
    const isAll = this.followsDue && money >= (this.due ?? 0);
    if (isDealtOut && this.isTyped) {
      if (isAll) this.takeRest(account);
      return;
    }
    this.leaveClosed();
    this.chooseRest(account.id);
    if (!isAll && filled.some(([id]) => this.typed.has(id))) {
      for (const [id] of filled) this.typed.set(id, 0);
      const proposed = Math.min(money, this.due ?? money);
      this.typed.set(account.id, proposed);
      this.proposal = { id: account.id, former: 0, proposed };
      return;
    }
    if (isAll || !filled.length) this.typed.clear();
    this.typed.delete(account.id);
  }

  /** What nobody typed comes here. What was typed here stays. */
  takeRest(account: Account) {
    const hasRest = minus(this.due ?? 0, this.typedMoney) > 0;
    if (!hasRest || isClosed(account) || this.typed.get(account.id)) return;
    this.taps.end();
    this.typed.delete(account.id);
    this.chooseRest(account.id);
  }

  /** More is paid, or less, though it isn't what is due. */
  add(money: number, among = this.filled) {
    const { usual, proposal } = this;
    this.leaveClosed();
    const amounts = new Map(among.map(({ account, value }) => [account.id, value]));
    const shifted = shiftAmount(amounts, money, usual?.id);
    this.typed.merge(shifted);
    if (!proposal) return;
    const { id, proposed } = proposal;
    const added = minus(shifted.get(id) ?? 0, amounts.get(id) ?? 0);
    this.proposal = { ...proposal, proposed: plus(proposed, added) };
  }

  /** Another way pays so much of it, as far as it can go back here. */
  leave(money: number) {
    const { returnable } = this;
    const most = plus(0, ...returnable.map(({ value }) => value));
    this.add(-Math.min(money, Math.max(0, most)), returnable);
  }

  /** What of it can go back here: money that came by scanning would be charged anew. */
  get returnable() {
    return this.filled.filter(({ account }) => !isScanPayAccount(account));
  }

  /**
   * What a changed bill costs more comes where the last change did, where all of it was paid, or where money usually
   * goes. What it costs less goes back from where it was paid.
   */
  payAlso(money: number) {
    const { filled, returnable, usual, proposal } = this;
    const able = returnable.filter(({ value }) => money > 0 || value < 0 || value >= -money);
    const among = (id?: number) => able.find(({ account }) => account.id === id)?.account;
    const isPaidOnce = filled.length === 1 && filled[0].value > 0;
    const places = [
      among(proposal?.id),
      ...(money > 0
        ? [isPaidOnce ? filled[0].account : undefined, usual, ...this.offered]
        : [among(usual?.id), able[0]?.account]),
    ];
    const place = places.find((one) => one && !isScanPayAccount(one));
    if (place) this.propose(place, plus(this.amountOn(place), money));
    else if (money < 0) this.add(money, returnable);
  }

  /** All of it comes later, however much it will be. */
  payNothing() {
    this.typed.clear();
    this.taps.end();
    this.proposal = undefined;
    this.chooseRest(LATER);
  }

  /** The usual account takes over what is to come by scan pay, which has closed. Without one it waits to be placed. */
  handleClosedScanPay() {
    const closed = this.filled.filter(({ account }) => isClosed(account));
    if (!closed.length || this.scanPaySubmitted || this.savedPayways) return;
    AppAlert.alert(t('hint'), ScanPayGuard.SCAN_PAY_UNAVAILABLE, [{ text: t('iKnow') }]);
    const to = this.usual?.id ?? NOWHERE;
    const money = plus(this.amounts.get(to) ?? 0, ...closed.map(({ value }) => value));
    this.leaveClosed();
    const wasTyped = closed.filter(({ account }) => this.typed.delete(account.id)).length > 0;
    if (wasTyped || this.typed.has(to)) this.typed.set(to, money);
  }

  /** Tells whoever pays which account is stopped beside it, until the page that calls this ends it. */
  watchStopped() {
    return reaction(
      () => this.filled,
      (_filled, before) => {
        // Whoever logs out stops none.
        if (!this.isOpen || !stores.accountsStore.listData || this.sentWith) return;
        if (!runInAction(() => this.takeOff(before))) return;
        const { stoppedNote } = this;
        if (stoppedNote) AppAlert.alert(t('hint'), stoppedNote, [{ text: t('iKnow') }]);
      },
    );
  }

  /** Accounts may have been stopped while no page was open. Empty ones aren't even listed then. */
  private takeOffStopped() {
    const { accountsStore } = stores;
    if (!accountsStore.listData || this.sentWith) return;
    const filled = [...this.typed].flatMap(([id, money]) => (money ? id : []));
    const ids = new Set([...filled, this.restOn ?? NOWHERE]);
    const places = [...ids].filter((id) => id !== NOWHERE && id !== LATER);
    this.takeOff(
      places.map((id) => ({ account: accountsStore.getAccountInfo(id) ?? { id, name: '' } })),
    );
  }

  /** What stood on those that are stopped waits to be placed, but for what a saved bill has there. Tells whether any is. */
  private takeOff(places: readonly { account: Pick<Account, 'id' | 'name'> }[]) {
    const { typed } = this;
    const usable = new Set(stores.accountsStore.availableAccounts.map(({ id }) => id));
    const stopped = places.flatMap(({ account }) => (usable.has(account.id) ? [] : account));
    if (!stopped.length) return false;
    const ids = stopped.map(({ id }) => id);
    const holdsRest =
      (this.restOn === NOWHERE && !typed.has(NOWHERE)) || ids.some((id) => !typed.has(id));
    const saved = this.moneyOf(
      this.otherWays.filter(({ accountId = 0 }) => ids.includes(accountId)),
    );
    const waiting = minus(plus(0, ...[NOWHERE, ...ids].map((id) => typed.get(id) ?? 0)), saved);
    for (const id of ids) typed.delete(id);
    if (holdsRest) typed.delete(NOWHERE);
    else typed.set(NOWHERE, waiting);
    if (holdsRest || ids.includes(this.restOn ?? NOWHERE)) this.restOn = NOWHERE;
    this.stopped = listed(stopped.flatMap(({ name }) => name || []));
    return true;
  }

  private get otherMoney() {
    return this.moneyOf(this.otherWays);
  }

  private moneyOf(ways: BillFullPayWay[]) {
    return this.sign * plus(0, ...ways.map(({ money }) => Number(money)));
  }

  /** What the accounts on offer are to get. */
  get due() {
    const due = this.options.due?.();
    return due === undefined ? undefined : minus(due, this.otherMoney);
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

  private get amounts() {
    const { due, restOn } = this;
    const ids = new Set<number | undefined>([NOWHERE, LATER, ...this.offered.map(({ id }) => id)]);
    const typed = new Map([...this.typed].filter(([id]) => ids.has(id)));
    return dealOut({ due, typed, restOn: ids.has(restOn) ? restOn : this.usual?.id });
  }

  /** What nobody typed can have its place by itself; not on a saved bill. */
  get followsDue() {
    return this.due !== undefined && !this.savedPayways;
  }

  private get firstChoice() {
    const { scanPayClosed, systemParam } = stores.commonStore;
    const isOnlineFirst =
      !scanPayClosed && !this.options.isReturn?.() && systemParam.rofa_online_pay_first === '1';
    const online = isOnlineFirst && this.offered.find(isScanPayAccount);
    return (online || this.usual)?.id ?? (this.offered.some(isClosed) ? NOWHERE : undefined);
  }

  /** What is to come doesn't wait for scan pay that has closed. */
  private leaveClosed() {
    const rest = this.offered.find(({ id }) => id === this.restOn);
    if (rest && isClosed(rest)) this.restOn = this.usual?.id ?? NOWHERE;
  }
}
