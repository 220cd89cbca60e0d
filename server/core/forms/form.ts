/** What stands in a field of a form. */
// biome-ignore lint/suspicious/noExplicitAny: only who reads it knows
export type Value = any;

export type Fields<Names extends string> = { [Name in Names]?: Value };

/** A record as the application loaded it. */
export type Open = Record<string, Value>;

/** Goods of one colour and size, as a form or a record names them. */
export type NamedSku = Fields<'tenantSpuId' | 'colorId' | 'sizeId'>;

/** One record or several, as a form names them. */
export type NamedRecords = Fields<'id' | 'ids' | 'list'>;

/** Which page of a list is asked for. */
export type Paged = Fields<'pageNo' | 'pageSize'>;

/** What any form may hold, and what only our own server reads of it. */
export type Common = Fields<
  'consent' | 'hashKey' | 'language' | 'moneyDay' | 'securityCode' | 'seen' | 'ver'
>;
