import { refuse, type Session } from '../core/people/session';
import { type Rec, records } from '../core/records/record';
import { asUpstream, upstreamsOf } from './upstreams';

/** A shop that hands a head office's goods on to others. The record is the head office's. */
export interface Distributor extends Rec<'distributor'> {
  name: string;
  distUnitId: number;
  distShopId: number;
  /** The distributor from whom it gets them; 0 for the head office itself. */
  parentId: number;
}

/** The caller's shop among the distributors of its head office, with all of them. */
export function findDistributor(session: Session) {
  for (const office of upstreamsOf(session, 'chain')) {
    const all = records('distributor', { flag: 1 }, asUpstream(office, session)) as Distributor[];
    const own = all.find(
      ({ distUnitId, distShopId }) =>
        distUnitId === session.unitId && distShopId === session.shopId,
    );
    if (own) return { own, all, office };
  }
}

export const distributorAt = (session: Session) =>
  findDistributor(session) ?? refuse('本店未加入分销');

/** Everybody below one of them, however deep. */
export function teamOf(id: number, all: Distributor[]): Distributor[] {
  const next = all.filter(({ parentId }) => parentId === id);
  return [...next, ...next.flatMap((one) => teamOf(one.id, all))];
}
