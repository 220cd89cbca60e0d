/** Earlier bills that a sale settles. */
export interface SettledBills {
  /** Joined by ",". */
  billIds: string;
  /** What they leave together; below 0 the customer owes it. */
  balance: number;
  /** The newest of his open bills when they were chosen. */
  newestId?: number;
}
