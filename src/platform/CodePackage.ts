/** Newer scripts, which come without the system's store. */
export interface CodePackage {
  label: string;
  /** What is new, as far as the maker says it. */
  description?: string;
}
