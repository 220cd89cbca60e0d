/*
 * Fetches the details of one style and reduces them to a name, a code, a small picture and titled
 * values, the two specs before the prices.
 */
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import { GoodsApi } from '../GoodsApi';
import type { PriceField } from './GoodsDetail';
import { sightOfPrice } from './goodsRights';

/** A short description of any goods, with the prices that the user may see. */
export async function loadOtherShopGoods(id: number | string) {
  const { spuCommonDto, spuExtraDto } = await GoodsApi.fetchGoodsDetails(id);
  const { spec1, spec2 } = stores.commonStore;
  const prices = stores.priceTypeStore.availablePriceList.flatMap(({ codeValue, codeName }) => {
    // A codeValue of 2 gives "stdprice2", which is both the price's field in the record and the
    // key of the right to see it.
    const field = `stdprice${codeValue}` as PriceField;
    const isSeen = PermissionSvc.hasPermission(sightOfPrice[field]);
    // The empty list makes flatMap drop the price together with its title, so no blank row
    // remains.
    return isSeen ? { title: codeName, value: spuCommonDto[field] } : [];
  });
  return {
    name: spuCommonDto.name,
    code: spuCommonDto.code,
    imageSource: { uri: getUrlFromAllByHeight.docURLWithWH(spuExtraDto.docId, 100, 100) },
    otherItems: [
      { title: spec1.name, value: spuCommonDto.vxCaption?.colorIds },
      { title: spec2.name, value: spuCommonDto.vxCaption?.sizeIds },
      ...prices,
    ],
  };
}
