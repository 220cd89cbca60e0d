/** How the amounts of a sale are rounded: to whole units of money, or to the smallest coin that people still pay with. */
export const RoundMode = {
  None: 0,
  Round: 1,
  Ceil: 2,
  Floor: 3,
  FiveCents: 4,
  TenCents: 5,
} as const;

export type RoundMode = (typeof RoundMode)[keyof typeof RoundMode];

const COINS_PER_UNIT: Partial<Record<RoundMode, number>> = {
  [RoundMode.FiveCents]: 20,
  [RoundMode.TenCents]: 10,
};

/** How many of the smallest coin make a unit of money, where the shop rounds to it. */
export const coinsPerUnit = (mode: RoundMode = RoundMode.None) => COINS_PER_UNIT[mode];

/** By which the parts of a sale are rounded that come back: without smaller coins none can be paid more exactly. */
export const coinMode = (modes: readonly RoundMode[]) => modes.find(coinsPerUnit) ?? RoundMode.None;
