/*
 * Lets an owner bring his shops into a chain and see how they stand to it. A shop is joined,
 * waiting or outside, worked out afresh from the unit's upstreams and its open join request, and
 * the lists as well as the joining rest on that one reading. Joining either admits shops at once,
 * where the head office has invited the business, or leaves one request per chain for the office
 * to answer.
 */
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, bossOnly, everybody } from '../../core/people/rights';
import { refuse, type Session } from '../../core/people/session';
import { get, insert, records, update } from '../../core/records/record';
import { chainShops } from '../chainPartners';
import { connectCode } from '../connecting';
import {
  admitShops,
  invitations,
  isInvitedBy,
  type JoiningShop,
  joinRequests,
  requestTo,
  type Supplying,
  supplyingUnits,
} from '../membership';
import { unitUpstreams, upstreamsOf } from '../upstreams';

/**
 * Wholesalers and the caller's own unit are refused like an unknown code, since a unit can't join
 * itself.
 */
const chainNamed = (chainUniCode: unknown, { unitId }: Session): Supplying =>
  supplyingUnits().find(
    ({ id, uniCode, supplies }) =>
      uniCode === String(chainUniCode) && supplies === 'chain' && id !== unitId,
  ) ?? refuse('没有找到该连锁');

/**
 * These are both the states in the answers and the values by which a form asks for them.
 */
const JOINED = 1;
const WAITING = 0;
const OUTSIDE = -1;

/** The unit's shops as they stand to a chain. */
function shopsAt(chain: Supplying, session: Session) {
  // A unit that has no shop in the chain may have no upstream for it, hence the optional reading
  // below.
  const upstream = unitUpstreams(session).find(({ upUnitId }) => upUnitId === chain.id);
  const waiting = requestTo(chain.id, session)?.shops ?? [];
  return records('shop', { flag: 1 }, session).map(({ id, name }) => {
    // Joined wins over waiting, so a shop that was admitted meanwhile isn't shown as waiting too.
    // The name in an open request goes before the shop's own.
    const request = waiting.find(({ shopId }) => shopId === id);
    const isJoined = upstream?.shopIds.includes(id);
    return {
      id,
      shopId: id,
      shopName: request?.shopName ?? String(name),
      joinedFlag: isJoined ? JOINED : request ? WAITING : OUTSIDE,
      ...((isJoined || request) && {
        connectCode: connectCode({ unitId: session.unitId, shopId: id }, chain, session),
      }),
    };
  });
}

function chainRow(chain: Supplying, session: Session) {
  const shops = shopsAt(chain, session);
  const those = (state: number) => shops.filter(({ joinedFlag }) => joinedFlag === state);
  return {
    id: chain.id,
    chainUniCode: chain.uniCode,
    chainName: chain.name,
    rofaName: requestTo(chain.id, session)?.rofaName ?? get('unit', session.unitId, session).name,
    joinedShops: those(JOINED),
    waitJoinShops: those(WAITING),
  };
}

/** The chains to which the unit belongs or would like to belong, or the one that is asked for. */
const listChains: HandlerOf<'vx-rofa-chain-joinedChain-list', 'chainUniCode'> = (
  { chainUniCode },
  session,
) => {
  if (chainUniCode)
    return { rows: [chainRow(chainNamed(chainUniCode, session), session)], total: 1 };
  // An accepted invitation counts as well: the chain must be on the list before its first shop can
  // be chosen.
  const known = new Set(
    [
      ...unitUpstreams(session),
      ...joinRequests(session),
      ...invitations(session).filter(({ isAccepted }) => isAccepted),
    ].map(({ upUnitId }) => upUnitId),
  );
  // Upstreams include wholesalers, so what is known still has to be narrowed to chains.
  const chains = supplyingUnits().filter(
    ({ id, supplies }) => supplies === 'chain' && known.has(id),
  );
  return { rows: chains.map((chain) => chainRow(chain, session)), total: chains.length };
};

/** For a chain: whoever isn't joined yet, whoever waits, or whoever is joined. */
const listOwnShops = allow(bossOnly, ({ chainUniCode, joinedFlag }, session) => {
  // Asking for -1 gives the waiting shops too, as they can still be named or taken back; 0 and 1
  // give just their own state.
  const state = Number(joinedFlag);
  const shops = shopsAt(chainNamed(chainUniCode, session), session).filter((shop) =>
    state === OUTSIDE ? shop.joinedFlag !== JOINED : shop.joinedFlag === state,
  );
  return { rows: shops, total: shops.length };
});

