import type { Session } from '../core/people/session';
import { records } from '../core/records/record';
import { originsOf } from './originsOf';
import type { Style } from './styleFilter';
import { styleOf } from './styles';

/** Tells the goods that a head office of the shop sends it. What a linked wholesaler sends is the shop's own. */
export function chainGoods(session: Session) {
  const offices = records('upstream', { type: 'chain', flag: 1 }, session).filter(({ shopIds }) =>
    shopIds.includes(session.shopId),
  );
  return (style: Partial<Style>) =>
    originsOf(style).some((id) =>
      offices.some(({ upUnitId }) => styleOf(id, { unitId: upUnitId })),
    );
}
