/** What is shown of one goods. */
export const StatisticalType = {
  SALE: 'sale',
  PURCHASE: 'purchase',
  INV: 'inv',
  CUSTOMER: 'customer',
  TRANSFERS: 'transfers',
  PROFITS: 'profits',
} as const;

export type StatisticalType = (typeof StatisticalType)[keyof typeof StatisticalType];

/** The lists of records behind it. */
export const StatisticalSubType = {
  SALE: 'sale',
  SALE_RETURN: 'sale_return',
  PURCHASE: 'purchase',
  PURCHASE_RETURN: 'purchase_return',
  INV: 'inv',
  CUSTOMER: 'customer',
  TRANSFERS: 'transfers',
  TRANSFERS_IN: 'transfers_in',
  TRANSFERS_OUT: 'transfers_out',
  PROFITS: 'profits',
} as const;

export type StatisticalSubType = (typeof StatisticalSubType)[keyof typeof StatisticalSubType];

/** Where a press leads, and with what. */
export interface StatisticalTarget {
  target?: string;
  routerParams?: object;
}

export interface StatisticalCell extends StatisticalTarget {
  value: string;
  /** Beside those of the other cells. */
  width: number;
  /** By this field the column can sort the list. */
  sortKey?: string;
}

/** One row of a table, or its heads. */
export interface GoodsStatisticalBarItemModel {
  key: string;
  /** Stands before the cells. */
  title?: string;
  items: StatisticalCell[];
}

export interface GoodsStatisticalDetailsItemModel extends StatisticalTarget {
  key: string;
  items: StatisticalCell[];
}

/** Rows that belong together, such as the sizes of a colour. */
export interface GoodsStatisticalItemModel extends StatisticalTarget {
  key: string;
  title?: string;
  items: GoodsStatisticalDetailsItemModel[];
}
