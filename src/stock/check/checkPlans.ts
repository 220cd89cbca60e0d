import type { TextKey } from '../../core/texts/i18n';

/** What a plan takes in; the server counts alike. */
export const CheckPlanOptions = {
  byAll: 0,
  byClass: 1,
  byBrand: 2,
  byProvider: 3,
  byMix: 4,
  byDressCode: 5,
  bySeason: 6,
} as const;

export type CheckType = (typeof CheckPlanOptions)[keyof typeof CheckPlanOptions];

const NAMES: Record<CheckType, TextKey> = {
  0: 'allCheckTitle',
  1: 'byCategory',
  2: 'countByBrand',
  3: 'byManufacturer',
  4: 'byCombination',
  5: 'partialCheck',
  6: 'bySeason',
};

export const checkTypeName = (checkType: unknown): TextKey =>
  NAMES[checkType as CheckType] ?? NAMES[0];

export const PlanState = { open: 1, processed: 2, cancelled: -1 } as const;

const STATE_NAMES: Record<number, TextKey> = {
  [PlanState.open]: 'notProcessed',
  [PlanState.processed]: 'processed',
  [PlanState.cancelled]: 'cancelled',
};

/** The server may know further states. */
export const planStateName = (flag: number): TextKey => STATE_NAMES[flag] ?? 'unknownState';

/** The lists that narrow a plan, by the field of the goods that has to be on them. */
export interface CheckScope {
  suppIds: string[];
  classIds: string[];
  brandIds: string[];
  seasonIds: string[];
}

export const scopeOfPlan = (plan: Partial<CheckPlan>): CheckScope => ({
  suppIds: (plan.spuSuppIds ?? []).map(String),
  classIds: (plan.spuClassIds ?? []).map(String),
  brandIds: (plan.spuBrandIds ?? []).map(String),
  seasonIds: (plan.spuSeasonIds ?? []).map(String),
});

export interface CheckPlan {
  id: number;
  ver?: number;
  billNo: string;
  checkType: number;
  flag: number;
  shopId: number;
  proDate: string;
  /** 1 for a plan with differences, 2 for one without; untold where stock is hidden. */
  hasDiff?: number;
  diffNum?: number;
  createdBy: number;
  createdDate?: string;
  spuClassIds: string[];
  spuBrandIds: string[];
  spuSuppIds: string[];
  spuSeasonIds: string[];
  /** Goods that it began with, and that have left its lists since. */
  movedSpuIds?: number[];
  /** Pieces of its goods that nobody counts. */
  leftOut?: { seasonalNum: number; stoppedNum: number };
  matchedTokens?: string[];
  vxCaption?: Record<string, string>;
}

export interface CheckBill {
  id: number;
  ver: number;
  billNo: string;
  planId: number;
  shopId: number;
  deliver: number;
  rem: string;
  totalNum: number;
  proDate: string;
  createdDate: string;
  /** -1 for one that somebody else has deleted. */
  flag?: number;
  createdBy?: number;
  /** Who has changed it last, be it the one who counted. */
  changedBy?: number;
  /** How many of its lines have no say any more. */
  overtakenNum?: number;
  profitLose?: number;
  vxCaption?: Record<string, string>;
}

/** One counted colour and size; without the stock where that is hidden. */
export interface CheckedLine {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  dresCode: string;
  dresName: string;
  docId: string;
  commitNum: number;
  stockNum?: number;
  diffNum?: number;
  rem: string;
  /** Who has corrected the stock since, or counted it anew for another plan. */
  overtaken?: { by: string; planNo?: string };
  /** Pieces came or went since, and the count holds. */
  hasMoved?: boolean;
  vxCaption?: Record<string, string>;
}

/** What one person counted, whole. */
export interface LoadedCheck extends CheckBill {
  flag: number;
  billDetails: CheckedLine[];
}
