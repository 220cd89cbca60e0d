import { useEffect, useState } from 'react';
import { type ShareableStyle, shareableStyle } from '../../ai/tryOn/shareableStyle';
import { loadInBackground } from '../../core/loading/loadAgain';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { GoodsApi, type SharedStyle } from '../GoodsApi';

interface GoodsShares {
  /** Where customers see the style, as far as the server has a page for it. */
  shared?: SharedStyle;
  /** What they can try on: it has a picture. */
  tryOnStyle?: ShareableStyle;
}

async function loadShared(tenantSpuId: number | string) {
  const { data } = await GoodsApi.getShareId({ jsonParam: { tenantSpuId } });
  return data?.shareUrl ? data : undefined;
}

/** On which ways a style can go to customers; none, and nothing is asked, where it is only looked at. */
export function useGoodsShares(goodsId: number | string, isOnlySeen = false): GoodsShares {
  const [shares, setShares] = useState<GoodsShares>({});

  useEffect(() => {
    let isCurrent = true;
    const note = (found: GoodsShares) => {
      if (isCurrent) setShares((known) => ({ ...known, ...found }));
    };
    setShares({});
    if (!isOnlySeen) {
      loadInBackground(async () => note({ shared: await loadShared(goodsId) }));
      loadInBackground(async () => note({ tryOnStyle: await shareableStyle(goodsId) }));
      // Whoever shares a member card next needn't wait for it.
      loadInBackground(() => AppMarketConfig.syncGetOsmState());
    }
    return () => {
      isCurrent = false;
    };
  }, [goodsId, isOnlySeen]);

  return shares;
}
