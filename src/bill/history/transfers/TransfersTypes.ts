/** From which side a shop looks at transfers; the server counts alike. */
export const TransfersTypes = { OUT: 1, IN: 2 } as const;

export type TransfersTypes = (typeof TransfersTypes)[keyof typeof TransfersTypes];
