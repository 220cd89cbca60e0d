import { records } from '../core/record';
import type { Session } from '../core/session';
import type { Style } from './styleFilter';
import { styleOf } from './styles';

/** Tells the goods that a head office of the shop sends it. What a linked wholesaler sends is the shop's own. */
export function chainGoods(session: Session) {
  const offices = records('upstream', { type: 'chain', flag: 1 }, session).filter(({ shopIds }) =>
    shopIds.includes(session.shopId),
  );
  return ({ chainSpuId }: Pick<Style, 'chainSpuId'>) =>
    Boolean(chainSpuId) &&
    offices.some(({ upUnitId }) => styleOf(chainSpuId, { unitId: upUnitId }));
}
