import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { AccountsTypes } from '../../bill/AccountsTypes';
import type { BillFullPayWay } from '../../bill/details/BillFullRecord';
import { BillResult } from '../../bill/editor/BillResult';
import { staffsOf } from '../../bill/editor/billStaff';
import type { StaffItem } from '../../bill/editor/StaffItem';
import { BillPayment } from '../../bill/payment/BillPayment';
import { isPaidOnline, isUnpaidOnline } from '../../bill/payment/onlineWays';
import type { PayItem } from '../../bill/payment/payItems';
import { ScanPayGuard } from '../../bill/payment/ScanPayGuard';
import type { MoneyDay, SaleFormPayWay } from '../../bill/saleForm';
import { AppAlert } from '../../components/popup/AppAlert';
import { againLater, loadInBackground } from '../../core/loading/loadAgain';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { asSeen, GO_ON } from '../../core/saving/asSeen';
import { changedUnheard } from '../../core/saving/changedUnheard';
import { SaveKey } from '../../core/saving/SaveKey';
import { stores } from '../../core/stores';
import { isChineseLocale, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { listed } from '../../core/texts/punctuation';
import { Validators } from '../../core/texts/Validators';
import type { Account } from '../../finance/accountApi';
import { askTwice } from '../../net/askTwice';
import type { KZError } from '../../net/KZError';
import type { ServerResponse } from '../../net/NetClient';
import { NetErrorType } from '../../net/NetErrorType';
import { CustomerApiSvc, type PaymentRecord, type PaymentReply } from '../CustomerApiSvc';
import type { CustomerFigures } from '../CustomerFigures';
import { customerProviderLookup } from '../customerProviderLookup';
import { type Entries, enterAgain } from './enterAgain';
import { type MoneyKind, tellMoneyChanged } from './tellMoneyChanged';

/** A payment that is saved, and what of it is still to come online. */
export interface SavedPayment {
  data: BillResult;
  onlineMoney: number;
}

export interface PaidParty {
  id: number;
  name?: string;
  mobile?: string;
}

/** An amount that comes as text, or not at all. */
export const numberOf = (value: unknown) => (NumberUtl.isNumber(value) ? Number(value) : 0);

/** Whether a payment takes the place of another party's, which may be saved or not. */
function corrects(former: { party: PaidParty; money: number }, party: PaidParty) {
  const names = { former: former.party.name, now: party.name };
  return new Promise<boolean>((resolve, reject) => {
    const buttons = [
      { text: t('isOtherPayment'), onPress: () => resolve(false) },
      { text: t('correctsPayment'), onPress: () => resolve(true) },
    ];
    const message = t('correctsOrOther', { ...names, money: moneyText(former.money) });
    const onSuppressed = () => reject(new Error(''));
    AppAlert.alert(t('hint'), message, buttons, { onSuppressed });
  });
}

/**
 * Money that goes between the shop and one customer or supplier: how much on which account, on which
 * day, by whom. A kind of payment says how it is sent and what comes on top.
 */
export abstract class CustomerPayStore {
  abstract readonly kind: MoneyKind;
  /** It sells a card or a rank, always today. */
  readonly isInAdvance: boolean = false;
  /** It is paid onto a bill, which has its customer, its seller and its remark already. */
  readonly isForBill: boolean = false;
  /** A tap moves a part that was typed, and brings no rest beside it. */
  protected readonly movesParts: boolean = false;

  party?: PaidParty = undefined;
  balanceInfo?: CustomerFigures = undefined;
  proDate = DateUtl.currentDate();
  staff?: StaffItem = undefined;
  readonly accounts = new BillPayment({
    bill: () => ({
      due: this.fixedMoney ?? this.amount ?? this.owedMoney,
      isKnown: true,
      isOrder: this.movesParts,
    }),
    offers: (account) => this.offers(account),
    preferred: () => this.tapped,
  });
  rem = '';
  /** On which day the money moves by which an earlier payment is corrected. */
  moneyDay?: MoneyDay = undefined;
  /** What of it somebody has agreed to. */
  consent?: string = undefined;
  /** The bill that is edited, as it is saved. */
  editData?: PaymentRecord = undefined;
  isTouched = false;
  /** What taps move between the accounts, where that isn't what is owed. */
  private amount?: number = undefined;
  /** The account that was tapped while nothing was there to come: the debt may still be on its way. */
  private tapped?: string = undefined;
  /** The edited bill's, as they were read. */
  private savedEntries: Entries = {};
  /** Those of a correction that went out and has no answer. */
  private sentEntries?: Entries = undefined;

  private saveKey = this.newKey();
  /** What went out last, and for whom. */
  private sent?: { name?: string; party: PaidParty; money: number } = undefined;
  private readonly balances = new NewestRequest();

  constructor(
    party?: PaidParty,
    readonly billId?: number,
  ) {
    this.party = party;
    // Nobody has to wait for what the page still loads.
    this.accounts.open();
    makeObservable<this, 'amount' | 'tapped'>(this, {
      amount: observable,
      tapped: observable,
      party: observableRef,
      balanceInfo: observableRef,
      proDate: observable,
      staff: observableRef,
      rem: observable,
      editData: observableRef,
      isTouched: observable,
      totalMoney: computed,
      setParty: action,
      setStaff: action,
      setRem: action,
      setProDate: action,
      setAmount: action,
      moveMoney: action,
      tapAmount: action,
      handOver: action,
    });
  }

  private newKey(): SaveKey {
    return new SaveKey(
      () => this.openName,
      () => tellMoneyChanged(this.kind, this.party?.id),
    );
  }

  protected abstract send(hashKey: string, savedId?: number): Promise<ServerResponse<PaymentReply>>;
  protected abstract loadBill(id: number): Promise<PaymentRecord>;
  /** Refuses what can't be saved. */
  protected abstract check(): void;
  protected abstract loadBalance(partyId: number): Promise<CustomerFigures>;
  abstract get submitBtnTitle(): string;

  get isEdit() {
    return Boolean(this.billId);
  }

  /** Why the form can't be confirmed as it stands. */
  get refusal(): string | undefined {
    const { balance, orderRestMoney } = this.balanceInfo ?? {};
    const deposits = Number(orderRestMoney) || 0;
    const isSeen = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
    if (this.isEdit || !isSeen || deposits <= 0 || this.totalMoney >= 0) return undefined;
    const free = Math.max(0, minus(Number(balance) || 0, deposits));
    const isHeld = -this.totalMoney > free;
    return isHeld ? t('depositsStay', { money: moneyText(deposits) }) : undefined;
  }

  /** Nothing can be saved over a bill that wasn't read. */
  get isLoaded() {
    return !this.isEdit || Boolean(this.editData);
  }

  /** Only so much can be paid. */
  protected get fixedMoney(): number | undefined {
    return undefined;
  }

  /** What was paid online stays as it is. */
  protected offers({ id }: Account) {
    return !this.savedWays.some((way) => way.accountId === id && isPaidOnline(way));
  }

  private get savedWays(): BillFullPayWay[] {
    return this.editData?.payways ?? [];
  }

  get totalMoney(): number {
    return this.accounts.total;
  }

  /** The accounts in the order of the page. */
  get shownAccounts(): PayItem[] {
    return this.accounts.items;
  }

  /** What the other side has more afterwards. */
  protected get creditedMoney() {
    return this.totalMoney;
  }

  get paywaysItems(): SaleFormPayWay[] {
    return this.accounts.payways;
  }

  /** What was entered, for another page that goes on with it. */
  handOver() {
    this.isTouched = false;
    return this.paywaysItems;
  }

  /** The same for people: "现金:100,微信:50", "Cash ¥100.00, WeChat ¥50.00". */
  get payText() {
    const { filled, otherWays } = this.accounts;
    const ways = [
      ...filled.map(({ account, value }) => [account.name, value]),
      ...otherWays.map(({ vxCaption, money }) => [vxCaption?.accountId, money]),
    ];
    return isChineseLocale()
      ? ways.map((way) => way.join(':')).join()
      : listed(ways.map(([name, money]) => `${name} ${moneyText(Number(money))}`));
  }

  async load() {
    const { billId } = this;
    const accounts = stores.accountsStore.getAvailableAccountsSync();
    if (billId) {
      const bill = await this.loadBill(billId);
      await accounts;
      const staffs = await staffsOf(bill.main);
      runInAction(() => {
        [this.staff] = staffs;
        this.takeOver(bill);
        this.savedEntries = this.entries;
      });
    } else {
      const [[staff]] = await Promise.all([staffsOf(), accounts]);
      runInAction(() => {
        this.staff = staff;
        this.accounts.open();
      });
    }
    await Promise.all([this.meetParty(), this.findName()]);
  }

  /** What stands on each account, since two people may correct two of them. */
  protected get amounts(): Entries {
    const { accounts } = this;
    const entered = accounts.items.map(({ account, value }) => {
      const enter = () => this.enter(account, value);
      return [account.id, { name: account.name, value, text: moneyText(value), enter }];
    });
    const others = accounts.otherWays.map(({ accountId, money, vxCaption }) => {
      const name = vxCaption?.accountId ?? t('money');
      return [`other ${accountId}`, { name, value: money, enter: () => undefined }];
    });
    return Object.fromEntries([...entered, ...others]);
  }

  protected get entries(): Entries {
    const { rem, proDate, staff } = this;
    return {
      ...this.amounts,
      proDate: {
        name: t('businessTime'),
        value: proDate,
        enter: () => {
          this.proDate = proDate;
        },
      },
      staff: {
        name: t('operator'),
        value: staff?.id,
        text: staff?.name,
        enter: () => {
          this.staff = staff;
        },
      },
      rem: {
        name: t('remark'),
        value: rem,
        enter: () => {
          this.rem = rem;
        },
      },
    };
  }

  /** Lays what was entered over the bill as it is now, and names what others have changed. */
  protected async readAnew(): Promise<string[] | typeof GO_ON> {
    if (!this.billId) {
      await this.refreshBalance();
      return [];
    }
    await this.saveKey.done();
    const bill = await this.loadBill(this.billId);
    const [staff] = await staffsOf(bill.main);
    const { entries: typed, savedEntries: before, editData } = this;
    const isOther = bill.main.ver !== editData?.main.ver;
    const now = runInAction(() => {
      this.staff = staff;
      this.accounts.close();
      this.takeOver(bill);
      return this.entries;
    });
    this.savedEntries = now;
    this.sentEntries = undefined;
    loadInBackground(() => this.refreshBalance());
    const news = await enterAgain(before, typed, now);
    return isOther && !news.length ? GO_ON : news;
  }

  /** A correction whose answer got lost has arrived: the next one goes over the bill as it is by now. */
  private sendOnce(hashKey: string, savedId?: number) {
    if (savedId && this.isEdit) {
      this.savedEntries = this.sentEntries ?? this.savedEntries;
      throw changedUnheard();
    }
    this.sentEntries ??= this.entries;
    return this.send(hashKey, savedId);
  }

  /** Some pages know only the id. */
  private async findName() {
    const { party } = this;
    if (!party || party.name) return;
    const { name } = await customerProviderLookup.fetchCustomerItem(party.id);
    runInAction(() => {
      if (this.party === party) this.party = { id: party.id, name };
    });
  }

  /** Fills the form from a saved bill. */
  protected takeOver(bill: PaymentRecord) {
    const { main } = bill;
    this.editData = bill;
    this.party = {
      id: main.compId ?? this.party?.id,
      name: main.vxCaption?.compId ?? this.party?.name,
    };
    this.proDate = DateUtl.dateStr(main.proDate);
    this.rem = main.rem ?? '';
    this.amount = 0;
    this.accounts.open(this.savedWays);
    this.amount = this.accounts.total;
  }

  /** Rejects with a word for whoever lost the answer to the last payment. */
  async meetParty() {
    await loadInBackground(() => this.refreshBalance());
    if (this.party) await this.saveKey.checkFormer();
  }

  async refreshBalance() {
    const { party } = this;
    if (!party) return;
    const figuresOfParty = askTwice(() => this.loadBalance(party.id));
    await this.balances.apply(figuresOfParty, (figures) => {
      this.balanceInfo = figures;
    });
  }

  /** Something is entered: a new payment is of the day on which that begins. */
  protected touch() {
    if (!this.isTouched && !this.isEdit) this.proDate = DateUtl.currentDate();
    this.isTouched = true;
  }

  setParty(party: PaidParty) {
    this.party = party;
    this.balanceInfo = undefined;
    this.touch();
  }

  setStaff(staff: StaffItem) {
    this.staff = staff;
    this.touch();
  }

  setRem(rem: string) {
    this.rem = rem;
    this.touch();
  }

  setProDate(date: Date) {
    this.touch();
    this.proDate = DateUtl.dateStr(date);
  }

  setAmount(value: number | string, account: Account) {
    this.touch();
    const amount = NumberUtl.toFixed(numberOf(value), stores.commonStore.priceScale);
    this.enter(account, amount);
  }

  /** As on a bill, what a tap had brought gives way to it, with each key anew. */
  private enter(account: Account, amount: number) {
    this.keepSaved();
    this.accounts.setAmount(account, amount);
  }

  private keepSaved() {
    if (this.isEdit) this.accounts.keepAmounts();
  }

  /** What a tap has moved stays whatever comes beside it, unless it is what has to be paid in all. */
  private keepMoved() {
    if (this.fixedMoney === undefined && this.amount !== undefined) this.accounts.keepAmounts();
  }

  /** What the other side owes, where that is known and can be paid here. */
  protected get owedMoney() {
    return 0;
  }

  /** A payment without an answer may have lowered it. */
  protected get knownDebt() {
    return this.isInDoubt ? 0 : this.owedMoney;
  }

  /** What is left of it once this is paid, where there was something, or what was paid above it. */
  private get balanceThen() {
    const { knownDebt, totalMoney } = this;
    if (knownDebt <= 0) return {};
    const rest = minus(knownDebt, totalMoney);
    return rest < 0 ? { owed: 0, balance: moneyText(-rest) } : { owed: rest };
  }

  /**
   * Puts the whole amount here, if it stands on one other account, or what is missing of a price or a debt. Tells whether an
   * amount is to be typed here: over what is owed, or where nothing came.
   */
  moveMoney(account: Account): boolean {
    this.touch();
    const isProposed = this.proposeAgain(account);
    this.accounts.tap(account.id);
    this.keepMoved();
    return isProposed || !this.accounts.amountOn(account);
  }

  /** A tap on an empty amount. */
  tapAmount(account: Account) {
    this.touch();
    this.proposeAgain(account);
    this.keepSaved();
    this.accounts.touch(account.id);
    this.keepMoved();
  }

  /** Beside a part of a debt a tap brings the rest. What isn't a part of one moves as it is. */
  private proposeAgain({ id }: Account) {
    const { totalMoney, knownDebt } = this;
    if (!totalMoney) this.tapped = String(id);
    this.amount = totalMoney >= 0 && totalMoney <= knownDebt ? undefined : totalMoney;
    return !totalMoney && knownDebt > 0;
  }

  /** Notes that are worth more than what is due, and how much of them is change. */
  protected changeAbove(due: number) {
    const cash = this.accounts.filled.find(({ account }) => account.chanId === AccountsTypes.CASH);
    const change = minus(this.totalMoney, due);
    const isChange = this.party && due > 0 && change > 0 && !this.isInDoubt;
    return isChange && cash && cash.value > change ? { cash, change } : undefined;
  }

  /** What the server asks about where it matters, with what was answered. */
  protected get answers() {
    const { isEdit, moneyDay = 'ask', consent } = this;
    return { ...(isEdit && { moneyDay }), ...(consent && { consent }) };
  }

  /** What follows from the amounts is there as well. */
  async settled() {}

  /** Saves the payment once, however often its answer gets lost. */
  async submit(): Promise<SavedPayment> {
    const { accounts, party } = this;
    if (accounts.scanPaySubmitted && stores.commonStore.scanPayClosed)
      throw new Error(ScanPayGuard.SCAN_PAY_SUBMITTED);
    if (accounts.unplaced)
      throw new Error(accounts.stoppedNote ?? ScanPayGuard.SCAN_PAY_UNALLOCATED);
    if (!party) throw new Error(t(this.kind === 'pay' ? 'selectSupplier' : 'selectCustomer'));
    if (!this.isLoaded) throw new Error(t('listFailed'));
    if (!Validators.isMoneyOnLimited(this.totalMoney)) throw new Error(t('amountMoreThanLimit'));
    this.check();
    await this.checkBalance();
    const corrected = await this.correctedParty(party);
    const { waiting } = this;
    const onlineMoney = plus(0, ...waiting.map(({ money }) => Number(money)));
    await ScanPayGuard.checkScanPayAvailable(waiting.length > 0, false, () =>
      accounts.handleClosedScanPay(),
    );
    runInAction(() => {
      accounts.scanPaySubmitted = waiting.length > 0;
      accounts.hold();
    });
    try {
      const text = moneyText(this.creditedMoney);
      const { balanceThen } = this;
      const { data } = await asSeen(
        () => this.saveKey.save((hashKey, savedId) => this.sendOnce(hashKey, savedId), { text }),
        () => this.readAnew(),
      );
      const result = Object.assign(this.resultOf(data), balanceThen);
      runInAction(() => {
        this.isTouched = false;
      });
      this.sentEntries = undefined;
      if (corrected) tellMoneyChanged(this.kind, corrected.id);
      return { data: result, onlineMoney };
    } catch (error) {
      if ((error as KZError).type === NetErrorType.BusinessError) {
        this.sentEntries = undefined;
        runInAction(() => {
          accounts.scanPaySubmitted = false;
          accounts.release();
        });
        // The device may have missed that an account was stopped.
        loadInBackground(() => stores.accountsStore.refresh());
      } else {
        // The money may have gone: what was sent stays, and the page tells a balance from before.
        runInAction(() => {
          if (this.isInDoubt) this.amount = this.totalMoney;
        });
        againLater(() => this.refreshBalance());
      }
      throw error;
    }
  }

  /** A colleague may have taken or paid the same money since the page was opened. */
  private async checkBalance() {
    const shown = this.balanceInfo?.balance;
    if (shown === undefined || this.isEdit || this.isInAdvance || this.isInDoubt) return;
    await this.refreshBalance().catch(() => undefined);
    if (this.balanceInfo?.balance === shown) return;
    throw new Error(t('partsChangedMeanwhile', { parts: t('balance') }));
  }

  /** Who had the payment before, if that went out without an answer and was somebody else's. */
  private async correctedParty(party: PaidParty): Promise<PaidParty | undefined> {
    const { creditedMoney: money } = this;
    const open = this.saveKey.isInDoubt ? this.sent : undefined;
    const former = open?.party.id === party.id ? undefined : open;
    if (former && !(await corrects(former, party))) this.saveKey = this.newKey();
    const name = this.saveKey.isInDoubt ? open?.name : this.paymentName;
    this.sent = { name, party, money };
    return this.saveKey.isInDoubt ? former?.party : undefined;
  }

  /** Nobody knows whether it has arrived. */
  protected get isInDoubt() {
    return this.saveKey.isInDoubt;
  }

  private get openName(): string | undefined {
    return this.saveKey.isInDoubt ? this.sent?.name : this.paymentName;
  }

  /** What is still to come online. */
  protected get waiting() {
    return this.paywaysItems.filter(isUnpaidOnline);
  }

  private get paymentName() {
    // Money that comes online isn't booked before it is there; what is paid beside it is.
    const isOnlineOnly = this.totalMoney > 0 && this.waiting.length === this.paywaysItems.length;
    if (this.isEdit || isOnlineOnly) return undefined;
    return `${this.kind} ${this.party?.id}`;
  }

  protected resultOf({ val, billNo, ver }: PaymentReply) {
    return Object.assign(new BillResult(), {
      val,
      billNo,
      ver,
      payway: this.payText,
      date: this.proDate,
      customer: this.party?.name ?? '',
      customerID: this.party?.id,
      totalMoney: this.totalMoney,
      totalSum: this.creditedMoney,
      createdDate: DateUtl.currentTime(),
    });
  }

  /** The head that every kind of payment has. An answer that got lost leaves `savedId` to go over. */
  protected head(savedId?: number) {
    const { userId, shopId } = stores.commonStore;
    const proDate = this.isInAdvance ? DateUtl.currentDate() : this.proDate;
    return {
      id: savedId ?? this.billId,
      ver: savedId ? undefined : this.editData?.main.ver,
      shopId,
      ownerId: this.staff?.id ?? userId,
      compId: this.party?.id,
      proDate,
      rem: this.rem,
    };
  }

  protected customerBalance(traderId: number) {
    const { shopId } = stores.commonStore;
    const who = { traderKind: 2, traderCap: 2, traderId, shopId };
    return CustomerApiSvc.fetchScoreAndBalance({ ...who, showGiftBalance: true }).then(
      ({ data }) => data,
    );
  }
}
