import { DictSvc } from '../../db/DictSvc';
import { GoodsClassQuery } from '../../db/GoodsClassQuery';
import { ProviderQuery } from '../../db/ProviderQuery';
import type { GoodsDetail } from './GoodsDetail';
import { CHOSEN, MATERIALS, materialCodes } from './goodsProperties';

type Goods = Partial<Pick<GoodsDetail, 'spuExtraDto' | 'spuProps'>>;

async function namesOf(key: string, codes: string) {
  if (key === 'classId') {
    return (await GoodsClassQuery.getGoodsClassItemsByIDs(codes.split(','))).map(
      ({ name }) => name,
    );
  }
  if (key === 'orgSuppId') return [(await ProviderQuery.getProviderWithID(codes))?.name ?? ''];
  const dictKey = DictSvc.getDictTypeByKey(key) ?? '';
  const entries = await DictSvc.getItems(dictKey, { IDs: codes, all: true, unused: true });
  return entries.map(({ codeName }) => codeName);
}

/** Names the properties of goods by the device's dictionaries, where the server tells only their codes. */
export async function withPropertyNames<Given extends Goods>(goods: Given): Promise<Given> {
  const { spuExtraDto, spuProps } = goods;
  if (!spuExtraDto || spuExtraDto.vxCaption) return goods;
  const chosen = CHOSEN.map((key) => [key, String(spuExtraDto[key] ?? '')] as const);
  const materials = Object.entries(MATERIALS).map(
    ([key, typeId]) => [key, materialCodes(typeId, spuProps)] as const,
  );
  const known = [...chosen, ...materials].filter(([, codes]) => codes && codes !== '0');
  const names = await Promise.all(
    known.map(async ([key, codes]) => [key, (await namesOf(key, codes)).join()] as const),
  );
  return { ...goods, spuExtraDto: { ...spuExtraDto, vxCaption: Object.fromEntries(names) } };
}
