import { runInAction } from 'mobx';
import type { PaymentChoice } from '../editor/PaymentChoice';
import type { SaleEditorStore } from './SaleEditorStore';

/** What somebody has said of a sale's payment: it stays when he goes back to the goods. */
export class ChosenPayment {
  /** The same while the payment page is closed. */
  left?: PaymentChoice = undefined;
  private isReady = false;

  constructor(private readonly bill: SaleEditorStore) {}

  get choice(): PaymentChoice | undefined {
    if (!this.isReady) return this.left;
    const { accounts, storedPayment, scorePayment, buyer, customer, isReturn, totalMoney } =
      this.bill;
    const { scoreDeductionMoney: money, scoreDeductionScore: score } = scorePayment;
    return {
      isReturn,
      due: totalMoney,
      customer: customer?.id,
      accounts: accounts.choice,
      stored: storedPayment.choice,
      isAllStored: this.isAllStored,
      points: { money, score },
      repaysDebt: buyer.repaysDebt,
    };
  }

  /** The customer's own money is to pay all of it. */
  get isAllStored() {
    const { storedPayment, storedMoney, accounts } = this.bill;
    return storedPayment.choice.typed.length > 0 && storedMoney > 0 && !accounts.filled.length;
  }

  /** What that doesn't pay any more is open: nobody has given it in another way. */
  leaveRestOpen() {
    if (this.bill.restMoney > 0) this.bill.accounts.payNothing();
  }

  /** The payment page closes. */
  leave() {
    this.left = this.choice;
    this.isReady = false;
  }

  /**
   * The payment page is open again. Another customer has neither the purse nor the points and debts of the former one.
   * Gives what was due when somebody said how it is paid, if that stands again.
   */
  takeUp() {
    const { left, bill } = this;
    const { sent, isReturn, customer, accounts, scorePayment, storedPayment, buyer } = bill;
    return runInAction(() => {
      this.isReady = true;
      // What a saved sale took for debts is paid with it in whichever way it is paid now.
      if (!sent && buyer.repaidThen) buyer.repaysDebt = true;
      // What went out says itself how it was paid.
      if (!left || sent || left.isReturn !== isReturn) return undefined;
      const isHis = left.customer === customer?.id;
      if (isHis) {
        buyer.repaysDebt = left.repaysDebt;
        scorePayment.repeat(left.points);
        scorePayment.fit();
        storedPayment.choose(left.stored);
      }
      // What his former customer had paid of a changed sale counts no more.
      if (!isHis && bill.type === 'edit') return undefined;
      accounts.choose(left.accounts);
      if (isHis && left.isAllStored) this.leaveRestOpen();
      return left.due;
    });
  }
}
