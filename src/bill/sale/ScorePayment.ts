import { makeAutoObservable, observableRef } from 'mobx';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import type { LoadedBill } from '../editor/LoadedBill';
import { SCORE_GOODS } from './buildSaleForm';
import type { SaleEditorStore } from './SaleEditorStore';
import {
  affordableGrades,
  bestDeduction,
  deductionSteps,
  hasGrades,
  lackOfPoints,
  type ScoreGrade,
  scoreDeductionItemOf,
  upperMoneyLimit,
} from './scoreDeduction';

const NO_SCORE: ScoreGrade = { money: 0, score: 0 };

/** What the customer pays of a sale with points. The paying screen begins with a new one. */
export class ScorePayment {
  enableScoreDeduction = false;
  scoreDeductionMoney = 0;
  scoreDeductionScore = 0;
  /** The most that points can pay. */
  optimalDeductionRule = NO_SCORE;
  /** What points paid before the bill was opened again: it stays, whatever the rule is by now. */
  savedMoney = 0;

  constructor(private readonly bill: SaleEditorStore) {
    makeAutoObservable<this, 'bill'>(this, { bill: false, optimalDeductionRule: observableRef });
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
  takeUp({ main, specials = [] }: LoadedBill) {
    const saved = specials.find(({ matCode, matId }) => {
      const goods = stores.commonStore.specialGoods.find(({ id }) => id === matId);
      return (matCode ?? goods?.code) === SCORE_GOODS;
    });
    const money = Math.abs(saved?.money ?? 0);
    this.savedMoney = money;
    this.scoreDeductionMoney = money;
    this.enableScoreDeduction = money > 0;
    this.scoreDeductionScore = money > 0 ? (main.usedScore ?? 0) : 0;
  }

  /** The sale went out so. */
  repeat({ money, score }: ScoreGrade) {
    this.enableScoreDeduction = money > 0;
    this.scoreDeductionMoney = money;
    this.scoreDeductionScore = score;
  }

  switchOff() {
    this.enableScoreDeduction = false;
    this.scoreDeductionMoney = 0;
    this.scoreDeductionScore = 0;
  }

  /** Fits the points to the bill as it is now. */
  fit() {
    const item = this.scoreDeductionItem;
    const max = this.maxDeductionMoney;
    const { scoreDeductionMoney } = this;
    const isSaved = this.bill.type === 'edit' && scoreDeductionMoney === this.savedMoney;
    const isKept = isSaved && scoreDeductionMoney > 0 && scoreDeductionMoney <= max;
    if (!item) {
      if (isKept) return;
      this.switchOff();
      this.optimalDeductionRule = NO_SCORE;
      return;
    }
    const best = bestDeduction(item, max, stores.commonStore.priceScale);
    this.optimalDeductionRule = best;
    if (isKept) return;
    if (!best.money) this.switchOff();
    if (!this.enableScoreDeduction) return;
    if (hasGrades(item)) {
      const chosen = affordableGrades(item, max).find(
        ({ money }) => String(money) === String(this.scoreDeductionMoney),
      );
      this.scoreDeductionMoney = (chosen ?? best).money;
      this.scoreDeductionScore = (chosen ?? best).score;
    } else if (this.scoreDeductionMoney > Math.min(max, upperMoneyLimit(item, max))) {
      this.switchOff();
    } else if (this.scoreDeductionScore > item.allScore) {
      this.scoreDeductionMoney = best.money;
      this.scoreDeductionScore = best.score;
    }
  }
}
