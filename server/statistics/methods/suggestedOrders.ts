import { Features } from '../../../src/core/rights/Features';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, may, type Right } from '../../core/people/rights';
import { reportShops } from '../../core/records/reportScope';
import { suggestions } from '../../stock/replenishment';
import { suggestedPage } from '../suggestedGoods';
import { taggedGoods } from '../taggedGoods';

/** Styles of which more should be ordered, with their colours and sizes; of a tag or of all goods. */
const replenishment: HandlerOf<'vx-rofa-fetchSpuReplenishmentList', 'shopIds' | 'tagName'> = (
  { tagName, shopId, ...form },
  session,
) => {
  const shops = reportShops({ shopIds: form.shopIds ?? shopId }, session);
  const ofTag = tagName
    ? new Set(taggedGoods(tagName, shops, session).map(({ id }) => id))
    : undefined;
  const found = shops.flatMap((shop) => suggestions({ ...session, shopId: shop }, ofTag));
  return suggestedPage(found, ({ replenishNum }) => replenishNum, form, session);
};

/** Who orders goods may ask what to order, as may who analyses them. */
const mayReplenish: Right = (_form, session) => {
  const { purchase, purchaseOrder, diary } = Features;
  const rights = [purchase.add, purchaseOrder.add];
  return rights.some((right) => may(right, session)) ? [] : diary.goodsAnalyze;
};

export default {
  'vx-rofa-fetchSpuReplenishmentList': allow(mayReplenish, replenishment),
} satisfies Handlers;
