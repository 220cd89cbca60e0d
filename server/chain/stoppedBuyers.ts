import type { Session } from '../core/people/session';
import { annotate, get, type Rec } from '../core/records/record';
import { quoted } from '../core/texts/say';
import { asUnit } from './chainPartners';
import { tellBosses } from './tellBosses';
import { leaveUpstream, upstreamsOf } from './upstreams';

/**
 * A wholesaler who stops a customer supplies it no longer: it reads neither his goods nor his stock, and the connect
 * code that it knows leads nowhere.
 */
export function endLinkTo({ buyerUnitId, buyerShopId }: Rec<'sc_user_cust'>, session: Session) {
  if (!buyerUnitId) return;
  const buyer = asUnit(buyerUnitId, buyerShopId, session);
  const link = upstreamsOf(buyer, 'link').find(({ upUnitId }) => upUnitId === session.unitId);
  if (!link) return;
  leaveUpstream(link, buyer);
  annotate('unit', session.unitId, { connectKey: '' }, session);
  const content = quoted(get('unit', session.unitId, session).name);
  tellBosses({ title: '批零连接已解除', content, tagOne: 'chainLinkUnbind', body: {} }, buyer);
}
