/*
 * Builds what a buyer sees of the shops that sold to it: a way in to the platform, a list of
 * shops, one shop's row, and its sums. Bills come from `boughtGoods`, are taken together by shop
 * and summed, and then pass through `seen` or `listOf`, which leave out money and names by the
 * rights of the session. So a handler works with full figures and hides them last.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { WholesaleBill } from '../../chain/wholesale';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { pageToken } from '../../core/people/pageTokens';
import { allow, maySee } from '../../core/people/rights';
import type { Handler, Session } from '../../core/people/session';
import { groupedBy } from '../../core/records/groupedBy';
import { find, roundMoney } from '../../core/records/record';
import { ownSuppliers } from '../../purchase/receipts';
import type { AskedPart } from '../boughtGoods';
import { boughtFrom, isOrder, searchIn, shownPart, sumsOf, tradeWith } from '../boughtGoods';
import { listOf, logoOf, ofOne, seen } from '../platformAnswers';

/*
 * The platform on which wholesalers show their buyers what they sold them. It has an address and sessions
 * of its own, and knows whose bills somebody may read by the session alone.
 */

/** A supplier's shop with everything by which other methods know it, and what it sold. */
function shopRow(bills: WholesaleBill[], session: Session) {
  // Everything about the shop is read from the first bill, so `bills` must hold at least one and
  // all must be of the same seller.
  const [{ seller, buyerId }] = bills;
  const { unitId, uniCode, shopId, name, shopName } = seller;
  // The buyer's own record of this supplier, matched by `uniCode`. Without one the row gets id 0
  // and an empty name.
  const own = ownSuppliers(session).get(uniCode);
  return {
    mpErpId: shopId,
    mpErpName: name,
    mpErpAvatar: logoOf(seller, session),
    shopName,
    address: find('shop', shopId, { unitId })?.detailAddr ?? '',
    shopid: shopId,
    epid: unitId,
    sn: uniCode,
    dwIds: String(buyerId),
    suppShopId: shopId,
    suppEpid: unitId,
    suppSn: uniCode,
    suppId: own?.id ?? 0,
    suppName: own?.name ?? '',
    ...sumsOf(bills.filter((bill) => !isOrder(bill))),
  };
}

const listShops: Handler<AskedPart> = (form, session) => {
  const shops = groupedBy(tradeWith({}, session), ({ seller }) => seller.shopId);
  const isFound = searchIn(form);
  // Who may not see suppliers gets every shop whatever he searches for, since hits and misses
  // would tell him the names that `seen` takes away.
  const all = [...shops.values()]
    .map((bills) => shopRow(bills, session))
    .filter(
      ({ mpErpName, shopName, suppName }) =>
        !maySee(Generals.provider, session) || isFound(mpErpName, shopName, suppName),
    );
  // Adds up all shops found, not just the part shown, and rounds once at the end.
  const sumUp = (name: 'billCount' | 'totalNum' | 'totalSum') =>
    roundMoney(all.reduce((total, row) => total + row[name], 0));
  const sum = {
    billCount: sumUp('billCount'),
    totalNum: sumUp('totalNum'),
    totalSum: sumUp('totalSum'),
  };
  return listOf(all, shownPart(all, form), sum, session);
};

const shopData: HandlerOf<'vx-mp-getUserShopBuyData'> = (form, session) => {
  // Orders are left out only of the sums in `shopRow`, so a shop with nothing but orders still has
  // a row. Without any bills the answer is an empty object, as `shopRow` needs a first one.
  const bills = tradeWith({ mpErpId: form.mpErpId }, session);
  return bills.length ? seen(shopRow(bills, session), session) : {};
};

const shopSums: HandlerOf<'vx-mp-sumEsBillShopInfo'> = (form, session) =>
  seen(sumsOf(boughtFrom({ mpErpId: form.mpErpId }, session)), session);

const { query } = Features.purchase;

export default {
  'vx-rofa-eb-trustLogin': allow(query, (_form, session) => ({
    slbUrl: `${session.origin}/mp`,
    sessionId: pageToken(session, 'platform'),
  })),
  'vx-mp-shopList': allow(query, listShops),
  'vx-mp-getUserShopBuyData': allow(query, ofOne('mpErpId', shopData)),
  'vx-mp-sumEsBillShopInfo': allow(query, ofOne('mpErpId', shopSums)),
} satisfies Handlers;
