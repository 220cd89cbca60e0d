import { withConsent } from '../../../bill/refund/withConsent';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import type { SaveKey } from '../../../core/saving/SaveKey';
import { stores } from '../../../core/stores';
import { GoodsApi } from '../../GoodsApi';
import type { SkuStock } from '../GoodsDetail';

/**
 * Makes the shop's stock of a style what somebody has counted, and tells whoever shows it. What was sold since he saw the
 * former number stays sold.
 */
export async function correctStock(
  saveKey: SaveKey,
  spuId: number | string,
  counted: readonly SkuStock[],
) {
  const invId = counted[0].invId ?? stores.commonStore.shopId;
  const billDetails = counted.map(({ colorId, sizeId, stockNum, seenNum }) => ({
    tenantSpuId: spuId,
    colorId,
    sizeId,
    commitNum: stockNum,
    seenNum,
  }));
  await saveKey.save((hashKey, id) =>
    withConsent((consent) => {
      const form = { invId, billDetails, ...(id && { id }), ...(consent && { consent }) };
      return GoodsApi.adjustInv({ jsonParam: form, hashKey });
    }),
  );
  EventBus.emit(EventTypes.REFRESH_GOODS_INV, { spuId });
}
