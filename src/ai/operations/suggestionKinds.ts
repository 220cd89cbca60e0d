/** Under which heads the operations assistant's suggestions stand, in their order. */
export const SuggestionHead = {
  ALL: 'ALL',
  BUSINESS_REPORT: 'BUSINESS_REPORT',
  TODO: 'TODO',
  SPU: 'SPU',
  CUST: 'CUST',
} as const;

export type SuggestionHead = keyof typeof SuggestionHead;

/** The head of each kind, which is the `tagOne` of a suggestion. */
const HEADS = {
  businessReport: 'BUSINESS_REPORT',
  todo: 'TODO',
  backSpu: 'SPU',
  replenishmentSpu: 'SPU',
  moveSpu: 'SPU',
  marketSpu: 'SPU',
  activeCust: 'CUST',
  inactiveCust: 'CUST',
  churnCust: 'CUST',
  potentialCust: 'CUST',
  newTradeCust: 'CUST',
  couponExpiringCust: 'CUST',
  recentBirthdayCust: 'CUST',
} as const satisfies Record<string, SuggestionHead>;

export type SuggestionKind = keyof typeof HEADS;

export const suggestionKinds = Object.keys(HEADS) as SuggestionKind[];

export const headOf = (kind: SuggestionKind) => HEADS[kind];
