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
  isGift: boolean;
  num: string;
  price: string;
  sum: string;
  matchedTokens: string[];
}

export interface LineDetail {
  key: string;
  title: string;
  value: string;
}
