import { stores } from '../../core/stores';
import { MATERIALS, type RowValue } from '../editor/goodsProperties';
import type { BatchAddGoodsStore } from './BatchAddGoodsStore';
import { isPriceKey, scopeOf, stockKey } from './batchAddProps';

const NOT_OF_GOODS = ['priceHasUpdate', 'directInv', 'isPublic', 'spuGroup'];

/** One new goods as the goods editor would send it. */
function goodsForm(store: BatchAddGoodsStore, uniqueID: string) {
  const colors = store.spec1.get(uniqueID) ?? [];
  const sizes = store.spec2.get(uniqueID) ?? [];
  const skus = colors.flatMap((color) =>
    sizes.map((size) => ({
      colorId: color.codeValue,
      sizeId: size.codeValue,
      key: stockKey(color, size),
    })),
  );
  const props = new Map([...store.commonProps, ...(store.goodsItems.get(uniqueID) ?? [])]);
  const spuCommonDto: Record<string, RowValue> = {
    colorIds: colors.map(({ codeValue }) => codeValue).join(),
    sizeIds: sizes.map(({ codeValue }) => codeValue).join(),
  };
  const spuExtraDto: Record<string, RowValue> = {
    docId: store.pictures.get(uniqueID)?.form.docId,
  };
  const spuProps: { propTypeId: number; propId: number }[] = [];
  const form = { spuCommonDto, spuExtraDto, spuProps };
  for (const [key, { value }] of props) {
    if (NOT_OF_GOODS.includes(key)) continue;
    const typed = isPriceKey(key) ? Number(value) || 0 : value;
    if (MATERIALS[key]) spuProps.push({ propTypeId: MATERIALS[key], propId: Number(value) });
    else form[scopeOf(key)][key] = typeof typed === 'string' ? typed.trim() : typed;
  }
  return {
    ...form,
    spuBarcodes: skus.flatMap(({ key, ...sku }) => {
      const barcode = store.barcodes.get(uniqueID)?.get(key);
      return barcode && store.uiConfig.showBarcode ? { ...sku, barcode } : [];
    }),
    stock: skus.map(({ key, ...sku }) => ({ ...sku, stockNum: store.numOf(uniqueID, key) ?? 0 })),
  };
}

/** Where all shops have the same group, shared goods are for shops that are opened later, too. */
const hasSeveralGroups = () =>
  new Set(stores.commonStore.shops.flatMap(({ spuGroups }) => spuGroups || [])).size > 1;

/** All new goods with what holds for the whole batch. */
export function batchForm(store: BatchAddGoodsStore) {
  const common = (key: string) => store.commonProps.get(key)?.value;
  return {
    spus: store.ids.map((id) => goodsForm(store, id)),
    directInv: Number(common('directInv') ?? 1),
    isPublic: common('isPublic') ? 1 : 0,
    spuGroup: hasSeveralGroups() ? store.spuGroup : common('spuGroup'),
  };
}
