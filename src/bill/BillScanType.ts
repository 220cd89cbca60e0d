/** What a scanned bill code stands for. */
export const BillScanType = { chainGoods: 1, chainTransfer: 2, transfer: 3 } as const;
