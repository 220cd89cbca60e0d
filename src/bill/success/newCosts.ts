import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsQuery } from '../../db/GoodsQuery';
import { withGoods } from '../../goods/editor/withGoods';
import type { BillResult } from '../editor/BillResult';
import { BillQueryApi } from '../history/BillQueryApi';
import { paidPrice, paidShare } from '../paidPrice';

/** Goods that came at another price than their page says. They go on costing that until somebody changes it. */
export interface NewCost {
  goodsId: number;
  name: string;
  /** What their page says. */
  former: number;
  cost: number;
}

/** What of a saved purchase the user can take over. Where colours and sizes differ, there is no single price. */
export async function findNewCosts(
  { ids, val, formerlyPriced }: Pick<BillResult, 'ids' | 'val' | 'formerlyPriced'>,
  isWanted: () => boolean,
) {
  const found: NewCost[] = [];
  const mayChange = PermissionSvc.hasPermission(Features.goods.goodsEditPurPrice);
  if (!seesCosts() || !mayChange) return found;
  // The purchase may have filled in what goods cost.
  await DbSyncSvc.execTasks(['dres_style'], true);
  for (const id of String(ids ?? val).split(',')) {
    const form = { id: Number(id), isPend: 0, wrapper: true };
    const { main, details = [] } = (await BillQueryApi.loadOrderDetail(form)).data;
    const share = paidShare(details, main.favorMoney);
    const lines = details.filter(
      ({ num, realPrice, tenantSpuId }) =>
        num > 0 && realPrice > 0 && !formerlyPriced?.includes(tenantSpuId),
    );
    const styles = await GoodsQuery.getGoodsWithIDs(lines.map((line) => line.tenantSpuId));
    for (const { tenantSpuId: goodsId, name, purPrice: former } of styles) {
      const own = lines.filter(({ tenantSpuId }) => tenantSpuId === goodsId);
      const [price, ...others] = new Set(own.map(({ realPrice }) => realPrice));
      const cost = paidPrice(price, share, stores.commonStore.priceScale);
      if (!former || others.length || [price, cost].includes(former)) continue;
      if (!isWanted()) return [];
      // A shop can hide that row, and a chain keep its prices.
      const isOpen = await withGoods({ type: 'edit', goodsId }, ({ layout }) =>
        layout.openKeys.has('purPrice'),
      );
      if (isOpen) found.push({ goodsId, name, former, cost });
    }
  }
  return found;
}

/** Only the cost: selling prices stand on labels, and change where they are seen. What was changed since stays. */
export const takeOverCost = ({ goodsId, former, cost }: NewCost) =>
  withGoods({ type: 'edit', goodsId }, async (card) => {
    if (card.getPropertyFormValue('purPrice') !== former) return;
    card.changeProperty('purPrice', cost);
    card.saving.isDeliveryCost = true;
    await card.saving.save();
  });

export function newCostsText([{ name, cost, former }, ...others]: readonly NewCost[]) {
  return others.length
    ? t('newCosts', { num: others.length + 1 })
    : t('newCost', { name, cost: moneyText(cost), former: moneyText(former) });
}

export async function takeOverCosts(costs: readonly NewCost[]) {
  await withLoading(async () => {
    for (const one of costs) await takeOverCost(one);
  });
  Toast.success(t('saveSuccess'));
}
