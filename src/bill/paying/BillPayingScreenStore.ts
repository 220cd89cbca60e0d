import { makeAutoObservable, reaction } from 'mobx';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { type AlertButton, AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { NewestAnswer } from '../../core/loading/NewestAnswer';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { Features } from '../../core/rights/Features';
import { mayWipeChangeOff } from '../../core/rights/mayWipeChangeOff';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoConfirmAlert } from '../../duo/DuoConfirmAlert';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import { AccountsTypes } from '../AccountsTypes';
import type { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { PayableBill } from '../editor/PayableBill';
import { staysOnBalance } from '../editor/payTexts';
import type { SettledBills } from '../editor/SettledBills';
import type { StaffItem } from '../editor/StaffItem';
import { openThen } from '../payment/openThen';
import type { CustomPayModel, PayItem } from '../payment/payItems';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { type EraseModeName, eraseMoney, isTyped } from '../sale/eraseMoney';
import { mostChange } from '../sale/mostChange';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import { onCheckCustomerEnableHandler, takeScannedCard } from '../sale/screen/chooseCustomer';
import { hasEnded } from '../saveRefusals';
import { askWhereMoneyGoes } from './change/askWhereMoneyGoes';
import { isSaleBill } from './isSaleBill';
import { MeantPress } from './MeantPress';
import { OrderPayingStore } from './OrderPayingStore';
import type { PayingStore } from './PayingStore';
import { PurchasePayingStore } from './PurchasePayingStore';
import { SalePayingStore } from './SalePayingStore';
import { askToSaveAgain } from './settle/askToSaveAgain';
import { type PaidOff, type SettledBill, settleBill, settleSavedBill } from './settle/settleBill';
import type { UsedVoucher } from './vouchers/VerifyCouponsStore';
import { renewDebts } from './writeOff/renewDebts';

export interface PaidBill {
  store: PayableBill;
  type: BillType;
  subtype?: BillSubType;
  owners?: readonly StaffItem[];
}

/**
 * `opening`, then `ready` to be paid, or `closed` while nobody knows whether scan pay may be used.
 * After a save without an answer it is `unclear` whether the bill exists, until it is `saved`.
 */
type Stage = 'opening' | 'closed' | 'ready' | 'unclear' | 'saved';

/** Said where the shop neither gives credit nor keeps balances. */
const UNEVEN = {
  paid: {
    more: ['businessPromptNoBalanceMessage', 'businessPromptNoBalanceTitle'],
    less: ['businessPromptNoDebtMessage', 'businessPromptNoDebtTitle'],
  },
  givenBack: {
    more: ['returnTooMuchMessage', 'returnTooMuchTitle'],
    less: ['returnTooLittleMessage', 'returnTooLittleTitle'],
  },
} as const;

const CASHBACK_PAUSE_MS = 500;

function payingStoreOf(store: PayableBill, type: BillType): PayingStore {
  if (type === BillType.PURCHASE) return new PurchasePayingStore(store);
  if (type === BillType.ORDER || !isSaleBill(store)) return new OrderPayingStore(store);
  return new SalePayingStore(store);
}

/** The payment of one bill, from the opening of its page to the saved bill. */
export class BillPayingScreenStore {
  stage: Stage = 'opening';
  /** The most that may be wiped off; 0 and nothing stand for no limit. */
  wipeZeroLimit?: number = undefined;
  settled?: SettledBill = undefined;
  readonly bill: PayableBill;
  readonly payingStore: PayingStore;

  /** The bill is being saved, or its online payment awaited. */
  isBusy = false;

  /** Its page is still there. */
  isOpen = true;
  /** Leaves the page that shows the payment for the bill beneath. */
  goBack: () => void = () => undefined;
  private readonly press = new MeantPress(() => this.payment);
  private stopWatching: (() => void)[] = [];
  private readonly limits = new NewestAnswer();

  constructor(
    private readonly paid: PaidBill,
    /** Asks the page that shows the payment. */
    public isFocused: () => boolean,
  ) {
    this.bill = paid.store;
    this.payingStore = payingStoreOf(paid.store, paid.type);
    makeAutoObservable<this, 'paid' | 'press' | 'stopWatching' | 'limits'>(this, {
      settled: false,
      bill: false,
      payingStore: false,
      paid: false,
      isFocused: false,
      isOpen: false,
      goBack: false,
      isBusy: false,
      press: false,
      stopWatching: false,
      limits: false,
    });
  }

  get isSold() {
    return Boolean(billKind(this.paid.type).isSold);
  }

  // --- Opening and closing

  /**
   * Prepares the accounts; also after the page was covered, or when the first attempt failed. Gives
   * the bill when it turns out to be saved already: there is nothing to pay then. Rejects when that was
   * taken back since.
   */
  async refresh(): Promise<PaidOff | undefined> {
    if (this.stage === 'saved' || this.stage === 'unclear') return undefined;
    const saved = this.stage === 'ready' ? undefined : await this.findSaved();
    if (saved || !this.isOpen) return saved;
    Toast.loading();
    try {
      const isKnown = this.isSold ? ScanPayGuard.refreshScanPayStatus() : Promise.resolve(true);
      if (this.stage !== 'ready') await this.setUp(isKnown);
      else if ((await isKnown) && this.isOpen && this.isFocused()) {
        this.bill.accounts.handleClosedScanPay();
      }
      return undefined;
    } finally {
      Toast.dismiss();
    }
  }

  private async findSaved() {
    this.isBusy = true;
    try {
      return await settleSavedBill(this.settlement);
    } catch (error) {
      if (hasEnded(error as KZError)) throw error;
      // Without an answer it is asked again before the bill goes out.
      if (!isUnclear(error as KZError)) this.tellNotSaved((error as Error).message);
      return undefined;
    } finally {
      this.isBusy = false;
    }
  }

  /**
   * All is asked for at once: on a slow line each answer takes a while. A device asks only a few things at a time: what
   * nobody waits for comes last.
   */
  private async setUp(isScanPayKnown: Promise<boolean>) {
    const { bill, payingStore } = this;
    const asked = isSaleBill(bill) ? bill.askForPayment() : undefined;
    const accounts = await stores.accountsStore.getAvailableAccountsSync();
    this.loadWipeZeroLimit(isScanPayKnown);
    if (payingStore instanceof SalePayingStore) payingStore.loadStoredGiftDeductionRule();
    const isKnown = await isScanPayKnown;
    if (!this.isOpen) return;
    if (!isKnown || !accounts.length) {
      this.setStage('closed');
      return;
    }
    this.unwatch();
    this.stopWatching.push(
      reaction(
        () => stores.commonStore.scanPayClosed,
        () => {
          if (this.isFocused()) bill.accounts.handleClosedScanPay();
        },
      ),
    );
    this.stopWatching.push(bill.accounts.watchStopped());
    // What a saved return costs besides was agreed by who might.
    if (!this.mayAddCost && bill.type !== 'edit') this.changeOtherCost('0');
    await (isSaleBill(bill) ? bill.preparePayment(asked) : bill.preparePayment());
    if (!this.isOpen) return;
    this.setStage('ready');
    if (!isSaleBill(bill)) return;
    const dropPaid = () => this.isBusy || this.dropPaidDebts(bill).catch(() => undefined);
    // Chosen before the payment was left for the goods.
    if (bill.verifySaleInfo.billIds) dropPaid();
    this.stopWatching.push(onMoneyMoved(dropPaid));
    // What the shop gives back depends on how the bill is paid.
    const askForCashback = () => bill.cashBack.check();
    this.stopWatching.push(
      reaction(() => this.payment, askForCashback, { delay: CASHBACK_PAUSE_MS }),
    );
  }

  private async loadWipeZeroLimit(isScanPayKnown: Promise<boolean>) {
    if (!this.isSold || !this.mayWipeZero) return;
    const asked = ParameterSvc.ofShop({
      codes: 'favor_money_ceil',
      ownerId: stores.commonStore.shopId,
    });
    try {
      await this.limits.apply(asked, ({ data }) => {
        this.wipeZeroLimit = Number(data?.favor_money_ceil) || 0;
      });
    } catch (error) {
      // Where that is unknown, too, the page says itself that nothing can be paid.
      if (await isScanPayKnown) Toast.show((error as Error).message);
    }
  }

  /**
   * A customer shows his card only now: that is one step back to the bill, and on again by `refresh`. Tells whether it was
   * a card.
   */
  async takeCard(code: string) {
    const { bill } = this;
    const isAtWork = () => this.isOpen && !this.isBusy && this.stage === 'ready';
    if (!isSaleBill(bill) || bill.isDelivery || !isAtWork()) return false;
    return takeScannedCard(bill, code, async (customer) => {
      if (!(await onCheckCustomerEnableHandler(customer)) || !isAtWork()) return false;
      this.setStage('opening');
      this.unwatch();
      bill.resetPay();
      return true;
    });
  }

  close() {
    this.isOpen = false;
    if (this.stage !== 'saved') this.leaveBill();
  }

  /** The editor has the bill for itself again. */
  private leaveBill() {
    this.unwatch();
    if (this.payingStore instanceof SalePayingStore) this.payingStore.close();
    this.bill.resetPay();
  }

  private unwatch() {
    for (const stop of this.stopWatching) stop();
    this.stopWatching = [];
  }

  private setStage(stage: Stage) {
    this.stage = stage;
  }

  // --- Amounts

  /** Nothing is paid now. */
  clear() {
    const { bill } = this;
    if (!isSaleBill(bill)) {
      bill.accounts.payNothing();
      return;
    }
    bill.scorePayment.switchOff();
    bill.clearPayMoney();
  }

  get scanPayItems() {
    const { items } = this.bill.accounts;
    return items.filter(({ account }) => ScanPayGuard.isScanPayAccount(account));
  }

  /** The customer's money among the ways to pay. */
  get customPayModels(): readonly CustomPayModel[] {
    return isSaleBill(this.bill) ? this.bill.storedPayment.models : [];
  }

  setAmount({ account }: PayItem, amount: number) {
    if (isSaleBill(this.bill)) this.bill.change = 0;
    this.bill.accounts.setAmount(account, amount);
  }

  /** What is typed next is all that is paid there. */
  tapAmount({ account }: PayItem) {
    if (isSaleBill(this.bill)) this.bill.change = 0;
    this.bill.accounts.touch(account.id);
  }

  /** The accounts that cover all that was paid too much. */
  private get ample() {
    const { bill, payingStore } = this;
    // What a customer paid for goods that his bill no longer has may stay with the shop.
    const isOther = bill.isReturn || (bill.type === 'edit' && bill.customer);
    if (!this.isSold || isOther || payingStore.owe >= 0) return [];
    return bill.accounts.filled.filter(({ value }) => value >= -payingStore.owe);
  }

  private get ampleCash() {
    return this.ample.find(({ account }) => account.chanId === AccountsTypes.CASH);
  }

  /** What goes back to the customer of the notes that he has handed over. */
  get change() {
    return this.ampleCash ? -this.payingStore.owe : 0;
  }

  /**
   * What changes hands with this payment, below 0 the other way. Where a saved bill turns out to be paid in another
   * way than it said, that is nothing: the money may have been noted wrong. Nor does anybody hand out what goes back to
   * the customer's balance.
   */
  get handedOver() {
    const { payingStore, change, bill } = this;
    const money = minus(plus(payingStore.takenMoney, payingStore.openRest), change);
    const moved = minus(bill.accounts.moved, change);
    if (moved > Math.abs(money)) return 0;
    return money < 0 ? minus(0, moved) : money;
  }

  /** Only what is due stays in the drawer. */
  keepCashDue() {
    const { ampleCash, change, bill } = this;
    if (!ampleCash) return;
    const told = isSaleBill(bill) ? bill.change : 0;
    this.setAmount(ampleCash, minus(ampleCash.value, change));
    if (isSaleBill(bill)) bill.change = plus(told, change);
  }

  /**
   * What notes pay beside the amounts that are entered, and what the customer's own money pays without a word. The rest of
   * an order comes with its goods.
   */
  get openForCash() {
    const { owe, openRest } = this.payingStore;
    return this.bill.isOrder ? 0 : Math.max(0, minus(owe, openRest));
  }

  /** The notes that were counted pay it. Tells whether the page still says what it said then. */
  payOpenInCash(item: PayItem) {
    const { openForCash, bill } = this;
    if (!openForCash) return true;
    if (this.press.isOutdated()) return false;
    this.setAmount(item, plus(bill.accounts.amountOn(item.account), openForCash));
    this.beginPress();
    return true;
  }

  amountTyped() {
    NewbieTaskManager.shared().report('createSalesBillInputPayAmount');
    this.bill.tracking.trackSaleFeatureApply('payment_amount_input', 'manual_input');
  }

  /** A tap on an account. The answer says that what came there may be typed over. */
  moveTo({ account }: PayItem): boolean {
    const { bill, payingStore } = this;
    const { accounts, storedMoney } = bill;
    const before = accounts.amountOn(account);
    const isRest = payingStore.owe > 0 && (accounts.filled.length > 0 || storedMoney > 0);
    // The notes go back to the customer, who pays in another way.
    if (!before && isSaleBill(bill)) bill.change = 0;
    accounts.tap(account.id);
    const money = accounts.amountOn(account);
    if (money !== before) {
      bill.tracking.trackSaleFeatureApply('payment_amount_input', 'account_fill');
    }
    return isRest && money > 0;
  }

  /** A tap on stored money lets it pay what it can. */
  fillStoredMoney({ type }: CustomPayModel) {
    if (isSaleBill(this.bill)) this.bill.storedPayment.payRest(type);
  }

  payStored({ type }: CustomPayModel, amount: number) {
    if (isSaleBill(this.bill)) this.bill.storedPayment.pay(type, amount);
  }

  changeOtherCost(text: string) {
    if (!NumberUtl.isNumber(text)) return;
    const former = this.bill.otherCost;
    this.typeOtherCost(Number(text));
    if (this.bill.otherCost !== former) this.otherCostTyped();
  }

  /** Follows every key. What else is to fit the bill waits for the last one. */
  typeOtherCost(typed: number) {
    const { bill } = this;
    const cost = NumberUtl.toFixed(typed, stores.commonStore.priceScale);
    if (isSaleBill(bill)) bill.typeOtherCost(cost);
    else bill.otherCost = cost;
  }

  otherCostTyped() {
    const { bill } = this;
    if (isSaleBill(bill)) {
      bill.scorePayment.fit();
      if (bill.customer && !bill.buyer.seesBalance) bill.buyer.renewBalance(bill.customer.id);
    }
    bill.tracking.trackSaleFeatureApply('other_fee', bill.otherCost ? 'manual' : 'cancel');
  }

  /** What a return costs besides goes to the customer: that is a price of its own. */
  get mayAddCost() {
    const { bill } = this;
    const isPaidOut = isSaleBill(bill) && bill.isReturn;
    return !isPaidOut || PermissionSvc.hasPermission(Features.sale.modifyPrice);
  }

  /** What a supplier lets off is his matter: whoever buys notes it. */
  get mayWipeZero() {
    return !this.isSold || mayWipeChangeOff();
  }

  /** Why so much can't be wiped off, if it can't. */
  checkFavorMoney(money: number): string | undefined {
    const { wipeZeroLimit = 0, bill } = this;
    const due = plus(bill.totalMoney, bill.favorMoney);
    const most = mostChange(wipeZeroLimit, due);
    if (this.isSold && money > most) return t('wipeZeroAtMost', { num: most });
    return money > due ? t('enter_value_less_than_num', { num: due }) : undefined;
  }

  /**
   * What is missing once nearly all was paid, beside older debts, if the user may let it off. More than a fifth may still
   * come on another account, and an order's rest comes with its goods.
   */
  get restToWipe() {
    const { bill, payingStore, stage } = this;
    const { openOfBill, takenMoney } = payingStore;
    const isPart = isSaleBill(bill) && !bill.isReturn && !bill.isOrder && takenMoney > 0;
    const isSmall = times(openOfBill, 5) <= bill.totalMoney;
    if (stage !== 'ready' || !isPart || !isSmall || !this.mayWipeZero) return 0;
    return this.checkFavorMoney(plus(bill.favorMoney, openOfBill)) ? 0 : Math.max(0, openOfBill);
  }

  /** "Three hundred will do." Tells whether the user may let that much off. */
  wipeRest() {
    const refusal = this.eraseMoney('eraseTo', minus(this.bill.totalMoney, this.restToWipe));
    return refusal ? this.refuse(refusal) : true;
  }

  /** So much is taken of what the page says is due: a deposit came before. Says why that isn't possible, if so. */
  takeOnly(money: number): string | undefined {
    const { bill, payingStore } = this;
    const due = plus(payingStore.dueMoney, bill.favorMoney);
    if (!(money > 0)) return t('hintInputAmount');
    if (money > due) return t('enter_value_less_than_num', { num: due });
    return this.eraseMoney('eraseTo', plus(money, minus(bill.totalMoney, payingStore.dueMoney)));
  }

  /** Lets the end of the amount go. Says why it can't, if so. */
  eraseMoney(mode: EraseModeName, typed?: number): string | undefined {
    const { bill } = this;
    const due = plus(bill.totalMoney, bill.favorMoney);
    const money = eraseMoney(mode, due, typed);
    if (money < 0) return t('enter_value_less_than_num', { num: due });
    const refusal = this.checkFavorMoney(money);
    if (refusal) return refusal;
    this.changeFavorMoney(String(money));
    if (isSaleBill(bill) && (typed ? mode === 'eraseTo' : !isTyped(mode)))
      bill.favor.noteErasure(mode);
    return undefined;
  }

  changeFavorMoney(text: string) {
    if (!NumberUtl.isNumber(text)) return;
    this.typeFavorMoney(Number(text));
    this.favorMoneyTyped();
  }

  /** Follows every key, too. */
  typeFavorMoney(typed: number) {
    const { bill } = this;
    const money = NumberUtl.toFixed(typed, stores.commonStore.priceScale);
    if (isSaleBill(bill)) bill.typeFavorMoney(money);
    else bill.favorMoney = money;
  }

  favorMoneyTyped() {
    const { bill } = this;
    if (!isSaleBill(bill)) return;
    bill.scorePayment.fit();
    const kind = Number.isInteger(bill.favorMoney) ? 'unit' : 'decimal';
    bill.tracking.trackSaleRound(
      bill.favorMoney ? kind : 'none',
      bill.favorMoney ? 'manual' : 'none',
    );
  }

  /** Settles these earlier bills with this one: what was taken off no longer fits, and the payment follows. */
  setVerifiedBills(chosen: SettledBills) {
    const { bill } = this;
    if (!isSaleBill(bill)) return;
    const { billIds, balance } = bill.verifySaleInfo;
    const hasChanged = billIds !== chosen.billIds || balance !== chosen.balance;
    bill.verifySaleInfo = chosen;
    if (hasChanged) {
      const action = chosen.billIds ? 'select' : 'cancel';
      bill.tracking.trackSaleFeatureApply('third_party_coupon', action);
    }
    bill.typeOtherCost(0);
    bill.favor.forget();
    bill.tracking.recordSaleRoundAssignment('none', 'none', 0);
    bill.scorePayment.switchOff();
    bill.scorePayment.fit();
    bill.buyer.repaysDebt = false;
  }

  setPlatformCoupons(vouchers: UsedVoucher[]) {
    const { bill } = this;
    if (!isSaleBill(bill)) return;
    bill.vouchers.used = vouchers.length ? vouchers : undefined;
    const action = vouchers.length ? 'select' : 'cancel';
    bill.tracking.trackSaleFeatureApply('third_party_coupon', action);
  }

  /** Whether the cashier may keep the sale from earning points. */
  get showScoreSwitch() {
    const { bill } = this;
    return (
      PermissionSvc.hasPermission(Features.sale.genScore) &&
      Boolean(billKind(bill.billType).isSold) &&
      !bill.isOrder &&
      stores.commonStore.useScore &&
      stores.commonStore.scoreGenerateRule === 'sale' &&
      Boolean(bill.customer?.vipFlag)
    );
  }

  // --- Paying

  /** Who may not cancel a sale gives none of its money back by changing it. */
  get needsColleague() {
    const { bill, payingStore, stage } = this;
    if (!isSaleBill(bill)) return false;
    const { takenMoney, formerMoney, owe } = payingStore;
    // What another customer has back is gone from the bill, too; and what he had paid too much is nobody else's credit.
    const credit = bill.storedPayment.hasOtherBuyer ? Math.max(0, -owe) : 0;
    const hasLess = !bill.isReturn && minus(takenMoney, formerMoney, credit) < 0;
    return stage === 'ready' && hasLess && !this.mayGiveBack;
  }

  private get mayGiveBack() {
    const { bill } = this;
    const { sale, saleOrder } = Features;
    const { invalidate } = bill.isOrder ? saleOrder : sale;
    return isSaleBill(bill) && PermissionSvc.hasPermission(invalidate);
  }

  private get payment() {
    const { totalMoney, payTexts } = this.bill;
    return [totalMoney, ...payTexts].join();
  }

  /** A press on the pay button begins: it is meant for what the page says now. */
  beginPress() {
    this.press.begin();
  }

  /** Gives the saved bill, or nothing when it wasn't saved and the cashier knows why. */
  async onPayingConfirm() {
    if (this.isBusy || (this.stage !== 'ready' && this.stage !== 'unclear')) return undefined;
    if (this.press.isOutdated()) return undefined;
    this.isBusy = true;
    try {
      return (await this.mayBeSaved()) ? await this.payOff() : undefined;
    } finally {
      if (this.stage !== 'unclear') this.bill.accounts.release();
      this.isBusy = false;
    }
  }

  private async mayBeSaved(): Promise<boolean> {
    const { bill } = this;
    if (isSaleBill(bill) && (await withLoading(() => this.dropPaidDebts(bill)))) return false;
    if (bill.isEmpty) return this.sendBack(t('goodsNotNull'));
    if (isSaleBill(bill) && !(await this.areVouchersMeant(bill))) return false;
    const { unplaced, stoppedNote } = bill.accounts;
    if (unplaced) return this.refuse(stoppedNote ?? ScanPayGuard.SCAN_PAY_UNALLOCATED);
    if (this.change && !(await this.giveChange())) return false;
    return (await this.mayStayOpen()) && this.isMeant();
  }

  /** Vouchers that are worth more than the sale costs are used up with it. */
  private async areVouchersMeant({ vouchers }: SaleEditorStore) {
    const { money, worth } = vouchers;
    if (money >= worth) return true;
    const message = t(
      'The amount x yuan is less than the amount y yuan of the Douyin voucher deduction, determine the write-off?',
      { a: money, b: worth, curMoneyUnit: stores.commonStore.curMoneyUnit },
    );
    return userAlert({ title: t('reminder'), message }).then(
      () => true,
      () => false,
    );
  }

  /** What is paid too much or too little has to be somebody's, in a shop that keeps balances. */
  private mayStayOpen(): boolean | Promise<boolean> {
    const { bill } = this;
    const { owe, openOfBill } = this.payingStore;
    // The same debt would only stand on another bill.
    const isOnlyDebt = isSaleBill(bill) && bill.settlesOnly && owe === -bill.verifySaleInfo.balance;
    if (isOnlyDebt && owe > 0) return this.refuse(t('enterAmountFirst'));
    // Who repays a part of an older debt still owes the rest of it.
    if (owe > 0 && openOfBill <= 0) return true;
    const { isPaidInFull } = billKind(this.paid.type);
    const mustBeEven = isPaidInFull && !bill.isOrder && !stores.commonStore.keepsBalances;
    // What a customer has paid later of a changed sale can't go back with it.
    const isBound = owe < 0 && bill.totalSum <= 0;
    if (mustBeEven && owe !== 0 && !isBound && !this.wasAsUneven) {
      const words = UNEVEN[bill.isReturn ? 'givenBack' : 'paid'][owe < 0 ? 'more' : 'less'];
      return this.askForEven(t(words[0]), t(words[1]));
    }
    if (!bill.customer && owe !== 0) {
      const party = t(billKind(this.paid.type).party ?? 'customer');
      return this.askForEven(
        t(bill.isReturn ? 'returnWithoutPartyMessage' : 'businessPromptMissingPartyMessage', {
          party,
        }),
        t('businessPromptMissingPartyTitle', { party }),
        this.wayBack,
      );
    }
    return true;
  }

  /** What a changed bill has left open since its day may stay so, whether or not the shop gives credit by now. */
  private get wasAsUneven() {
    const { bill, payingStore } = this;
    const { type, originData, customer, isReturn } = bill;
    if (type !== 'edit' || customer?.id !== originData?.main.compId) return false;
    const { owe } = payingStore;
    const before = isReturn ? -openThen(bill) : this.openBefore;
    return owe * before > 0 && Math.abs(owe) <= Math.abs(before);
  }

  private async isMeant() {
    const { doubt: message, newCredit, payingStore, bill } = this;
    const { accounts } = bill;
    const back = Math.min(newCredit, plus(0, ...accounts.returnable.map(({ value }) => value)));
    if (back > 0 && this.mayGiveBack) {
      const answer = await askWhereMoneyGoes({
        money: newCredit,
        name: bill.customer?.name,
        debt: payingStore.debtBesides,
        question: 'paidMoreThanDue',
        giveBack: `${payingStore.backButtonTitle} ${moneyText(back)}`,
      });
      if (answer === 'given') accounts.giveBack(back);
      return Boolean(answer);
    }
    if (!message) return true;
    return new Promise<boolean>((resolve) => {
      DuoConfirmAlert.alert(
        t('hint'),
        message,
        () => resolve(true),
        () => resolve(false),
        { onSuppressed: () => resolve(false) },
      );
    });
  }

  /** A customer may leave it with the shop, if that keeps balances. Tells whether the payment goes on. */
  private async giveChange() {
    const { bill, change, payingStore } = this;
    const { customer } = bill;
    const answer =
      customer && stores.commonStore.keepsBalances
        ? await askWhereMoneyGoes({
            money: change,
            name: customer.name,
            debt: payingStore.debtBesides,
            question: 'cashAboveDue',
            giveBack: `${t('giveChange')} ${moneyText(change)}`,
          })
        : 'given';
    if (answer === 'given') this.keepCashDue();
    return Boolean(answer);
  }

  /** What a customer gets that nobody may have meant him to get. */
  private get doubt() {
    const { bill, newCredit, refundRest } = this;
    if (bill.isReturn && bill.balance > 0) return t('returnMoneyGreatGoodsMoney');
    const money = newCredit || refundRest;
    if (!money) return undefined;
    return t(newCredit ? 'restBecomesCredit' : 'refundRestBecomesCredit', {
      money: moneyText(money),
      name: bill.customer?.name ?? '',
    });
  }

  /** What stays on the customer's balance of a refund. Where he gets nothing now, the button has said so. */
  private get refundRest() {
    const { bill, payingStore, handedOver } = this;
    if (!bill.isReturn || !handedOver || !staysOnBalance(bill)) return 0;
    return Math.max(0, plus(payingStore.owe, bill.otherDebt));
  }

  /** What was paid for goods that a changed bill no longer has. */
  private get newCredit() {
    const { type, isReturn } = this.bill;
    if (type !== 'edit' || isReturn) return 0;
    return Math.max(0, minus(Math.min(0, this.openBefore), this.payingStore.owe));
  }

  /** What the changed sale had left open; what it took too much was no credit as far as it repays older debts. */
  private get openBefore() {
    const open = openThen(this.bill);
    return open < 0 ? Math.min(0, plus(open, this.payingStore.repaid)) : open;
  }

  /** A debt that the customer has paid elsewhere by now isn't taken a second time. Tells whether he had any. */
  private async dropPaidDebts(bill: SaleEditorStore) {
    const money = await renewDebts(bill);
    if (money > 0) this.refuse(t('debtPaidMeanwhile', { money: moneyText(money) }));
    return money > 0;
  }

  /** What is wrong is put right on this page. */
  private refuse(message: string, title = t('hint')) {
    AppAlert.alert(title, message);
    return false;
  }

  /** What is missing is chosen on the bill. */
  private sendBack(message: string, title = t('hint')) {
    AppAlert.alert(title, message, [this.wayBack]);
    return false;
  }

  private get wayBack(): AlertButton {
    return { text: t('businessPromptBackToEdit'), onPress: () => this.goBack() };
  }

  /** Makes the payment even with one tap, and tells whether it did. */
  private get evenButton() {
    const { restToWipe, ample, payingStore } = this;
    const { owe, takenMoney } = payingStore;
    if (restToWipe) {
      return { text: `${t('eraseMoney')} ${moneyText(restToWipe)}`, run: () => this.wipeRest() };
    }
    const [item] = ample;
    if (!item || this.bill.type === 'edit') return undefined;
    return {
      text: `${t('confirmPayment')} ${moneyText(plus(takenMoney, owe))}`,
      run: () => {
        this.setAmount(item, plus(item.value, owe));
        return true;
      },
    };
  }

  /** Says why the payment has to be even. Tells whether it goes on, because it was made so right there. */
  private askForEven(message: string, title: string, otherwise: AlertButton = {}) {
    const { evenButton } = this;
    if (!evenButton) {
      AppAlert.alert(title, message, [otherwise]);
      return false;
    }
    return new Promise<boolean>((resolve) => {
      const leave = () => {
        resolve(false);
        otherwise.onPress?.();
      };
      const buttons = [
        { text: otherwise.text ?? t('cancel'), onPress: leave },
        { text: evenButton.text, onPress: () => resolve(evenButton.run()) },
      ];
      AppAlert.alert(title, message, buttons, { onSuppressed: () => resolve(false) });
    });
  }

  /** "No network" alone would leave open what became of the bill. */
  private tellNotSaved(message: string) {
    const title = t(this.stage === 'unclear' ? 'saveUnclearTitle' : 'billNotSaved');
    // Whoever declined something himself gets no message.
    if (message) AppAlert.alert(title, message);
  }

  private get settlement() {
    const { store, type, subtype, owners } = this.paid;
    return {
      store,
      billType: type,
      billSubType: subtype,
      owners,
      onSaved: (settled: SettledBill) => {
        this.settled = settled;
        this.setStage('saved');
        this.leaveBill();
      },
    };
  }

  private async payOff(): Promise<PaidOff | undefined> {
    const { payingStore } = this;
    try {
      // The bill must say whether it gives coupons, also when it is paid faster than that is known.
      // Another attempt sends the same bill.
      const { stage } = this;
      if (
        payingStore instanceof SalePayingStore &&
        payingStore.showGiftCoupon &&
        stage !== 'unclear'
      ) {
        await withLoading(() => payingStore.decideGiveCoupons());
      }
      return await settleBill(this.settlement);
    } catch (error) {
      if (!isUnclear(error as KZError)) {
        // Only an answer ends the doubt about an earlier attempt.
        if ((error as KZError).type) this.setStage('ready');
        if (hasEnded(error as KZError)) throw error;
        this.tellNotSaved((error as Error).message);
        return undefined;
      }
      this.setStage('unclear');
      return (await askToSaveAgain()) ? this.payOff() : undefined;
    }
  }
}
