/** The bank behind the shop's online collection. */
export const EPayBankType = { CITIC: 'CITIC', CMBC: 'CMBC' } as const;

/** How far the application for online collection has come. */
export const EPayApplyStatus = { WRITING: 1, APPLYING: 2, FAIL: 3 } as const;
