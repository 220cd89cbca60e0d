import type { Fields, Paged } from '../core/forms/form';

/** Which days and shops a report is about. */
export type AskedDays = Fields<'proDateGte' | 'proDateLte' | 'shopIds'>;

/** Which of its rows are shown, and in which order. */
export type AskedRows = Fields<'orderBy' | 'orderByDesc'> & Paged;

/** Which goods it is about. Any other property of theirs can be a condition, too. */
export type AskedGoods = Fields<
  | 'searchToken'
  | 'season'
  | 'brandId'
  | 'classId'
  | 'classIds'
  | 'suppId'
  | 'marketDateGte'
  | 'marketDateLte'
>;
