/** What the search finds; `ALL` is the page with the best of each kind. */
export enum GlobalSearchType {
  ALL = 0,
  GOODS = 1,
  CUSTOMER = 2,
  PROVIDER = 3,
  FUNCTIONS = 4,
  SETTINGS = 5,
}
