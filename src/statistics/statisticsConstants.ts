/** How a period was chosen. The server is told the value plus one. */
export enum DateChooseMode {
  day = 0,
  week = 1,
  month = 2,
  year = 3,
  /** Any days. */
  other = 4,
}

/** With what a period is compared. The server is told the value plus one. */
export enum CompareChooseMode {
  /** The period before. */
  chain = 0,
  /** The same one a year ago. */
  lastPeriod = 1,
}

/** The most slices of a pie, the last of which gathers the rest. */
export const CHART_MAX_NUM = 6;

/** The colours of a pie's slices; the last one is that of the rest. */
export const ChartColorParam: Record<number, string> = {
  0: '#fda30f',
  1: '#ffc760',
  2: '#abf07e',
  3: '#83dbff',
  4: '#ecebe3',
  5: '#6f9ef2',
};

/** By what goods and staff are ranked, in the order in which a ranking steps through them. */
export enum GoodStatisticsSaleOrderMode {
  byMoney = 'byMoney',
  byNum = 'byNum',
  avgMoney = 'avgMoney',
  performance = 'performance',
  buySumAvg = 'buySumAvg',
}

/** The server's fields by which sold goods are sorted. */
export const GoodSaleAnalyseOrderMode = {
  bySalesNum: 'actualSalesNum',
  bySalesMoney: 'actualSalesMoney',
} as const;

/** The server's fields by which goods that don't sell are sorted. */
export const GoodUnsalableAnalyseOrderMode = {
  byUnsalableDays: 'unsalableDay',
  byLastSalesDate: 'lastSalesDate',
  byMarketDays: 'marketDay',
} as const;
