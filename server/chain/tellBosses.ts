/*
 * Leaves an unread message in another business for its bosses, looked up shop by shop among those
 * with flag 1 and stored under that business's own session.
 */
import { Features } from '../../src/core/rights/Features';
import type { Fields } from '../core/forms/form';
import { peopleWith } from '../core/people/people';
import type { Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { insert, records } from '../core/records/record';

/** The owners of another business read what this one did. */
export function tellBosses(
  message: Fields<'title' | 'content' | 'tagOne' | 'body'>,
  unit: Session,
) {
  const bosses = records('shop', { flag: 1 }, unit)
    .flatMap(({ id }) => peopleWith([Features.funcSetting.setting], id, unit))
    .filter(({ isBoss }) => isBoss);
  // A boss found at two shops is listed twice; the set leaves one message.
  for (const userId of new Set(bosses.map((boss) => boss.userId))) {
    atShop(unit, () => insert('message', { ...message, readFlag: 0, userId, createdBy: 0 }, unit));
  }
}
