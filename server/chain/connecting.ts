import { find, get } from '../core/record';
import { type Form, refuse, type Session } from '../core/session';
import { asUnit } from './chainPartners';
import { requestTo, type Supplying, supplyingUnits } from './membership';
import { joinUpstream, unitUpstreams } from './upstreams';

/** Who shows a connect code: the upstream's own shop, or one that it supplies. */
interface Host {
  unitId: number;
  shopId: number;
}

/** The code that leads to an upstream: whoever scans it is asked whether he would like to be supplied too. */
export function connectCode({ unitId, shopId }: Host, upstream: Supplying, { origin }: Session) {
  const ids = new URLSearchParams({
    ...{ eventType: 'wriConnect', chainUniCode: upstream.uniCode },
    ...{ chainUnitId: String(unitId), chainOrgId: String(shopId) },
    ...{ upUnitId: String(upstream.id), upUniCode: upstream.uniCode },
  });
  return `${origin}/parsing/index?${ids}`;
}

function isHost({ unitId, shopId }: Host, upUnitId: number, session: Session) {
  if (find('shop', shopId, { unitId })?.flag !== 1) return false;
  if (unitId === upUnitId) return true;
  const host = asUnit(unitId, shopId, session);
  const joined = unitUpstreams(host).find((one) => one.upUnitId === upUnitId)?.shopIds ?? [];
  const waiting = requestTo(upUnitId, host)?.shops ?? [];
  return joined.includes(shopId) || waiting.some((shop) => shop.shopId === shopId);
}

/** The upstream that a connect code names; one whose ids don't belong together leads nowhere. */
export function codedUpstream(ids: Form, session: Session): Supplying {
  const upstream = supplyingUnits().find(({ id }) => id === Number(ids.upUnitId));
  const host = { unitId: Number(ids.chainUnitId), shopId: Number(ids.chainOrgId) };
  const isRight =
    upstream?.uniCode === ids.upUniCode &&
    upstream?.uniCode === ids.chainUniCode &&
    upstream?.id !== session.unitId;
  if (!upstream || !isRight || !isHost(host, upstream.id, session)) refuse('连接码无效');
  return upstream;
}

/** The shop in which the caller works is supplied by a wholesaler from now on. */
export function linkTo({ id }: Supplying, session: Session) {
  const isLinked = unitUpstreams(session).some(
    ({ upUnitId, shopIds }) => upUnitId === id && shopIds.includes(session.shopId),
  );
  if (!isLinked) joinUpstream('link', id, [session.shopId], session);
  return !isLinked;
}

export const nameOf = ({ unitId, shopId }: Session) => {
  const unit = get('unit', unitId, { unitId });
  return `${unit.name}${get('shop', shopId, { unitId }).name}`;
};
