/** What the diary tells of a period, by the words with which the server's fields begin. */
type Section = 'sales' | 'cust' | 'goods' | 'profit';

export type DiaryField =
  | (
      | 'salesMoney'
      | 'salesNum'
      | 'billNum'
      | 'purchaseNum'
      | 'moneyPerBill'
      | 'numPerBill'
      | 'backMoney'
    )
  | ('addNum' | 'buyerNum' | 'oldBuyerNum' | 'rechargeMoney')
  | ('purNum' | 'purMoney' | 'stockNum' | 'stockMoney')
  | ('profit' | 'grossProfitMargin');

/** A figure beside that of the compared period; no share where nothing stood before. */
export interface Compared {
  current?: number;
  last?: number;
  linkRatio?: number | null;
}

/** The figures of one shop, or of all without a name. What somebody may not see is left out. */
export type DiaryEntry<Figure> = { shopName?: string } & { [field in DiaryField]?: Figure };

/** The figures of a period: of any days alone, otherwise beside those of another one. */
export type Diary = {
  /** What was sold, along the period. */
  salesMoneyTrendQuota?: Record<string, number>;
  lastDateArea?: { startDate: string; endDate: string };
} & { [section in Section as `${section}Quota`]?: DiaryEntry<Compared> } & {
  [section in Section as `${section}QuotaShops`]?: DiaryEntry<Compared>[];
} & { [section in Section as `${section}Diary`]?: DiaryEntry<number> } & {
  [section in Section as `${section}DiaryShops`]?: DiaryEntry<number>[];
};
