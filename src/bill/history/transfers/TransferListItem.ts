/** Goods on their way from one shop to another as the cells of lists show them. */
export interface TransferListItem {
  key: string;
  billNo: string;
  shopId: number;
  time: string;
  /** The shop that sends, and the one that gets the goods. */
  transfersOut: string;
  transfersIn: string;
  owner: string;
  isCancellation: boolean;
  /** The receiver had it, and has sent it back. */
  isRolledBack?: boolean;
  isTransfersIn: boolean;
  transfersNum: number;
  /** Stands in its place where the receiver has counted another number. */
  counted?: string;
  transfersSum: string;
  enableCancellation: boolean;
  matchedTokens: string[];
}
