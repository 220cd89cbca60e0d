import { operation, type Rows } from '../../net/operation';
import type { ReplenishmentRule } from '../../statistics/tags/smartTagRule';
import type { SuggestionHead, SuggestionKind } from './suggestionKinds';

/** By which days the server makes its suggestions. */
export interface Strategy {
  planSalesDays: number;
  replenishmentRule?: ReplenishmentRule;
  salesWarningDays: number;
  unsalableWarningDays: number;
  actPreSetDays: number;
}

/** Unread messages by their heads and kinds. */
type Counts = { [main in SuggestionHead]?: { [kind in SuggestionKind]?: { unReadCnt?: number } } };

export interface Sku {
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
}

/** A shop that could sell what rests here. */
export interface Suggestion {
  shopId: number;
  name: string;
  num: number;
}

interface Goods {
  name: string;
  code: string;
  docId?: string;
  stockNum: number;
  /** The words by which they were found. */
  matchedTokens?: string[];
}

export interface MoveItem extends Sku, Goods {
  tenantSkuId: number;
  vxCaption?: { colorId?: string; sizeId?: string };
  moveSuggestions: Suggestion[];
}

/** Goods that have rested for too long, and what there will be of them. */
export interface MarketGoods extends Goods {
  tenantSpuId: number;
  puringNum: number;
  movingNum: number;
  totalStockNum: number;
  unsalableDay: number;
  lastSalesDate?: string;
}

const getStrategy = operation<Strategy>('vx-rofa-operations-assistant-getStrategy');

export const OperationsSvc = {
  unreadCounts: operation<Counts | null>('vx-rofa-operations-assistant-msgCenter'),

  async strategy(operationType: SuggestionKind): Promise<Strategy> {
    const { data } = await getStrategy({ operationType });
    return data;
  },
  saveStrategy: operation('vx-rofa-operations-assistant-saveStrategy'),

  moveSpuList: operation<Rows<MoveItem>>('vx-rofa-operations-assistant-moveSpuList'),
  marketSpuList: operation<Rows<MarketGoods>>('vx-rofa-operations-assistant-marketSpuList'),
};
