import type { Json } from '../../core/Json';
import type { MessageMainType, MessageSubType } from '../../message/messageKinds';
import { operation, type Rows } from '../../net/operation';
import type { ReplenishmentRule } from '../../statistics/tags/smartTagRule';

/** By which days the server makes its suggestions. */
export interface Strategy {
  planSalesDays: number;
  replenishmentRule?: ReplenishmentRule;
  salesWarningDays: number;
  unsalableWarningDays: number;
  actPreSetDays: number;
}

/** Unread messages by their heads and kinds. */
type Counts = { [main in MessageMainType]?: { [kind in MessageSubType]?: { unReadCnt?: number } } };

const getStrategy = operation<Strategy>('vx-rofa-operations-assistant-getStrategy');

export const OperationsSvc = {
  unreadCounts: operation<Counts | null>('vx-rofa-operations-assistant-msgCenter'),

  async strategy(operationType: MessageSubType): Promise<Strategy> {
    const { data } = await getStrategy({ operationType });
    return data;
  },
  saveStrategy: operation('vx-rofa-operations-assistant-saveStrategy'),

  moveSpuList: operation<Rows<Json>>('vx-rofa-operations-assistant-moveSpuList'),
  marketSpuList: operation<Rows<Json>>('vx-rofa-operations-assistant-marketSpuList'),
};
