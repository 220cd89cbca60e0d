import { DbSvc } from '../../db/DbSvc';
import { GoodsQuery } from '../../db/GoodsQuery';
import { AiTryOnApi } from './AiTryOnApi';

/** A style that customers can try on: it is on sale and has a picture. */
export async function shareableStyle(goodsId: number | string) {
  await DbSvc.getInstance().ready();
  const [style] = await GoodsQuery.getGoodsWithIDs([goodsId]);
  if (!style?.docId || Number(style.flag) !== 1) return undefined;
  const { data } = await AiTryOnApi.fetchEntranceConfig();
  return data?.showFlag === 0 ? undefined : style;
}

export type ShareableStyle = NonNullable<Awaited<ReturnType<typeof shareableStyle>>>;
