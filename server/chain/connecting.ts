import { randomBytes } from 'node:crypto';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { annotate, find, get, records } from '../core/records/record';
import { joined } from '../core/texts/say';
import { appAddress } from '../core/visitorAddress';
import { asUnit } from './chainPartners';
import { requestTo, type Supplying, supplyingUnits } from './membership';
import { joinUpstream, unitUpstreams } from './upstreams';

/** Who shows a connect code: the upstream's own shop, or one that it supplies. */
interface Host {
  unitId: number;
  shopId: number;
}

/**
 * How the upstream names itself in its codes. Businesses are numbered: without a part that nobody guesses
 * any shop could link itself to a wholesaler, and read his prices.
 */
function secretName({ id: unitId, uniCode }: Supplying, session: Session) {
  const upstream = { ...session, unitId };
  const unit = get('unit', unitId, upstream);
  const { connectKey } = unit.connectKey
    ? unit
    : annotate('unit', unitId, { connectKey: randomBytes(9).toString('base64url') }, upstream);
  return `${uniCode}.${connectKey}`;
}

export const connectIds = ({ unitId, shopId }: Host, upstream: Supplying, session: Session) => ({
  chainUniCode: upstream.uniCode,
  chainUnitId: String(unitId),
  chainOrgId: String(shopId),
  upUnitId: String(upstream.id),
  upUniCode: secretName(upstream, session),
});

/** The code that leads to an upstream: whoever scans it is asked whether he would like to be supplied too. */
export function connectCode(host: Host, upstream: Supplying, session: Session) {
  const asked = { eventType: 'wriConnect', ...connectIds(host, upstream, session) };
  return appAddress(session, `/parsing/index?${new URLSearchParams(asked)}`);
}

function isHost({ unitId, shopId }: Host, upUnitId: number, session: Session) {
  if (find('shop', shopId, { unitId })?.flag !== 1) return false;
  if (unitId === upUnitId) return true;
  const host = asUnit(unitId, shopId, session);
  const members = unitUpstreams(host).find((one) => one.upUnitId === upUnitId)?.shopIds ?? [];
  const waiting = requestTo(upUnitId, host)?.shops ?? [];
  return members.includes(shopId) || waiting.some((shop) => shop.shopId === shopId);
}

/** The upstream that a connect code names; one whose ids don't belong together leads nowhere. */
export function codedUpstream(
  ids: Fields<'upUnitId' | 'chainUniCode' | 'chainUnitId' | 'chainOrgId' | 'upUniCode'>,
  session: Session,
): Supplying {
  const upstream = supplyingUnits().find(
    ({ id, uniCode }) =>
      id === Number(ids.upUnitId) && uniCode === ids.chainUniCode && id !== session.unitId,
  );
  const host = { unitId: Number(ids.chainUnitId), shopId: Number(ids.chainOrgId) };
  const isRight =
    upstream &&
    ids.upUniCode === secretName(upstream, session) &&
    isHost(host, upstream.id, session);
  if (!isRight) refuse('连接码无效');
  return upstream;
}

/** There is nobody left to supply: a wholesaler is linked to one shop, a head office takes in all of them. */
export function isSupplied({ id, supplies }: Supplying, session: Session) {
  const members = unitUpstreams(session).find(({ upUnitId }) => upUnitId === id)?.shopIds ?? [];
  const shopIds =
    supplies === 'link'
      ? [session.shopId]
      : records('shop', { flag: 1 }, session).map((shop) => shop.id);
  return shopIds.every((shopId) => members.includes(shopId));
}

/** The shop in which the caller works is supplied by a wholesaler from now on. */
export function linkTo(upstream: Supplying, session: Session) {
  if (isSupplied(upstream, session)) return false;
  joinUpstream('link', upstream.id, [session.shopId], session);
  return true;
}

export const nameOf = ({ unitId, shopId }: Session) => {
  const unit = get('unit', unitId, { unitId });
  return joined(unit.name, get('shop', shopId, { unitId }).name);
};
