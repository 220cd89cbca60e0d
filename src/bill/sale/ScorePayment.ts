import { makeAutoObservable, observableRef } from 'mobx';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { LoadedBill } from '../editor/LoadedBill';
import { isHis } from '../payment/openThen';
import { SCORE_GOODS } from './buildSaleForm';
import type { SaleEditorStore } from './SaleEditorStore';
import {
  affordableGrades,
  bestDeduction,
  deductionSteps,
  hasGrades,
  lackOfPoints,
  lastingDeduction,
  type ScoreGrade,
  scoreDeductionItemOf,
  upperMoneyLimit,
} from './scoreDeduction';

export const NO_SCORE: ScoreGrade = { money: 0, score: 0 };

function savedIn({ main, specials = [] }: LoadedBill): ScoreGrade {
  const saved = specials.find(({ matCode, matId }) => {
    const goods = stores.commonStore.specialGoods.find(({ id }) => id === matId);
    return (matCode ?? goods?.code) === SCORE_GOODS;
  });
  return saved?.money ? { money: Math.abs(saved.money), score: main.usedScore ?? 0 } : NO_SCORE;
}

/** What the customer pays of a sale with points. */
export class ScorePayment {
  paid = NO_SCORE;
  /** The most that points can pay. */
  optimalDeductionRule = NO_SCORE;

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill'>(this, {
      bill: false,
      paid: observableRef,
      optimalDeductionRule: observableRef,
    });
  }

  /** What points paid of a bill that is changed: it stays, whatever the rule is by now. */
  private get saved(): ScoreGrade {
    const { savedPayways, originData } = this.bill;
    return savedPayways && originData && isHis(this.bill) ? savedIn(originData) : NO_SCORE;
  }

  get savedMoney() {
    return this.saved.money;
  }

  begin() {
    this.paid = this.saved;
  }

  /** The points rule for this bill; nothing where points can't pay it. */
  get scoreDeductionItem() {
    const { customer, isOrder, isDelivery, isNoVerifyReturn, salesMoney, verifySaleInfo } =
      this.bill;
    const { useScore, businessParams, scoreDeductionRule } = stores.commonStore;
    const isOpen =
      useScore &&
      customer &&
      !isOrder &&
      !isDelivery &&
      !isNoVerifyReturn &&
      salesMoney !== 0 &&
      !verifySaleInfo.billIds;
    if (!isOpen) return undefined;
    return scoreDeductionItemOf({
      modeText: businessParams.sale_bill_score_mode,
      configText: businessParams.sale_bill_score_config,
      baseRule: scoreDeductionRule,
      allScore: Number(customer.score) || 0,
    });
  }

  /** The most that points could pay if the customer had enough. */
  get maxDeductionMoney() {
    const { bill } = this;
    if (bill.isNoVerifyReturn && bill.salesMoney === 0) return 0;
    const lines = plus(0, ...bill.detailItems.map((line) => line.roundMoney));
    const fee = bill.isNoVerifyReturn ? -bill.otherCost : bill.otherCost;
    const sum = plus(Math.abs(lines), fee);
    const left = Math.abs(minus(sum, bill.promotions.money, bill.verifyMoney));
    return bill.toPrice(minus(left, bill.favorMoney));
  }

  /** What keeps points from paying anything, where something does. */
  get lack() {
    const item = this.scoreDeductionItem;
    return item && lackOfPoints(item, this.maxDeductionMoney, stores.commonStore.priceScale);
  }

  getPerRuleDeductionNum() {
    const item = this.scoreDeductionItem;
    return item
      ? deductionSteps(item, this.maxDeductionMoney)
      : { perScore: 1, perMoney: 1, num: 0 };
  }

  /** Points pay what they paid of a saved bill. */
  takeUp(bill: LoadedBill) {
    this.paid = savedIn(bill);
  }

  pay(grade: ScoreGrade) {
    this.paid = grade.money > 0 ? grade : NO_SCORE;
  }

  /** What they still pay where so much more is let off. */
  paidBeside(money: number): ScoreGrade {
    const { scoreDeductionItem: item, paid, savedMoney } = this;
    const max = minus(this.maxDeductionMoney, money);
    if (!item || (paid.money === savedMoney && paid.money <= max)) return paid;
    return lastingDeduction(item, paid, max, stores.commonStore.priceScale);
  }

  /** So much is let off, so that `open` isn't due any more: of a lower price points and his own money may pay less. */
  offWith(open: number) {
    const { paid, bill } = this;
    let money = open;
    for (let last = -1; last !== money; ) {
      last = money;
      const lost = minus(paid.money, this.paidBeside(money).money);
      money = plus(open, lost, bill.storedPayment.lostWith(minus(money, lost)));
    }
    return money;
  }

  /** Fits the points to the bill as it is now. */
  fit() {
    const { scoreDeductionItem: item, maxDeductionMoney: max, paid } = this;
    const best = item ? bestDeduction(item, max, stores.commonStore.priceScale) : NO_SCORE;
    this.optimalDeductionRule = best;
    const staysPaid = paid.money === this.savedMoney && !this.bill.isNoVerifyReturn;
    if (!paid.money || (staysPaid && paid.money <= max)) return;
    if (!item || !best.money) {
      this.paid = NO_SCORE;
    } else if (hasGrades(item)) {
      const grades = affordableGrades(item, max);
      this.paid = grades.find(({ money }) => String(money) === String(paid.money)) ?? best;
    } else if (paid.money > Math.min(max, upperMoneyLimit(item, max))) {
      this.paid = NO_SCORE;
    } else if (paid.score > item.allScore) this.paid = best;
  }
}
