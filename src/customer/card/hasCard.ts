/** Whether somebody holds a member card: one that he took online, or one of plastic. */
export const hasCard = (holder?: { vipId?: number; cardNo?: string }) =>
  Boolean(Number(holder?.vipId) || holder?.cardNo);