type NamedShop = Fields<'shopId' | 'shopName'>;

function wantedShops(given: NamedShop[], chain: Supplying, session: Session): JoiningShop[] {
  const open = shopsAt(chain, session).filter(({ joinedFlag }) => joinedFlag !== JOINED);
  // The last entry for a shop wins, so a name given now replaces the one in the waiting request.
  // If 12 waits as '万象' and comes again with a blank name, the blank is dropped and '万象' stays.
  const wanted = new Map(given.map(({ shopId, shopName }) => [Number(shopId), shopName]));
  // Going through the unit's own open shops, and not through the form, drops foreign, closed and
  // joined ones.
  return open
    .filter(({ shopId }) => wanted.has(shopId))
    .map(({ shopId, shopName }) => ({
      shopId,
      shopName: String(wanted.get(shopId) ?? '').trim() || shopName,
    }));
}

/**
 * Tells a repeated request, whose shops are in by now, from one that names nothing useful.
 */
const hasJoined = (given: NamedShop[], chain: Supplying, session: Session) =>
  shopsAt(chain, session).some(
    ({ shopId, joinedFlag }) =>
      joinedFlag === JOINED && given.some((shop) => Number(shop.shopId) === shopId),
  );

/**
 * The shops that are named here join, or wait for the head office. Others wait no longer, unless the form
 * says who doesn't: somebody else may have asked for them meanwhile.
 */
const join: HandlerOf<'vx-rofa-chain-confirmJoin'> = (
  { chainUniCode, rofaName, shops: given = [], withdrawnIds },
  session,
) => {
  const chain = chainNamed(chainUniCode, session);
  // With 12 waiting and 13 given, an empty `withdrawnIds` keeps both. Without the field 12 is
  // dropped, as the form then stands for the whole wish.
  const stillWaiting = (requestTo(chain.id, session)?.shops ?? []).filter(
    ({ shopId }) => withdrawnIds && !withdrawnIds.includes(shopId),
  );
  // What waits goes first, so that names in the form override it.
  const shops = wantedShops([...stillWaiting, ...given], chain, session);
  // The answer to an earlier try may have been lost, or the head office was quicker.
  const named = [...given, ...(withdrawnIds ?? []).map((shopId: number) => ({ shopId }))];
  if (!shops.length && hasJoined(named, chain, session)) return { val: 0, isJoined: true };
  const name = String(rofaName ?? '').trim() || get('unit', session.unitId, session).name;
  const joining = { upUnitId: chain.id, rofaName: name, shops };
  const waiting = requestTo(chain.id, session);
  const isInvited = isInvitedBy(chain.id, session);
  // An empty choice is fine if it takes something back, or repeats doing so; refused is just the
  // one with nothing to change.
  if (!shops.length && !waiting && !withdrawnIds?.length) refuse('请选择要加入的门店');
  if (isInvited && shops.length) admitShops(joining, session);
  // The request stays open only while shops wait for an answer. Admitted at once or all taken
  // back, it is closed with 0.
  const flag = shops.length && !isInvited ? 1 : 0;
  // Renewing the waiting request keeps it to one per chain. With nothing waiting and nothing to
  // wait for, no record is written.
  if (waiting) update('joinRequest', waiting.id, { ...joining, flag }, session);
  else if (flag) insert('joinRequest', joining, session);
  return { val: shops.length, isJoined: isInvited && shops.length > 0 };
};

export default {
  'vx-rofa-chain-shop-isChainShop': ({ shopId }, session) => {
    // The question may be about another shop, so the session is copied with that id; without a
    // valid one the caller's shop is meant.
    const shop = { ...session, shopId: Number(shopId) || session.shopId };
    return { val: upstreamsOf(shop, 'chain').length > 0 };
  },
  'vx-rofa-chain-joinedChain-list': allow(bossOnly, listChains),
  'vx-rofa-chain-already-apply': allow(bossOnly, ({ chainUniCode }, session) => ({
    val: Boolean(requestTo(chainNamed(chainUniCode, session).id, session)),
  })),
  'vx-rofa-chain-exchangeShops': (_form, session) => ({ rows: chainShops(session) }),
  // Applications that were installed earlier ask without a chain for those that exchange goods.
  'vx-rofa-chain-shop-list': allow(everybody, (form, session) =>
    form.chainUniCode ? listOwnShops(form, session) : { rows: chainShops(session) },
  ),
  'vx-rofa-chain-confirmJoin': allow(bossOnly, join),
} satisfies Handlers;
