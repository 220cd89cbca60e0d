import { nameLimit } from '../../src/core/texts/nameLimit';
import { refuse, type Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { get, insert, type Rec, records, update } from '../core/records/record';
import { joined } from '../core/texts/say';
import { asUnit } from './chainPartners';

/** How a business stands above the shop: as the head office of its chain, or as a linked wholesaler. */
export type UpstreamType = 'chain' | 'link';

/** A business that sends the shop its goods. The record is the shop's own. */
export interface Upstream extends Rec<'upstream'> {
  type: UpstreamType;
  name: string;
  upUnitId: number;
  /** By this the shop's record of the supplier names it, as `targetSn`. */
  upUniCode: string;
  chainUniCode: string;
  /** The shop of the upstream that sells. */
  chainOrgId: number;
  /** The supplier in the shop's own books. */
  suppId: number;
  /** The shops of the unit that are joined to it. */
  shopIds: number[];
}

/** The upstreams of all shops of the unit. */
export const unitUpstreams = (session: Session) =>
  records('upstream', { flag: 1 }, session) as Upstream[];

/** The upstreams of the shop in which the caller works. */
export const upstreamsOf = (session: Session, type?: UpstreamType) =>
  unitUpstreams(session).filter(
    (one) => one.shopIds.includes(session.shopId) && (!type || one.type === type),
  );

/** The upstream of a supplier of the shop, if he is one. */
export const upstreamOfSupplier = (suppId: unknown, session: Session) =>
  upstreamsOf(session).find((one) => one.suppId === Number(suppId));

/** The upstream that a form names; nobody else's goods or bills are open to the shop. */
export const upstreamOf = (chainUniCode: unknown, session: Session) =>
  upstreamsOf(session).find((one) => one.chainUniCode === String(chainUniCode)) ??
  refuse('未与该上游建立关联');

/** The upstream as it sees its own records. */
export const asUpstream = ({ upUnitId, chainOrgId }: Upstream, session: Session) =>
  asUnit(upUnitId, chainOrgId, session);

/** What the upstream has as its customer: a shop of the caller's unit. */
export const buyerAt = (upstream: Upstream, session: Session, shopId = session.shopId) =>
  records(
    'sc_user_cust',
    { buyerUnitId: session.unitId, buyerShopId: shopId },
    asUpstream(upstream, session),
  )[0];

function supplierFor({ unitId, name, uniCode }: Rec<'unit'>, session: Session) {
  const [known] = records('sc_org_supp', { targetSn: uniCode, flag: 1 }, session);
  if (known) return known.id;
  const supplier = {
    name,
    nameShort: name.slice(0, nameLimit(name, 4)).trim(),
    namePy: initials(name),
    telephone: '',
  };
  const bound = { targetSn: uniCode, targetUnitId: unitId };
  return insert('sc_org_supp', { ...supplier, ...bound, traderKind: 1 }, session).id;
}

function becomeBuyer(upstream: Upstream, shopId: number, session: Session) {
  const known = buyerAt(upstream, session, shopId);
  // Whoever was stopped has got a new code since.
  if (known?.flag === 0)
    update('sc_user_cust', known.id, { flag: 1 }, asUpstream(upstream, session));
  if (known) return;
  const { name: unitName } = get('unit', session.unitId, session);
  const { name, mobile } = get('shop', shopId, session);
  const userName = joined(unitName, name);
  insert(
    'sc_user_cust',
    {
      userName,
      namePy: initials(userName),
      mobile,
      traderKind: 2,
      buyerUnitId: session.unitId,
      buyerShopId: shopId,
    },
    asUpstream(upstream, session),
  );
}

/**
 * Puts shops of the caller's unit below another business, which becomes one of the unit's suppliers and
 * gets the shops as customers. Shops that are joined already stay.
 */
export function joinUpstream(
  type: UpstreamType,
  upUnitId: number,
  shopIds: number[],
  session: Session,
): Upstream {
  const there = asUnit(upUnitId, 0, session);
  const unit = get('unit', upUnitId, there);
  const { name, uniCode } = unit;
  const known = unitUpstreams(session).find((one) => one.upUnitId === upUnitId);
  const members = [...new Set([...(known?.shopIds ?? []), ...shopIds])];
  const upstream = (
    known
      ? update('upstream', known.id, { shopIds: members }, session)
      : insert(
          'upstream',
          {
            type,
            name,
            upUnitId,
            upUniCode: uniCode,
            chainUniCode: uniCode,
            chainOrgId: records('shop', { flag: 1 }, there)[0].id,
            suppId: supplierFor(unit, session),
            shopIds: members,
          },
          session,
        )
  ) as Upstream;
  for (const shopId of shopIds) becomeBuyer(upstream, shopId, session);
  return upstream;
}

/** Ends it for the caller's shop. The supplier, his bills and his balance stay in the books of both. */
export function leaveUpstream({ id, shopIds }: Upstream, session: Session) {
  const others = shopIds.filter((shopId) => shopId !== session.shopId);
  return update('upstream', id, { shopIds: others, flag: others.length ? 1 : 0 }, session);
}
