/** How the amounts of a sale are rounded: to whole units of money, or to the smallest coin where that is 0.05. */
export const RoundMode = { None: 0, Round: 1, Ceil: 2, Floor: 3, FiveCents: 4 } as const;

export type RoundMode = (typeof RoundMode)[keyof typeof RoundMode];
