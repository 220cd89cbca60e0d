/** What a search bar reports: a text, or one suggestion that was chosen. */
export interface SearchValue {
  /** What the field shows, where that isn't the text searched for. */
  text?: string;
  searchToken?: string;
  billNo?: string;
  customerId?: number;
  providerId?: number;
  tenantSpuId?: number;
}
