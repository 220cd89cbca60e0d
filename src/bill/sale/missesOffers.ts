import { ActivitySvc } from '../../core/ActivitySvc';
import { isCheaper, timeLimitPrice, timeLimitRulesOf } from '../editor/linePrice';
import type { SaleEditorStore } from './SaleEditorStore';
import { IN_PROGRESS } from './SalePromotions';

/** Whether a sale of the same goods would cost less today: an order takes no offers. */
export async function missesOffers({ detailItems, promotions }: SaleEditorStore) {
  if (!detailItems.length) return false;
  const { main, details } = promotions.question;
  const [limited, reached] = await Promise.all([
    ActivitySvc.timeLimitDiscounts(IN_PROGRESS),
    ActivitySvc.match({ jsonParam: { main: { ...main, id: undefined }, details } }),
  ]);
  if (reached.data?.rows?.some(({ reachedAct }) => reachedAct)) return true;
  const rules = timeLimitRulesOf(limited.data?.rows ?? []);
  return detailItems.some(({ goodsItem, price, realPrice }) => {
    const rule = goodsItem.isSpecialPrice ? undefined : rules.get(goodsItem.tenantSpuId);
    return rule && isCheaper(rule, price) && timeLimitPrice(rule, price) < realPrice;
  });
}
