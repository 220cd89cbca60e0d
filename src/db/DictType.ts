/** The dictionaries, by the type id that their entries carry. */
export const DictType = {
  priceType: 402,
  size: 603,
  sizeGroup: 604,
  brand: 606,
  vipRank: 607,
  color: 630,
  colorGroup: 631,
  season: 632,
  unit: 633,
  lining: 637,
  execStd: 752,
  safetyCat: 753,
  grade: 754,
  servClass: 768,
  style: 835,
  origin: 845,
  inspecter: 846,
  inmaterial: 847,
  ingredients: 848,
  /** What money came in for, and what it was spent on. */
  income: 1002,
  expense: 1003,
} as const;

export type DictKey = keyof typeof DictType;
