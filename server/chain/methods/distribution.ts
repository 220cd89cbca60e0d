/*
 * Answers requests about goods that upstreams have sent to a shop. The session decides whose
 * deliveries are read and the form picks among them; the distribution modules do the work, while
 * the code here searches, adds captions and cuts pages. Chain and link deliveries share one list
 * handler, whose type is fixed when the table of methods is built.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { searchable, searchFor, wordsIn } from '../../../src/core/texts/searchable';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, anyOf, maySee } from '../../core/people/rights';
import { type Handler, writing } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { pageOf } from '../../core/records/record';
import {
  billsWithGoods,
  DISTRIBUTION,
  type Distribution,
  distributionNamed,
  distributionsOf,
  isWaiting,
  summaryOf,
} from '../distribution';
import {
  distributionChanges,
  distributionDetail,
  localGoods,
  newGoodsOf,
} from '../distributionDetail';
import { type UpstreamType, upstreamOf, upstreamsOf } from '../upstreams';

const { purchase, apply } = Features;

/**
 * The form's `type` for link upstreams; another value, or none, means the chain.
 */
const LINKED = 2;

const listOf =
  (type: UpstreamType): Handler<Fields<'searchToken' | 'flag'> & Paged> =>
  (form, session) => {
    const words = wordsIn(form.searchToken).map(searchable);
    const isNamed = searchFor(form.searchToken);
    // Without a flag both states stay. The waiting flag keeps what waits, and another truthy flag
    // keeps whatever doesn't.
    const asked = distributionsOf(type, session).filter(
      (one) => !form.flag || isWaiting(one) === (Number(form.flag) === DISTRIBUTION.waiting),
    );
    // Undefined means that nothing was searched for and lets everything through below, whereas an
    // empty set has to exclude.
    const withGoods = words.length
      ? billsWithGoods(
          asked.map(({ bill }) => bill.id),
          words,
        )
      : undefined;
    // A hit on a supplier's name would give it away to someone who may not see suppliers, so for
    // him the names stay out of the search.
    const namesOf = ({ bill, upstream }: Distribution) =>
      maySee(Generals.provider, session)
        ? [bill.seller.shopName, caption('suppId', upstream.suppId, session)]
        : [];
    const found = asked.filter(
      (one) =>
        !withGoods || withGoods.has(one.bill.id) || isNamed(one.bill.billNo, ...namesOf(one)),
    );
    // The total counts what was found before the page is cut; summaries are made for the shown
    // page alone.
    const shown = pageOf(found, form);
    return {
      rows: withCaptions(
        shown.map((one) => summaryOf(one, session)),
        session,
      ),
      total: found.length,
    };
  };

/** The upstreams of a shop as its suppliers. */
const listSuppliers: HandlerOf<'vx-rofa-chain-supp-getShopChainSuppList', 'searchToken'> = (
  { type, searchToken },
  session,
) => {
  const isFound = searchFor(searchToken);
  const found = upstreamsOf(session, Number(type) === LINKED ? 'link' : 'chain').filter(
    ({ name }) => isFound(name),
  );
  return {
    rows: found.map(({ suppId: id, name, chainUniCode }) => ({ id, name, chainUniCode })),
    total: found.length,
  };
};

/**
 * Whoever adds purchases or applications has to choose a supplier too, so one of three rights
 * opens that list.
 */
export default {
  'vx-rofa-chain-pur-distBill-list': allow(purchase.chainSaleGoods, listOf('chain')),
  'vx-rofa-chain-link-getLinkDistBillList': allow(purchase.chainSaleGoods, listOf('link')),
  'vx-rofa-chain-pur-distBill-detail': allow(
    purchase.chainSaleGoods,
    writing((form, session) =>
      distributionDetail(distributionNamed(form, session), form.purBillId, session),
    ),
  ),
  'vx-rofa-chain-pur-distBill-diff': allow(purchase.chainSaleGoods, (form, session) =>
    distributionChanges(distributionNamed(form, session), session),
  ),
  'vx-rofa-chain-pur-distBill-newSpuList': allow(purchase.chainSaleGoods, (form, session) => {
    const rows = newGoodsOf(form.purBillId, session);
    return { rows: pageOf(rows, form), total: rows.length };
  }),
  'vx-rofa-chain-spu-getLocalChain': allow(
    purchase.chainSaleGoods,
    writing((form, session) => localGoods(upstreamOf(form.chainUniCode, session), form, session)),
  ),
  'vx-rofa-chain-supp-getShopChainSuppList': allow(
    anyOf([purchase.chainSaleGoods, purchase.add, apply.add]),
    listSuppliers,
  ),
} satisfies Handlers;
