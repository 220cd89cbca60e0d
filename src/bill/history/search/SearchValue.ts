/** What a search bar reports: a text, or one suggestion that was chosen. */
export interface SearchValue {
  searchToken?: string;
  billNo?: string;
  customerId?: number;
  providerId?: number;
  tenantSpuId?: number;
}
