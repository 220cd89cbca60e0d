/** Classes of figures that a position may see or not; the values are the server's column aliases. */
export const Generals = {
  purprice: 'purprice',
  provider: 'provider',
  customerBalance: 'customerBalance',
  providerBalance: 'providerBalance',
  shopAccountBalance: 'shopAccountBalance',
  custProfit: 'custProfit',
  brand: 'brand',
} as const;

export type General = (typeof Generals)[keyof typeof Generals];

/** What a new position sees. */
export const generalDefaults: Record<General, boolean> = {
  purprice: false,
  provider: false,
  customerBalance: true,
  providerBalance: true,
  shopAccountBalance: false,
  custProfit: false,
  brand: false,
};
