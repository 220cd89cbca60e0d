/*
 * Shows a distributor his own standing, the tree of people below him and the goods that his shop
 * has sent to their shops. The session is first turned into his own record and the list of
 * distributors around it; the team found in that list then limits both the transfers and the tree.
 * The profile takes its figures from the same query as the two lists of transfers.
 */
import { Features } from '../../../src/core/rights/Features';
import { openFields } from '../../bill/transferPrices';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { notBeforeAllowed } from '../../core/people/limits';
import { allow } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { get, listRecords } from '../../core/records/record';
import { calledNow } from '../chainPartners';
import { type Distributor, distributorAt, findDistributor, teamOf } from '../distributors';
import { chainHead } from './chainTransfer';

const { distributionCenter } = Features.diary;

const RECEIVED = 2;

/** What the shop has sent to the distributors below it. */
function handedOn(
  given: Fields<'bizDateGte' | 'inOutFlag' | 'searchToken'> & Paged,
  session: Session,
) {
  const { own, all } = distributorAt(session);
  const shopIds = teamOf(own.id, all).map(({ distShopId }) => distShopId);
  const bizDateGte = notBeforeAllowed(given.bizDateGte, session);
  // Spread after the form's fields in the query, so that a form can't name another sender, other
  // receivers or an earlier date than the limit leaves.
  const sent = { flag: 1, side: 'out', outShopId: session.shopId, inShopIdIn: shopIds, bizDateGte };
  const found = listRecords('chainTransfer', { ...given, ...sent }, session, {
    orderBy: 'bizDate desc,billNo desc',
    sum: ['totalNum', 'totalMoney'],
    search: ['billNo', 'inShopName'],
    searchAlso: calledNow('inShopId'),
    each: (transfer) => openFields(chainHead(transfer, session), session),
  });
  // The sums pass through the same filter as the rows; otherwise a total could show what the rows
  // hold back.
  return { ...found, sum: openFields(found.sum, session) };
}

const profile: HandlerOf<'vx-rofa-chain-distSett-profile'> = (_form, session) => {
  const { own, all, office } = distributorAt(session);
  // Just the count and the sums are used here, so a page of one row will do. No flag is given, so
  // goods still on the road aren't singled out.
  const { total, sum } = handedOn({ pageSize: 1 }, session);
  const [shop] = withCaptions([get('shop', session.shopId, session)], session);
  return {
    id: own.id,
    name: own.name,
    chainName: office.name,
    vxCaption: { logoFileId: shop.vxCaption.logoFileId },
    joinedDate: String(own.createdDate).slice(0, 10),
    teamNum: teamOf(own.id, all).length,
    pickupNum: total,
    pickupMoney: sum.totalMoney,
  };
};

interface Node {
  id: number;
  name: string;
  /** None where he keeps his books elsewhere. */
  shopId: number;
  subData: Node[];
}

/**
 * Builds the tree downwards and leaves out the starting person himself. With 2 under 1 and 3 under
 * 2, starting at 1 gives 2 with 3 in his `subData`. It ends only because nobody is his own
 * ancestor.
 */
const nodesBelow = (id: number, all: Distributor[]): Node[] =>
  all
    .filter(({ parentId }) => parentId === id)
    .map((one) => ({
      id: one.id,
      name: one.name,
      shopId: one.distShopId,
      subData: nodesBelow(one.id, all),
    }));

/** Nobody looks at those above him or beside him. */
const team: Handler = ({ distId }, session) => {
  const { own, all } = distributorAt(session);
  // No id, or one that isn't a number, means the caller himself.
  const id = Number(distId) || own.id;
  if (id !== own.id && !teamOf(own.id, all).some((one) => one.id === id))
    refuse('没有找到该分销商');
  return { rows: nodesBelow(id, all) };
};

/**
 * Whether the shop has a distributor can be asked without the right that guards the other methods.
 */
export default {
  'vx-rofa-chain-distSett-joinedDist': (_form, session) => ({
    val: Boolean(findDistributor(session)),
  }),
  'vx-rofa-chain-distSett-profile': allow(distributionCenter, profile),
  'vx-rofa-chain-distSett-team': allow(distributionCenter, team),
  'vx-rofa-chain-distSett-pickupList': allow(distributionCenter, handedOn),
  // What is still on the road may come back.
  'vx-rofa-chain-distSett-settList': allow(distributionCenter, (form, session) =>
    handedOn({ ...form, inOutFlag: RECEIVED }, session),
  ),
} satisfies Handlers;
