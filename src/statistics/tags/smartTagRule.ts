/** By what the next order is suggested. */
export enum ReplenishmentType {
  /** What will be sold in the next days, as far as it isn't there or on its way. */
  ByPlannedSales = 2,
  /** What lies below its lower warning bound is filled up. */
  BySkuWarning = 3,
}

/** When goods count as hot or popular, and how much of them is suggested for the next order. */
export interface SmartTagRule {
  /** Of the goods that sold, the best so many percent are hot. */
  hotRate: number;
  /** Those after them, up to so many percent, are popular. */
  popularRate: number;
  /** For how many days an order should last. */
  planDays: number;
  replenishmentRule: { type: ReplenishmentType };
}

export const standardRule: SmartTagRule = {
  ...{ hotRate: 20, popularRate: 50, planDays: 14 },
  replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
};

const isWhole = (value: number, least: number, most: number) =>
  Number.isInteger(value) && value >= least && value <= most;

/** The first number that can't be, if there is one. */
export function ruleFault({ hotRate, popularRate, planDays }: SmartTagRule) {
  if (!isWhole(hotRate, 1, 99)) return 'hotRateFault';
  if (!isWhole(popularRate, hotRate + 1, 100)) return 'popularRateFault';
  return isWhole(planDays, 1, 99) ? undefined : 'planDaysFault';
}
