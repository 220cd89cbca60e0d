/** What a tier gives: a share of the recharge, or an amount. */
export const RechargeType = { Scale: 31, Fixed: 32 } as const;

export type RechargeType = (typeof RechargeType)[keyof typeof RechargeType];

/** How a share becomes whole money. */
export const RoundType = { ROUND_UP: '0', ROUND_DOWN: '1', ROUND_HALF_UP: '4' } as const;
