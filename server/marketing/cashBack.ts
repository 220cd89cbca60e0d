import type { SaleFormLine } from '../../src/bill/saleForm';
import { divide, minus, plus, times } from '../../src/core/numbers/DecimalMath';
import { shareOf } from '../../src/core/numbers/shareOf';
import type { Fields } from '../core/forms/form';
import { priceScale, toPrice } from '../core/params';
import type { Session } from '../core/people/session';
import { type Rec, records } from '../core/records/record';
import { say } from '../core/texts/say';
import { covers } from './promotions';

/** How a rule works out the money: a percentage of the bill, or an amount for every step. */
const BY_LADDER = 32;

export interface GiftStep {
  from: number;
  value: number;
  score: number;
}

/** The steps of a rule, from the lowest. */
export const stepsOf = ({ execVal }: Pick<Rec<'cashBackRule'>, 'execVal'>): GiftStep[] =>
  ((execVal?.execOther ?? []) as Fields<'num' | 'value' | 'score'>[])
    .map(({ num, value, score }) => ({
      from: Number(num),
      value: Number(value) || 0,
      score: Number(score) || 0,
    }))
    .sort((a, b) => a.from - b.from);

const isLadder = ({ execVal }: Pick<Rec<'cashBackRule'>, 'execVal'>) =>
  Number(execVal.execType) === BY_LADDER;

/** What a step of a rule gives on so much money. */
export const giftOf = (
  { value }: GiftStep,
  base: number,
  rule: Pick<Rec<'cashBackRule'>, 'execVal' | 'roundMode'>,
  session: Session,
) =>
  isLadder(rule)
    ? toPrice(value, session)
    : shareOf(base, value, rule.roundMode, priceScale(session));

interface Paid {
  /** Without the debts that are settled with it: these brought their cash back when they were made. */
  due: number;
  /** What gift money paid of it. */
  giftPaid: number;
}

type Sold = Pick<SaleFormLine, 'tenantSpuId' | 'money'>;

interface Sale extends Paid {
  details: readonly Sold[];
}

/** The shop's rule, in force or not; without one of its own that which acts here by another shop's will. */
export function cashBackRule(session: Session): Rec<'cashBackRule'> | undefined {
  const rules = records('cashBackRule', {}, session);
  return (
    rules.findLast(({ shopId }) => shopId === session.shopId) ??
    rules.findLast(({ flag, shopIds }) => flag === 1 && String(shopIds) === '-1')
  );
}

export const ruleInForce = (session: Session) => {
  const rule = cashBackRule(session);
  return rule?.flag === 1 ? rule : undefined;
};

const moneyOf = (lines: readonly Sold[]) => plus(0, ...lines.map(({ money }) => Number(money)));

/** What a sale keeps of the rule of its day, so that it brings its cash by that whenever it is paid. */
export interface CashTerms {
  execVal: Rec<'cashBackRule'>['execVal'];
  roundMode: number;
  includeGiftPay: number;
  /** The money of its goods, and of those that the rule takes in. */
  goods: number;
  covered: number;
  /** The styles of these, where it takes in only some; older sales don't say them. */
  styles?: number[];
}

/** Which of some goods a rule takes in. */
export function coveredOf(details: readonly Sold[], isCovered: (line: Sold) => boolean) {
  const covered = details.filter(isCovered);
  const isAll = covered.length === details.length;
  return {
    goods: moneyOf(details),
    covered: moneyOf(covered),
    styles: isAll ? undefined : covered.map(({ tenantSpuId }) => Number(tenantSpuId)),
  };
}

export function cashTerms(
  rule: Rec<'cashBackRule'>,
  details: readonly Sold[],
  session: Session,
): CashTerms {
  const { execVal, roundMode, includeGiftPay } = rule;
  const covered = coveredOf(details, ({ tenantSpuId }) => covers(rule, tenantSpuId, session));
  return { execVal, roundMode, includeGiftPay, ...covered };
}

/** The money on which cash is given back: what was paid for the goods that the rule takes in. */
function baseOf(
  { includeGiftPay, goods, covered }: CashTerms,
  { due, giftPaid }: Paid,
  session: Session,
) {
  const paid = minus(due, includeGiftPay === 1 ? 0 : giftPaid);
  return toPrice(covered >= goods ? paid : divide(times(paid, covered), goods), session);
}

/** What so much money brings by the terms of its sale. */
export function cashFor(terms: CashTerms, paid: Paid, session: Session) {
  const base = baseOf(terms, paid, session);
  const step = paid.due > 0 ? stepsOf(terms).findLast(({ from }) => from <= base) : undefined;
  return { base, step, money: step ? giftOf(step, base, terms, session) : 0 };
}

/** What a sale gives back as gift money, and how that comes about; nothing where no rule holds. */
export function cashBackOf(sale: Sale, session: Session, rule = ruleInForce(session)) {
  if (!rule || sale.due <= 0) return;
  const terms = cashTerms(rule, sale.details, session);
  const { base, step, money } = cashFor(terms, sale, session);
  const start = `可返现金额：¥${base}`;
  if (!step) return { money, steps: [start, `满¥${stepsOf(rule)[0]?.from}起返现`].map(say) };
  const how = isLadder(rule) ? `返¥${money}` : `返${step.value}%，返现¥${money}`;
  return { money, steps: [start, `满¥${step.from}${how}`].map(say) };
}
