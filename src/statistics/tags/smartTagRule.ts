/** By what the next order is suggested. */
export enum ReplenishmentType {
  /** What will be sold in the next days, as far as it isn't there or on its way. */
  ByPlannedSales = 2,
  /** What lies below its lower warning bound is filled up. */
  BySkuWarning = 3,
}

/** How much of goods below their lower warning bound is ordered. */
export const RefillBy = {
  /** Up to the upper bound, or to the lower one where there is no other. */
  Upper: 'upper',
  Lower: 'lower',
  /** As many pieces each time. */
  Num: 'num',
} as const;
export type RefillBy = (typeof RefillBy)[keyof typeof RefillBy];

export interface ReplenishmentRule {
  type: ReplenishmentType;
  /** Rules of before it could be chosen fill up to the upper bound. */
  refillBy?: RefillBy;
  refillNum?: number;
}

/** When goods count as hot or popular, and how much of them is suggested for the next order. */
export interface SmartTagRule {
  /** Of the goods that sold, the best so many percent are hot. */
  hotRate: number;
  /** Those after them, up to so many percent, are popular. */
  popularRate: number;
  /** For how many days an order should last. */
  planDays: number;
  replenishmentRule: ReplenishmentRule;
}

export const standardRule: SmartTagRule = {
  hotRate: 20,
  popularRate: 50,
  planDays: 14,
  replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
};

const isWhole = (value: number, least: number, most: number) =>
  Number.isInteger(value) && value >= least && value <= most;

export const isRefill = (num: number) => isWhole(num, 1, 9999);

/** The first number that can't be, if there is one. */
export function ruleFault({ hotRate, popularRate, planDays, replenishmentRule }: SmartTagRule) {
  const { refillBy, refillNum = 0 } = replenishmentRule;
  if (refillBy === RefillBy.Num && !isRefill(refillNum)) return 'refillNumFault';
  if (!isWhole(hotRate, 1, 99)) return 'hotRateFault';
  if (!isWhole(popularRate, hotRate + 1, 100)) return 'popularRateFault';
  return isWhole(planDays, 1, 99) ? undefined : 'planDaysFault';
}
