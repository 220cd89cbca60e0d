import type { LineMark } from '../../cells/LineMarks';

/** A line of a bill in a list of lines. */
export interface LineHistoryRow {
  key: string;
  docId?: string;
  name: string;
  sku: string;
  billNo: string;
  bizDate: string;
  comp: string;
  shop: string;
  /** What is special about it. */
  mark?: LineMark;
  /** "2 × 69.00 × 80% - 10.00": how the sum came about. */
  arithmetic: string;
  sum: string;
  matchedTokens: string[];
}

export interface LineDetail {
  key: string;
  title: string;
  value: string;
}
