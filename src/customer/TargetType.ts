/** The two kinds of parties that a shop deals with. */
export const TargetType = {
  customer: 'customer',
  supplier: 'supplier',
} as const;

export type TargetType = (typeof TargetType)[keyof typeof TargetType];
