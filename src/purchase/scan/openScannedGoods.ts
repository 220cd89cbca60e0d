import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import type { Json } from '../../core/Json';
import type { GoodsDetail } from '../../goods/editor/GoodsDetail';
import { MATERIALS } from '../../goods/editor/goodsProperties';
import { extraPropsKeys } from '../../goods/editor/ScanStorageTypes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import type { ScanStyle } from './ScanStyle';

interface Opened {
  store: ScanStorageStoreV2;
  style: ScanStyle;
  navigation: ScreenProps['navigation'];
}

const { docURL, originDocURL } = getUrlFromAllByHeight;

const idsOf = (style: ScanStyle, field: 'colorId' | 'sizeId') =>
  [...new Set(style.leftRows.map((row) => row[field]))].join();

/** The style as new goods, with all that is known of it. */
function detailOf({ store, style }: Opened): GoodsDetail {
  const { name, code, purPrice, docIds, leftRows } = style;
  const chosen = (key: string) => store.propertyOf(style, key);
  return {
    tenantSpuId: 0,
    ver: 0,
    spuCommonDto: {
      id: 0,
      flag: 1,
      name,
      code,
      purPrice,
      ...store.prices.pricesOf(style),
      colorIds: idsOf(style, 'colorId'),
      sizeIds: idsOf(style, 'sizeId'),
    },
    spuExtraDto: {
      ...Object.fromEntries(extraPropsKeys.map((key) => [key, chosen(key)?.value])),
      vxCaption: Object.fromEntries(extraPropsKeys.map((key) => [key, chosen(key)?.showValue])),
      docId: docIds.join(),
      vxDocCaptions: {
        docId: docIds.map((id) => ({ org: [originDocURL(id)], h120: [docURL(id)] })),
      },
    },
    spuProps: Object.entries(MATERIALS).flatMap(([key, propTypeId]) => {
      const propId = Number(chosen(key)?.value);
      return propId ? { propTypeId, propId } : [];
    }),
    spuBarcodes: style.takesBarcodes
      ? leftRows.flatMap(({ colorId, sizeId, barcode }) =>
          barcode ? { colorId, sizeId, barcode } : [],
        )
      : [],
  };
}

/** Opens the goods editor for a style, which hands back what it has saved. */
export function openScannedGoods(opened: Opened) {
  const { store, style, navigation } = opened;
  const { record, edit, isStrictMatch } = style;
  const goodsId = edit.goodsId ?? (isStrictMatch ? record.localTenantSpuId : undefined);
  navigation.navigate('GoodsEditScreen', {
    type: goodsId ? 'edit' : 'add',
    goodsId,
    isScan: true,
    storageType: store.storageType,
    scanOriginalData: {
      prewItem: { colorSizeDetails: style.leftRows },
      data: style.leftRows,
      cutomEditItem: { ...store.prices.pricesOf(style), purPrice: style.purPrice },
      ...(!goodsId && { detail: detailOf(opened) }),
    },
    // While the editor was open the style may have been taken off.
    onAddSuccess: (result: Json) => {
      if (!style.isRemoved) store.edits.updateGoods(style, result);
    },
  });
}
