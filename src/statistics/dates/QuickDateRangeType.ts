/** The quick ranges of days; the first four are the kinds of a period. */
export enum QuickDateRangeType {
  day = 0,
  week = 1,
  month = 2,
  year = 3,
  customize = 4,
}
