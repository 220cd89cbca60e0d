import { action, makeAutoObservable, reaction } from 'mobx';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { Toast } from '../../components/popup/Toast';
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
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import { AccountsTypes } from '../AccountsTypes';
import type { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import type { PayableBill } from '../editor/PayableBill';
import type { SettledBills } from '../editor/SettledBills';
import type { StaffItem } from '../editor/StaffItem';
import { PayTypes } from '../PayTypes';
import type { CustomPayModel, PayItem } from '../payment/payItems';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { isSentByHand } from '../refund/refundAccounts';
import { type EraseModeName, eraseMoney, isTyped } from '../sale/eraseMoney';
import { mostOffSale } from '../sale/mostChange';
import { NO_SCORE } from '../sale/ScorePayment';
import { onCheckCustomerEnableHandler, takeScannedCard } from '../sale/screen/chooseCustomer';
import { hasEnded } from '../saveRefusals';
import { isSaleBill } from './isSaleBill';
import { MeantPress } from './MeantPress';
import { OrderPayingStore } from './OrderPayingStore';
import type { PayingStore } from './PayingStore';
import { PaymentQuestions } from './PaymentQuestions';
import { PurchasePayingStore } from './PurchasePayingStore';
import { SalePayingStore } from './SalePayingStore';
import { askToSaveAgain } from './settle/askToSaveAgain';
import { type PaidOff, type SettledBill, settleBill, settleSavedBill } from './settle/settleBill';
import type { UsedVoucher } from './vouchers/VerifyCouponsStore';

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

  /** Takes back what this press has let off. */
  private openRestAgain?: () => void = undefined;

  /** Its page is still there. */
  isOpen = true;
  /** Leaves the page that shows the payment for the bill beneath. */
  goBack: () => void = () => undefined;
  private readonly press = new MeantPress(() => this.payment);
  private readonly questions = new PaymentQuestions(this);
  private stopWatching: (() => void)[] = [];
  private readonly limits = new NewestAnswer();

  constructor(
    private readonly paid: PaidBill,
    /** Asks the page that shows the payment. */
    public isFocused: () => boolean,
  ) {
    this.bill = paid.store;
    this.payingStore = payingStoreOf(paid.store, paid.type);
    makeAutoObservable<
      this,
      'paid' | 'press' | 'questions' | 'stopWatching' | 'limits' | 'openRestAgain'
    >(this, {
      settled: false,
      bill: false,
      payingStore: false,
      paid: false,
      isFocused: false,
      isOpen: false,
      goBack: false,
      isBusy: false,
      openRestAgain: false,
      hasWipedRest: false,
      press: false,
      questions: false,
      stopWatching: false,
      limits: false,
    });
  }

  get kind() {
    return billKind(this.paid.type);
  }

  get isSold() {
    return Boolean(this.kind.isSold);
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
    const dropPaid = () => this.isBusy || this.questions.dropPaidDebts(bill).catch(() => undefined);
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
    this.bill.payNothing();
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
    this.bill.accounts.setAmount(account, amount);
  }

  /** What is typed next is all that is paid there. */
  tapAmount({ account }: PayItem) {
    this.bill.accounts.touch(account.id);
  }

  /** The accounts that cover all that was paid too much. */
  get ample() {
    const { bill, payingStore } = this;
    // What a customer paid for goods that his bill no longer has may stay with the shop.
    const isOther = bill.isReturn || (bill.type === 'edit' && bill.customer);
    if (!this.isSold || isOther || payingStore.owe >= 0) return [];
    return bill.accounts.filled.filter(({ value }) => value >= -payingStore.owe);
  }

  /** The notes out of which change is given. */
  get ampleCash() {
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
    const changes = bill.accounts.changes.map(({ value }) => Math.abs(value));
    const moved = minus(plus(0, ...changes), change);
    if (moved > Math.abs(money)) return 0;
    return money < 0 ? minus(0, moved) : money;
  }

  /** Of what goes back, so much reaches the customer only once somebody sends it to him. */
  private get moneyToSend() {
    const { bill, handedOver, isSold } = this;
    if (!isSold || !handedOver) return 0;
    const sent = bill.accounts.changes.filter(({ account }) =>
      isSentByHand({ typeId: PayTypes[account.chanId] }),
    );
    return times(plus(0, ...sent.map(({ value }) => value)), bill.isReturn ? 1 : -1);
  }

  /** Only what is due stays in the drawer. */
  keepCashDue() {
    const { ampleCash, change, bill } = this;
    if (!ampleCash) return;
    const { accounts } = bill;
    const told = accounts.change;
    this.setAmount(ampleCash, minus(ampleCash.value, change));
    accounts.change = plus(told, change);
  }

  /**
   * What notes pay beside the amounts that are entered, and what the customer's own money pays without a word. The rest of
   * an order comes with its goods.
   */
  get openForCash() {
    const { owe, openRest } = this.payingStore;
    return this.bill.isOrder ? 0 : Math.max(0, minus(owe, openRest));
  }

  /**
   * The notes that were counted pay what is open, or their change goes back. Tells whether the page still says what it
   * said then, and needn't ask whether the customer's own money pays beside them.
   */
  takeCash(item: PayItem) {
    const { openForCash, change, bill } = this;
    if (!openForCash && !change) return !bill.accounts.fromPurse;
    if (this.press.isOutdated()) return false;
    if (change) this.keepCashDue();
    else this.setAmount(item, plus(bill.accounts.amountOn(item.account), openForCash));
    this.beginPress();
    return !bill.accounts.fromPurse;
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

  /** Somebody, or the shop, wants stored money to pay. Otherwise it pays only what is left open. */
  isSaid({ type }: CustomPayModel) {
    return isSaleBill(this.bill) && this.bill.storedPayment.isOn(type);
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
    this.bill.typeOtherCost(NumberUtl.toFixed(typed, stores.commonStore.priceScale));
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
    const { bill } = this;
    const due = plus(bill.totalMoney, bill.favorMoney);
    const refusal = this.refusedOff(money);
    if (refusal || money <= due) return refusal;
    return t('enter_value_less_than_num', { num: moneyText(due) });
  }

  /** Why this user may not let so much off, if he may not. */
  private refusedOff(money: number) {
    const { wipeZeroLimit = 0, bill } = this;
    const most = isSaleBill(bill) ? mostOffSale(wipeZeroLimit, bill) : Number.POSITIVE_INFINITY;
    return money > most ? t('wipeZeroAtMost', { num: moneyText(most) }) : undefined;
  }

  /** What pays beside a typed amount, though nobody has said so: her own money, or the usual account. */
  get besideTyped() {
    const { fromPurse, besidePurse, filled } = this.bill.accounts;
    if (fromPurse) return { name: t('payFromCredit'), money: fromPurse };
    return besidePurse ? { name: filled[0].account.name, money: besidePurse } : undefined;
  }

  /**
   * What is let off a sale so that nobody gives more than was typed: whoever pays says whether it is, or comes by itself, or
   * is owed. An older debt that is due, too, is paid whole, where the goods cost more than is let off. An order's rest comes
   * with its goods.
   */
  private get openToWipe() {
    const { bill, payingStore, stage, besideTyped } = this;
    const { openOfBill, openRest, takenMoney, owe, dueMoney, repaid } = payingStore;
    const isSold = isSaleBill(bill) && !bill.isReturn && !bill.isOrder;
    if (!isSold || stage !== 'ready' || !this.mayWipeZero || this.needsColleague) return 0;
    const beside = besideTyped?.money ?? 0;
    const isPart = minus(plus(takenMoney, openRest), beside) > 0;
    const open = minus(repaid && owe < dueMoney ? owe : openOfBill, openRest);
    return isPart ? bill.scorePayment.offWith(Math.max(0, plus(open, beside))) : 0;
  }

  /** The same as it is offered: only what the user may let off. */
  get restToWipe() {
    const { bill, openToWipe } = this;
    return this.refusedOff(plus(bill.favorMoney, openToWipe)) ? 0 : openToWipe;
  }

  /** "Three hundred will do." Tells whether that may be. Where points pay most of it, more goes than was due. */
  wipeRest() {
    const { bill, openToWipe } = this;
    if (!isSaleBill(bill)) return false;
    const { favor, favorMoney, scorePayment } = bill;
    const money = plus(favorMoney, openToWipe);
    const refusal = this.refusedOff(money);
    if (refusal) {
      AppAlert.alert(t('hint'), refusal);
      return false;
    }
    const { isTyped: wasTyped, erasure } = favor;
    const { paid } = scorePayment;
    const points = scorePayment.paidBeside(openToWipe);
    this.openRestAgain = action(() => {
      this.changeFavorMoney(String(favorMoney));
      Object.assign(favor, { isTyped: wasTyped, erasure });
      scorePayment.pay(paid);
    });
    this.changeFavorMoney(String(money));
    scorePayment.pay(points);
    return true;
  }

  /** The press has let something off, and may have been meant for the button beside it. */
  get hasWipedRest() {
    return Boolean(this.openRestAgain);
  }

  /** "Sixty will do." Says why that isn't possible, if so. */
  takeOnly(money: number): string | undefined {
    return money > 0 ? this.eraseMoney('eraseTo', money) : t('hintInputAmount');
  }

  /** Lets the end of what is asked for go: a deposit came before. Says why it can't, if so. */
  eraseMoney(mode: EraseModeName, typed = 0): string | undefined {
    const { bill } = this;
    const { askedMoney } = bill;
    const money = eraseMoney(mode, askedMoney, typed);
    if (money < 0) return t('enter_value_less_than_num', { num: moneyText(askedMoney) });
    // Nothing is let off an older debt.
    const { repaid } = this.payingStore;
    if (mode !== 'eraseCustom' && money > minus(askedMoney, repaid)) {
      return t('enterAtLeast', { num: moneyText(repaid) });
    }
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
    this.bill.typeFavorMoney(NumberUtl.toFixed(typed, stores.commonStore.priceScale));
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
    bill.scorePayment.pay(NO_SCORE);
    bill.scorePayment.fit();
    bill.buyer.repayDebt(false);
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

  get mayGiveBack() {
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

  /**
   * Gives the saved bill, or nothing when it wasn't saved and the cashier knows why. The press says whether what is open is
   * let off.
   */
  async onPayingConfirm(letsRestOff = false) {
    if (this.isBusy || (this.stage !== 'ready' && this.stage !== 'unclear')) return undefined;
    if (this.press.isOutdated()) return undefined;
    const { doubtOfSum: message } = this.questions;
    if (letsRestOff && !this.wipeRest()) return undefined;
    this.isBusy = true;
    const buyer = isSaleBill(this.bill) ? this.bill.buyer : undefined;
    const spared = buyer?.sparedMoney ?? 0;
    // An open sale follows its offers and its customer's terms, behind a question too.
    const price = () => isSaleBill(this.bill) && this.bill.billPageTotalMoney;
    const asked = price();
    try {
      if (message && !(await asyncConfirmAlert({ message, showCancelBtn: true }))) return undefined;
      if (!(await this.questions.mayBeSaved())) return undefined;
      if (price() !== asked) {
        Toast.show(t('paymentChanged'));
        return undefined;
      }
      const { moneyToSend: money } = this;
      const paid = await this.payOff();
      if (paid && money > 0)
        AppAlert.alert(t('hint'), t('sendMoneyBack', { money: moneyText(money) }));
      return paid;
    } finally {
      if (this.stage !== 'unclear') this.bill.accounts.release();
      // What was to pay the rest of a refused bill isn't said for another way to pay it.
      if (this.stage === 'ready') buyer?.spareDeposit(Math.max(spared, buyer.sparedMoney));
      // What a press lets off is open again where the bill wasn't saved.
      if (this.stage === 'ready') this.openRestAgain?.();
      if (this.stage !== 'unclear') this.openRestAgain = undefined;
      this.isBusy = false;
    }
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
