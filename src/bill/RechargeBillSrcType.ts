/** Recharges that the server makes by itself. */
export const RechargeBillSrcType = { referralReward: 4, billedCash: 5 } as const;
