/** The level of the goods' classes at which a report puts them together. */
export enum ClassLevel {
  None = 0,
  /** Every class for itself. */
  All = 1,
  One = 2,
  Two = 3,
  Three = 4,
}
