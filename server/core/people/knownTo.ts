import { KINDS } from '../billKinds';
import { shopParam } from '../params';
import { rows } from '../records/db';
import { annotate, type Rec } from '../records/record';
import type { Session } from './session';

export type PartyKind = 'sc_user_cust' | 'sc_org_supp';

/** Whether each shop of the unit has customers or suppliers of its own. */
export function isApart(kind: PartyKind, session: Session): boolean {
  const hasOwnCustomers = shopParam('client_search_diffby_shop', session) === '1';
  const suppliers = shopParam('supp_search_diffby_shop', session);
  // Unless something else is said, suppliers are as the customers are.
  const isSaid = kind === 'sc_org_supp' && suppliers && suppliers !== '0';
  return isSaid ? suppliers === '1' : hasOwnCustomers;
}

const shopsIn = (ids: unknown) =>
  String(ids ?? '')
    .split(',')
    .filter(Boolean)
    .map(Number);

/** A party belongs to the shop that added it, and to those that joined it later. */
export const isKnownTo = ({ shopId, joinedShops }: Rec, shop: number) =>
  shopId === shop || shopsIn(joinedShops).includes(shop);

/** Whether a party is in use: 1, or stopped: 0. Where shops keep theirs apart, each stops it for itself alone. */
export const stateIn = (
  kind: PartyKind,
  { flag, stoppedShops }: Pick<Rec<PartyKind>, 'flag' | 'stoppedShops'>,
  session: Session,
) =>
  flag === 1 && shopsIn(stoppedShops).includes(session.shopId) && isApart(kind, session) ? 0 : flag;

/** The same of a row in the database. */
export const stateColumn = (kind: PartyKind, session: Session) =>
  isApart(kind, session)
    ? `CASE WHEN flag = 1 AND instr(',' || ifnull(json_extract(data, '$.stoppedShops'), '') || ',',
        ',${Number(session.shopId)},') THEN 0 ELSE flag END`
    : 'flag';

/** The shop that writes to a party and gives it coupons: the one that added it, or the first that still uses it. */
export const keeperOf = ({
  shopId,
  joinedShops,
  stoppedShops,
}: Pick<Rec<PartyKind>, 'shopId' | 'joinedShops' | 'stoppedShops'>) =>
  [shopId, ...shopsIn(joinedShops)].find((shop) => !shopsIn(stoppedShops).includes(shop));

/** What a record says once a shop has stopped its party or uses it again; the other shops have it as they had it. */
export function stateFields(
  kind: PartyKind,
  { flag, shopId, joinedShops, stoppedShops }: Rec<PartyKind>,
  state: 0 | 1,
  session: Session,
) {
  if (!isApart(kind, session)) return { flag: state, stoppedShops: '' };
  const others = [shopId, ...shopsIn(joinedShops)].filter((shop) => shop !== session.shopId);
  const stopped = others.filter((shop) => !flag || shopsIn(stoppedShops).includes(shop));
  if (!state && stopped.length === others.length) return { flag: 0, stoppedShops: '' };
  return { flag: 1, stoppedShops: [...stopped, ...(state ? [] : [session.shopId])].join() };
}

/**
 * The party belongs to this shop too; the others keep it. Whoever has bills or points in a shop does, so that
 * nobody is gone with his debt once the shops have customers of their own.
 */
export function joinShop<K extends PartyKind>(kind: K, party: Rec, session: Session): Rec<K> {
  if (isKnownTo(party, session.shopId)) return party as Rec<K>;
  const joinedShops = [party.joinedShops, session.shopId].filter(Boolean).join();
  return annotate(kind, party.id, { joinedShops } as never, session);
}

/** For files in which bills didn't do so yet. */
export function joinFormerShops() {
  const kinds = Object.entries(KINDS).flatMap(([kind, { party }]) => (party ? kind : []));
  const found = rows<{ kind: PartyKind; data: string; shopId: number }>(
    `SELECT party.kind, party.data, dealt.shopId FROM (
       SELECT DISTINCT json_extract(data, '$.compId') id, shopId FROM rec
       WHERE kind IN (SELECT value FROM json_each(?)) AND flag > 0
     ) dealt JOIN rec party ON party.id = dealt.id
     WHERE party.kind IN ('sc_user_cust', 'sc_org_supp') AND party.shopId <> dealt.shopId`,
    JSON.stringify(kinds),
  );
  const joined = new Map<number, Rec<PartyKind>>();
  for (const { kind, data, shopId } of found) {
    const party = JSON.parse(data) as Rec<PartyKind>;
    const session = { unitId: party.unitId, shopId } as Session;
    joined.set(party.id, joinShop(kind, joined.get(party.id) ?? party, session));
  }
}
