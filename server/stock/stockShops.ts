import { Features } from '../../src/core/rights/Features';
import type { Fields } from '../core/forms/form';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { records } from '../core/records/record';

/** The shops whose stock is asked for: all of them or some, or the own one for who may see no other. */
export function stockShops({ shopId }: Fields<'shopId'>, session: Session): number[] {
  if (!may(Features.other.showMultiShopStock, session)) return [session.shopId];
  const all = records('shop', { flag: 1 }, session).map(({ id }) => id);
  const asked = String(shopId ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);
  if (!asked.length || asked.includes(-1)) return all;
  const chosen = all.filter((id) => asked.includes(id));
  return chosen.length ? chosen : refuse('门店不存在');
}
