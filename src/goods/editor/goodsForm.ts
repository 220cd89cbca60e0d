import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { ChosenSpec } from '../specs/ColorSizeStore';
import { PRICE_FIELDS, type PriceField, type SkuId, type SkuPrices } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import { CHOSEN, COMMON, MATERIALS, TYPED } from './goodsProperties';
import { GoodsEditItemPermissionObj } from './goodsRights';
import { skuKey, skuPriceKey } from './skuKey';

const joined = (specs: readonly { codeValue: number }[]) =>
  specs.map(({ codeValue }) => codeValue).join();

/** Which colours and sizes the style has: the uniform ones where it has none of its own. */
function specsOf(store: GoodsEditStore) {
  const { isClothesIndustry, hasColorSize, colors, sizes, allColorCache, allSizeCache } = store;
  if (!isClothesIndustry) {
    const kept = store.type === 'edit' ? colors : colors.slice(0, 1);
    return { colorIds: joined(kept) || String(allColorCache), sizeIds: store.keptSizes };
  }
  if (!hasColorSize) return { colorIds: String(allColorCache), sizeIds: String(allSizeCache) };
  return { colorIds: joined(colors), sizeIds: joined(sizes) };
}

/** Each colour in each size. */
export function skusOf(store: GoodsEditStore): SkuId[] {
  const { colorIds, sizeIds } = specsOf(store);
  return colorIds
    .split(',')
    .flatMap((colorId) =>
      sizeIds.split(',').map((sizeId) => ({ colorId: Number(colorId), sizeId: Number(sizeId) })),
    );
}

const { hasPermission } = PermissionSvc;

/** The price that was entered for all; what the server has of edited goods it knows better. */
function commonPrice(store: GoodsEditStore, field: PriceField) {
  const price = store.getPropertyFormValue(field);
  const isKnown = store.type === 'edit' && price === store.originalData?.spuCommonDto[field];
  return isKnown ? undefined : price;
}

export function skuPrices(store: GoodsEditStore) {
  // Those that the user may not type the server works out again from the others.
  const fields = PRICE_FIELDS.filter(
    (field) => store.type !== 'edit' || hasPermission(GoodsEditItemPermissionObj[field]),
  );
  return skusOf(store).map((sku) => ({
    ...sku,
    ...Object.fromEntries(
      fields.flatMap((field) => {
        const price = store.stashPrices.get(skuPriceKey(field, sku)) ?? commonPrice(store, field);
        return price === undefined ? [] : [[field, price]];
      }),
    ),
  }));
}

/** The colours and sizes that nobody has given a retail price. */
export function skusWithoutPrice(store: GoodsEditStore): string[] {
  const mayEnter = store.type !== 'edit' || hasPermission(GoodsEditItemPermissionObj.stdprice1);
  if (!store.hasSkuPrices || !mayEnter) return [];
  const nameOf = (specs: readonly ChosenSpec[], code: number) =>
    specs.find(({ codeValue }) => codeValue === code)?.codeName;
  return skuPrices(store)
    .filter((sku: SkuPrices) => !Number(sku.stdprice1))
    .map(({ colorId, sizeId }) =>
      [nameOf(store.colors, colorId), nameOf(store.sizes, sizeId)].filter(Boolean).join('/'),
    );
}

/**
 * What a save sends: of goods that are there only what the form shows and lets one change. The server keeps
 * the rest, which others may have entered, or which this user can't see.
 */
export function goodsForm(store: GoodsEditStore) {
  const { layout, type, properties, pictures, hasSkuPrices } = store;
  const { labels } = store.stock;
  const open = layout.openKeys;
  const value = (key: string) => properties.get(key)?.codeValue ?? '';
  const values = (keys: readonly string[]) =>
    Object.fromEntries(keys.filter((key) => open.has(key)).map((key) => [key, value(key)]));
  const skus = skusOf(store);
  const setsSpecs =
    type === 'add' || ['colorId', 'colorIds', 'enableColorSize'].some((key) => open.has(key));
  const { docId, ...video } = pictures.form;
  const hasWarnings = open.has('invWarnMin|invWarnMax');
  const spuProps = Object.entries(MATERIALS).flatMap(([key, propTypeId]) =>
    open.has(key)
      ? String(value(key))
          .split(',')
          .map((propId) => ({ propTypeId, propId: Number(propId) }))
      : [],
  );
  return {
    spuCommonDto: {
      ...values(COMMON),
      ...(open.has('name') && { name: String(value('name')).trim() }),
      ...(setsSpecs && specsOf(store)),
    },
    spuExtraDto: {
      ...values([...TYPED, ...CHOSEN]),
      ...(open.has('priceBySku') && { priceBySku: hasSkuPrices }),
      ...(open.has('docId') && { docId }),
      ...((open.has('video') || (type === 'add' && video.videoId)) && video),
      ...(hasWarnings && { invWarnMin: value('invWarnMin'), invWarnMax: value('invWarnMax') }),
    },
    ...(spuProps.length && { spuProps }),
    ...((open.has('bacodeGroup') || type === 'add') && {
      // An emptied one is sent too: the server would keep what it has.
      spuBarcodes: skus.map((sku) => labels.get(skuKey(sku)) ?? { ...sku, barcode: '' }),
    }),
    ...(open.has('prices') && { skuPrices: skuPrices(store) }),
    ...(hasWarnings && { skuInvWarnings: store.skuInvWarnings }),
    ...(type === 'add' &&
      open.has('storageGroup') && {
        stock: skus.map((sku) => ({
          ...sku,
          stockNum: store.hasColorSize
            ? (store.storages.get(skuKey(sku))?.stockNum ?? 0)
            : store.stockNum,
        })),
        directInv: open.has('directInv') ? Boolean(value('directInv')) : true,
      }),
  };
}
