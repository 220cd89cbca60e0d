import { runInAction } from 'mobx';
import { asFormer, type PaymentChoice, saidOf } from '../editor/PaymentChoice';
import { forAnother } from '../payment/paymentOf';
import type { SaleEditorStore } from './SaleEditorStore';

/** What somebody has said of a sale's payment: it stays when he goes back to the goods. */
export class ChosenPayment {
  /** The same while the payment page is closed. */
  left?: PaymentChoice = undefined;
  private isReady = false;

  constructor(private readonly bill: SaleEditorStore) {}

  get choice(): PaymentChoice | undefined {
    if (!this.isReady) return this.left;
    const { accounts, scorePayment, buyer, customer, isReturn } = this.bill;
    const { scoreDeductionMoney: money, scoreDeductionScore: score } = scorePayment;
    const { said } = accounts;
    return {
      said,
      ...asFormer(said, (way) => accounts.moneyOn(way)),
      isReturn,
      customer: customer?.id,
      points: { money, score },
      repaysDebt: buyer.repaysDebt,
    };
  }

  /** The payment page closes. */
  leave() {
    this.left = this.choice;
    this.isReady = false;
  }

  /** The payment page is open again. Another customer has neither the purse nor the points and debts of the former one. */
  takeUp() {
    const { left, bill } = this;
    const { sent, isReturn, customer, accounts, scorePayment, buyer, storedPayment } = bill;
    runInAction(() => {
      this.isReady = true;
      // What went out says itself how it was paid.
      if (sent) return;
      if (storedPayment.hasOtherBuyer) accounts.say(forAnother(accounts.said));
      // What a saved sale took for debts is paid with it in whichever way it is paid now.
      if (buyer.repaidThen) buyer.repaysDebt = true;
      if (left?.isReturn !== isReturn) return;
      const isHis = left.customer === customer?.id;
      const said = isHis ? saidOf(left) : forAnother(saidOf(left));
      if (isHis) {
        buyer.repaysDebt = left.repaysDebt;
        scorePayment.repeat(left.points);
        scorePayment.fit();
      }
      // What his former customer had paid of a changed sale counts no more.
      if (said.length && (isHis || bill.type !== 'edit')) accounts.say(said);
    });
  }
}
