/** How the shop limits what points may pay on one sale. */
export const RuleLimitType = { UNLIMITED: 0, RATE: 1, UpperLimit: 2 } as const;
