/** How the amounts of a sale are rounded to whole units of money. */
export const RoundMode = { None: 0, Round: 1, Ceil: 2, Floor: 3 } as const;

export type RoundMode = (typeof RoundMode)[keyof typeof RoundMode];
