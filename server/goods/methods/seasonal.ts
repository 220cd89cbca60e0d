/*
 * Lists what a shop has in its seasonal stock, and moves goods between that and the ordinary
 * stock. A move picks styles, reads their colours and sizes where they lie, and posts them out of
 * one place and into the other under the id of one seasonalMove record. The list and the move back
 * find their styles by the same numbers, those of seasonalNums.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { type Moved, post, stockFlows } from '../../core/records/ledger';
import { once } from '../../core/records/once';
import { dateText, insert, pageOf, roundMoney } from '../../core/records/record';
import { bringBack } from '../deletedGoods';
import { byStyle, extraWorth } from '../extraWorth';
import { goodsOfChoice } from '../goodsRange';
import { checkPricesAsked, seenPrices } from '../seenPrices';
import { searchedWords, stylesFor } from '../styleFilter';

type Place = 'stock' | 'seasonal';

/**
 * The names to read from, while the flows are posted under the name of the place itself. They go
 * into the SQL as they are, so they must stay fixed words and never come from a form.
 */
const VIEWS: Record<Place, string> = { stock: 'stock', seasonal: 'seasonalStock' };

/**
 * What a shop has of each style in its seasonal stock. A size too many and one that is owed are 0 together,
 * and lie there nevertheless.
 */
const seasonalNums = ({ shopId }: Session) =>
  new Map(
    rows<{ id: number; num: number }>(
      `SELECT tenantSpuId id, sum(num) num FROM seasonalStock
       WHERE shopId = ? AND num <> 0 GROUP BY tenantSpuId`,
      shopId,
    ).map(({ id, num }) => [id, num]),
  );

/** Goods that lie in the seasonal stock, whether they are still sold or not. */
const listSeasonal: HandlerOf<
  'vx-dres-spu-listInSeasonalInv',
  'orderBy' | 'stdpriceGte' | 'stdpriceLte'
> = (form, session) => {
  // Comes before the search, since a range of prices in the form would tell something of prices
  // that the rows leave out.
  checkPricesAsked(form, session);
  const seen = seenPrices(session);
  const nums = seasonalNums(session);
  const seesCosts = maySee(Generals.purprice, session);
  // The form stands behind the default flags and may narrow them. Styles without an entry in nums
  // are dropped, but one whose sizes add up to 0 has an entry and stays.
  const found = stylesFor({ flags: '0,1', ...form }, session, () => nums)
    .filter(({ id }) => nums.has(id))
    .sort((a, b) => b.id - a.id);
  const matchedTokens = searchedWords(form);
  // Just this page gets captions; the total and the sums below go over everything found.
  const shown = pageOf(found, form);
  const sumOf = (value: (style: (typeof found)[0]) => number) =>
    roundMoney(found.reduce((sum, style) => sum + value(style), 0));
  const numOf = ({ id }: { id: number }) => nums.get(id) ?? 0;
  const extra = byStyle(extraWorth({ shops: [session.shopId], isSeasonal: true }, session));
  // The style's price for all pieces, and the difference for sizes with a price of their own. With
  // 3 pieces at 50, of which 2 cost 60, that is 150 + 20 = 170.
  const costOf = (style: (typeof found)[0]) =>
    numOf(style) * (style.purPrice ?? 0) + (extra.get(style.id) ?? 0);
  return {
    rows: withCaptions(shown, session).map(({ purPrice, ...style }) => ({
      ...seen(style),
      ...(seesCosts && { purPrice }),
      ...(matchedTokens.length && { matchedTokens }),
      invNum: numOf(style),
    })),
    total: found.length,
    sum: {
      invTotalNum: sumOf(numOf),
      ...(seesCosts && { invTotalCost: sumOf(costOf) }),
    },
  };
};

/** Moves all that the shop has of some goods from one stock to the other. */
const move = (from: Place, to: Place, bizType: number): Handler =>
  once(({ spuRange }, session) => {
    const { shopId } = session;
    // No shop in the query, or 0, means the shop of the session. Another one is refused, because
    // the move touches the session's shop alone.
    const askedShop = Number(spuRange?.spuQryParam?.shopId) || shopId;
    if (askedShop !== shopId) refuse('请切换到对应门店后再操作');
    const stock = from === 'seasonal' ? () => seasonalNums(session) : undefined;
    const styles = goodsOfChoice(spuRange ?? {}, session, stock);
    // Numbers below 0 are taken along, so an owed size moves too. The ids travel as one JSON
    // parameter, however many styles are chosen.
    const skus = rows<Moved>(
      `SELECT tenantSpuId, colorId, sizeId, num commitNum FROM ${VIEWS[from]}
       WHERE shopId = ? AND num <> 0 AND tenantSpuId IN (SELECT value FROM json_each(?))`,
      shopId,
      JSON.stringify(styles.map((style) => style.id)),
    );
    // Asks for rows and not for the total: sizes of 1 and -1 add up to 0 and are a move all the
    // same.
    if (!skus.length) refuse('所选货品没有可转移的库存');
    const totalNum = roundMoney(skus.reduce((sum, { commitNum }) => sum + commitNum, 0));
    const proDate = dateText();
    const { id } = insert('seasonalMove', { shopId, bizType, proDate, totalNum }, session);
    // Both sides are made from the same skus, so 5 pieces leave one place as -5 and reach the
    // other as 5.
    const flows = (what: Place, direction: 1 | -1) =>
      stockFlows(skus, shopId, direction).map((flow) => ({ ...flow, what }));
    post(id, proDate, [...flows(from, -1), ...flows(to, 1)]);
    bringBack(skus, session);
    return { val: id, totalNum };
  });

const { modifyInv } = Features.goods;

export default {
  'vx-dres-spu-listInSeasonalInv': listSeasonal,
  'vx-inv-trans-toSeasonalInv': allow(modifyInv, move('stock', 'seasonal', 3720)),
  'vx-inv-trans-backFromSeasonalInv': allow(modifyInv, move('seasonal', 'stock', 3820)),
} satisfies Handlers;
