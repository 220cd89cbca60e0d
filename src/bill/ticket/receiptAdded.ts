/** The device event after which lists of receipts are out of date. */
export const RECEIPT_ADDED = 'receiptAdd';
