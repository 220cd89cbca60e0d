/** How the amounts of a sale are rounded: to whole units of money, or to the smallest coin where that is 0.05. */
export const RoundMode = { None: 0, Round: 1, Ceil: 2, Floor: 3, FiveCents: 4 } as const;

export type RoundMode = (typeof RoundMode)[keyof typeof RoundMode];

/** By which the parts of a sale are rounded that come back: without smaller coins none can be paid more exactly. */
export const coinMode = (modes: readonly RoundMode[]) =>
  modes.includes(RoundMode.FiveCents) ? RoundMode.FiveCents : RoundMode.None;
