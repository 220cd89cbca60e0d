import type { TextKey } from '../../core/texts/i18n';

/** The goods of a shop by how they sell. */
export const LabelMode = {
  Hot: 'Hot',
  Popular: 'popular',
  Regular: 'regular',
  Unsalable: 'Unsalable',
} as const;

export type LabelMode = (typeof LabelMode)[keyof typeof LabelMode];

export const tagNames = {
  [LabelMode.Hot]: 'hotStyle',
  [LabelMode.Popular]: 'popularStyle',
  [LabelMode.Regular]: 'normalStyle',
  [LabelMode.Unsalable]: 'unsalableStyle',
} satisfies Record<LabelMode, TextKey>;

/** By what the goods that sell are ordered: the fields of their rows. */
export const OrderMode = {
  by7DaysSales: 'day7salesNum',
  by30DaysSales: 'day30salesNum',
  byReplenishNum: 'replenishNum',
  bySaleDays: 'marketDays',
} as const;

export type OrderMode = (typeof OrderMode)[keyof typeof OrderMode];
