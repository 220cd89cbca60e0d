import { type AlertButton, AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { isLetOffMeant } from '../../components/popup/confirmDeepDiscount';
import { withLoading } from '../../components/popup/withLoading';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { saidOf } from '../../core/texts/punctuation';
import { staysOnBalance } from '../editor/payTexts';
import { isHis, openThen } from '../payment/openThen';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import type { SaleEditorStore } from '../sale/SaleEditorStore';
import type { BillPayingScreenStore } from './BillPayingScreenStore';
import { askWhereMoneyGoes } from './change/askWhereMoneyGoes';
import { isSaleBill } from './isSaleBill';
import { leftByTyped } from './leftByTyped';
import { renewDebts } from './writeOff/renewDebts';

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

/** What is asked or refused before a payment is saved. */
export class PaymentQuestions {
  constructor(private readonly page: BillPayingScreenStore) {}

  private get bill() {
    return this.page.bill;
  }

  /** Whether all is as it is meant. */
  async mayBeSaved(): Promise<boolean> {
    const { page, bill } = this;
    if (isSaleBill(bill) && (await withLoading(() => this.dropPaidDebts(bill)))) return false;
    if (bill.isEmpty) return this.refuse(t('goodsNotNull'), this.wayBack);
    if (isSaleBill(bill) && !(await this.isFavorMeant(bill))) return false;
    if (isSaleBill(bill) && !(await this.areVouchersMeant(bill))) return false;
    const { unplaced, stoppedNote } = bill.accounts;
    if (unplaced) return this.refuse(stoppedNote ?? ScanPayGuard.SCAN_PAY_UNALLOCATED);
    if (isSaleBill(bill) && !(await this.isDepositMeant(bill))) return false;
    if (page.change && !(await this.giveChange())) return false;
    return (await this.mayStayOpen()) && this.isMeant();
  }

  /**
   * A deposit that is typed as what the sale costs lets the rest off. Who haggles without a name leaves none, but a digit of
   * his price may be missing.
   */
  private isFavorMeant(bill: SaleEditorStore) {
    const { favor, favorMoney, customer, isReturn, type, originData } = bill;
    const former = (type === 'edit' && originData?.main.favorMoney) || 0;
    const isNew = favor.isTyped && favorMoney > former;
    // Coupons, points and goods that come back may have paid most of it.
    const price = Math.max(bill.noReturnSalesMoney, plus(bill.totalMoney, favorMoney));
    const typed = customer ? 2 : 1.25;
    const part = this.page.hasWipedRest ? 3 : typed;
    return isReturn || !isNew || isLetOffMeant(favorMoney, price, part);
  }

  /** Vouchers that are worth more than the sale costs are used up with it. */
  private async areVouchersMeant({ vouchers }: SaleEditorStore) {
    const { money, worth } = vouchers;
    if (money >= worth) return true;
    const message = t(
      'The amount x yuan is less than the amount y yuan of the Douyin voucher deduction, determine the write-off?',
      { a: money, b: worth, curMoneyUnit: stores.commonStore.curMoneyUnit },
    );
    return asyncConfirmAlert({ title: t('reminder'), message, showCancelBtn: true });
  }

  /** What is paid too much or too little has to be somebody's, in a shop that keeps balances. */
  private mayStayOpen(): boolean | Promise<boolean> {
    const { page, bill } = this;
    const { owe, openOfBill } = page.payingStore;
    // The same debt would only stand on another bill.
    const isOnlyDebt = isSaleBill(bill) && bill.settlesOnly && owe === -bill.verifySaleInfo.balance;
    if (isOnlyDebt && owe > 0) return this.refuse(t('enterAmountFirst'));
    // Who repays a part of an older debt still owes the rest of it.
    if (owe > 0 && openOfBill <= 0) return true;
    const { isPaidInFull } = page.kind;
    const mustBeEven = isPaidInFull && !bill.isOrder && !stores.commonStore.keepsBalances;
    // What a customer has paid later of a changed sale can't go back with it.
    const isBound = owe < 0 && bill.totalSum <= 0;
    if (mustBeEven && owe !== 0 && !isBound && !this.wasAsUneven) {
      const words = UNEVEN[bill.isReturn ? 'givenBack' : 'paid'][owe < 0 ? 'more' : 'less'];
      return this.askForEven(t(words[0]), t(words[1]));
    }
    if (!bill.customer && owe !== 0) {
      const party = t(page.kind.party ?? 'customer');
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
    const { bill, page } = this;
    const { type, originData, customer, isReturn } = bill;
    if (type !== 'edit' || customer?.id !== originData?.main.compId) return false;
    const { owe } = page.payingStore;
    const before = isReturn ? -plus(openThen(bill), bill.endedDebt) : this.openBefore;
    return owe * before > 0 && Math.abs(owe) <= Math.abs(before);
  }

  /**
   * Who adds goods to a paid sale may have typed only what comes for them, and presses what lets off or owes the rest.
   */
  get doubtOfSum() {
    const { bill, page } = this;
    const { dueMoney, repaid, paidBefore, takenMoney } = page.payingStore;
    const due = plus(dueMoney, repaid);
    const left = leftByTyped(page);
    const isLeftNow = !bill.isReturn && takenMoney >= 0 && left > Math.max(0, this.openBefore);
    if (!isLeftNow || paidBefore <= 0 || !bill.accounts.hasTyped(minus(due, paidBefore)))
      return undefined;
    const [all, before] = [minus(due, left), paidBefore].map((money) => moneyText(money));
    return t('paysOnlyInAll', { all, before });
  }

  private async isMeant() {
    const { doubt: message, newCredit, bill } = this;
    const { payingStore, mayGiveBack } = this.page;
    const { accounts } = bill;
    const back = Math.min(newCredit, accounts.total);
    if (back > 0 && mayGiveBack) {
      const answer = await askWhereMoneyGoes({
        money: newCredit,
        name: bill.customer?.name,
        debt: payingStore.debtBesides,
        question: 'paidMoreThanDue',
        note: this.formerDebt,
        giveBack: payingStore.backButton(back, accounts.waysBack(back)),
      });
      if (answer === 'given') accounts.giveBack(back);
      return Boolean(answer);
    }
    return !message || asyncConfirmAlert({ message, showCancelBtn: true });
  }

  /** What a changed sale had repaid for its former customer: he owes that again. */
  private get formerDebt() {
    const { originData } = this.bill;
    const { offDebtMoney, compName } = originData?.main ?? {};
    if (isHis(this.bill) || !offDebtMoney) return undefined;
    return saidOf([seenCustomer(compName)], `${t('scanStillOwed')} ${moneyText(offDebtMoney)}`);
  }

  /**
   * Who pays beside his deposit has that money back, or leaves the deposit to other goods. What nobody pays now, the deposit
   * does. Tells whether the payment goes on.
   */
  private async isDepositMeant(bill: SaleEditorStore) {
    const { page } = this;
    const { owe, openRest, dueMoney } = page.payingStore;
    const { customer, coveredMoney, isDelivery, totalMoney, totalSum, buyer } = bill;
    if (!isDelivery || !customer) return true;
    const unpaid = minus(owe, openRest);
    if (unpaid > 0) buyer.spareDeposit(Math.max(0, minus(buyer.sparedMoney, unpaid)));
    const isPlainChange = page.change && dueMoney > 0 && totalSum < totalMoney;
    if (coveredMoney <= 0 || owe >= 0 || isPlainChange) return true;
    const answer = await askWhereMoneyGoes({
      money: -owe,
      question: 'paidBesideDeposit',
      keep: t('spareDeposit'),
      giveBack: page.change ? `${t('giveChange')} ${moneyText(page.change)}` : undefined,
    });
    if (answer === 'given') page.keepCashDue();
    if (answer === 'kept')
      buyer.spareDeposit(plus(buyer.sparedMoney, Math.min(-owe, coveredMoney)));
    return Boolean(answer);
  }

  /** A customer may leave it with the shop, if that keeps balances. Tells whether the payment goes on. */
  private async giveChange() {
    const { page } = this;
    const { bill, change, payingStore } = page;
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
    if (answer === 'given') page.keepCashDue();
    return Boolean(answer);
  }

  /** What a customer gets that nobody may have meant him to get. */
  private get doubt() {
    const { bill, newCredit, refundRest, page } = this;
    const { owe, takenMoney, paidBefore } = page.payingStore;
    // Who pays more of it now may have typed only that.
    const isPartPaid = bill.type === 'edit' && bill.accounts.total > 0 && owe > 0;
    if (isPartPaid && !bill.isReturn && takenMoney < 0) {
      const [open, back, before] = [owe, -takenMoney, paidBefore].map((money) => moneyText(money));
      return t('refundsWhatIsOwed', { open, back, before });
    }
    if (bill.isReturn && bill.balance > 0 && !this.wasAsUneven)
      return t('returnMoneyGreatGoodsMoney');
    const money = newCredit || refundRest;
    if (!money) return undefined;
    return t(newCredit ? 'restBecomesCredit' : 'refundRestBecomesCredit', {
      money: moneyText(money),
      name: bill.customer?.name ?? '',
    });
  }

  /** What stays on the customer's balance of a refund. Where he gets nothing now, the button has said so. */
  private get refundRest() {
    const { bill, payingStore, handedOver } = this.page;
    if (!bill.isReturn || !handedOver || !staysOnBalance(bill)) return 0;
    return Math.max(0, plus(payingStore.owe, bill.otherDebt));
  }

  /** What was paid for goods that a changed bill no longer has. */
  private get newCredit() {
    const { type, isReturn } = this.bill;
    if (type !== 'edit' || isReturn) return 0;
    return Math.max(0, minus(Math.min(0, this.openBefore), this.page.payingStore.owe));
  }

  /** What the changed sale had left open; what it took too much was no credit as far as it repays older debts. */
  private get openBefore() {
    const open = openThen(this.bill);
    return open < 0 ? Math.min(0, plus(open, this.page.payingStore.repaid)) : open;
  }

  /** A debt that the customer has paid elsewhere by now isn't taken a second time. Tells whether he had any. */
  async dropPaidDebts(bill: SaleEditorStore) {
    const money = await renewDebts(bill);
    if (money > 0) this.refuse(t('debtPaidMeanwhile', { money: moneyText(money) }));
    return money > 0;
  }

  private refuse(message: string, way: AlertButton = {}) {
    AppAlert.alert(t('hint'), message, [way]);
    return false;
  }

  /** What is missing is chosen on the bill. */
  private get wayBack(): AlertButton {
    return { text: t('businessPromptBackToEdit'), onPress: () => this.page.goBack() };
  }

  /** Makes the payment even with one tap, and tells whether it did. */
  private get evenButton() {
    const { page, bill } = this;
    const { restToWipe, ample, payingStore } = page;
    const { owe, takenMoney } = payingStore;
    if (restToWipe) {
      const wipe = () => page.wipeRest() && isSaleBill(bill) && this.isFavorMeant(bill);
      return { text: `${t('letOff')} ${moneyText(restToWipe)}`, run: wipe };
    }
    const [item] = ample;
    if (!item || bill.type === 'edit') return undefined;
    return {
      text: `${t('confirmPayment')} ${moneyText(plus(takenMoney, owe))}`,
      run: () => {
        page.setAmount(item, plus(item.value, owe));
        return true;
      },
    };
  }

  /** Says why the payment has to be even. Tells whether it goes on, because it was made so right there. */
  private askForEven(message: string, title: string, otherwise: AlertButton = {}) {
    const { evenButton } = this;
    if (!evenButton) {
      // The amount may be put right here, too.
      const stay = otherwise.text ? [{ text: t('cancel') }] : [];
      AppAlert.alert(title, message, [...stay, otherwise]);
      return false;
    }
    return new Promise<boolean>((resolve) => {
      const leave = () => {
        resolve(false);
        // Nobody leaves the page before the press has ended.
        setTimeout(() => otherwise.onPress?.());
      };
      const back = { text: otherwise.text ?? t('cancel'), onPress: leave };
      const even = { text: evenButton.text, onPress: () => resolve(evenButton.run()) };
      // Whoever could have let it off has just said that it is owed.
      const buttons = this.page.restToWipe ? [even, back] : [back, even];
      AppAlert.alert(title, message, buttons, { onSuppressed: () => resolve(false) });
    });
  }
}
