import { defaultUnit } from '../core/defaultUnit';
import { AppLogger } from '../core/usage/AppLogger';
import { DbSyncSvc } from './DbSyncSvc';
import { DictSvc } from './DictSvc';
import type { GoodsClassItem } from './GoodsClassItem';
import { GoodsClassQuery } from './GoodsClassQuery';
import { GoodsItem } from './GoodsItem';
import { type GoodsFilter, GoodsQuery, type SpuRow } from './GoodsQuery';
import { isIn } from './isIn';
import { ProviderQuery } from './ProviderQuery';
import { SkuQuery } from './SkuQuery';
import type { SqlCondition } from './SqlCondition';
import { selectFrom } from './selectFrom';
import type { DictItem } from './tables/DictItem';
import type { Sku } from './tables/Sku';
import { SpuDetail } from './tables/SpuDetail';

type Id = number | string;

/** What a saved bill names of a line's goods. */
export interface GoodsLine {
  tenantSpuId: Id;
  colorId?: Id | null;
  sizeId?: Id | null;
  unit?: Id | null;
  /** What goods are called, and cost, that only another shop has in its lists. */
  elsewhere?: { name: string; code: string; price1: number };
}

interface GoodsItemsFilter extends GoodsFilter {
  getBarcode?: boolean;
  /** Conditions on the price rows of a style, naming the columns under the alias "sku". */
  skuBrackets?(isSpecial: boolean): SqlCondition | undefined;
}

interface Variant {
  color?: DictItem;
  size?: DictItem;
  unit?: DictItem;
  sku?: Sku;
}

function toGoodsItem(spu: SpuRow, { color, size, unit, sku }: Variant = {}) {
  const priceBySku = Boolean(spu.priceBySku);
  return new GoodsItem({
    spuID: spu.id,
    tenantSpuId: spu.tenantSpuId,
    code: spu.code,
    name: spu.name,
    colorIDs: spu.colorIds,
    sizeIDs: spu.sizeIds,
    price1: spu.stdprice1,
    price2: spu.stdprice2,
    price3: spu.stdprice3,
    price4: spu.stdprice4,
    price5: spu.stdprice5,
    purchasePrice: spu.purPrice,
    docId: spu.docId,
    classId: spu.classId,
    suppId: spu.suppId,
    brandId: spu.brandId,
    seasonId: spu.season,
    unit: spu.unit,
    unitName: unit?.codeName ?? spu.unitInfo?.codeName ?? defaultUnit.name,
    special: spu.special,
    discount: spu.discount,
    marketDate: spu.marketDate,
    servFlag: spu.servFlag,
    providerName: spu.provider?.name,
    colorID: color?.codeValue,
    colorName: color?.codeName,
    sizeID: size?.codeValue ?? 0,
    sizeName: size?.codeName,
    priceBySku,
    skuItem: priceBySku ? sku : undefined,
  });
}

const codesOf = (text: string) => new Set(text.split(',').filter(Boolean).map(Number));

/** The entries of the list that a style names, in the list's order. */
function entriesOf(list: DictItem[], codes: string) {
  const named = codesOf(codes);
  return list.filter((entry) => named.has(entry.codeValue));
}

function variantsOf(spu: SpuRow, colors: DictItem[], sizes: DictItem[]): Variant[] {
  const own = entriesOf(sizes, spu.sizeIds);
  return entriesOf(colors, spu.colorIds).flatMap((color): Variant[] =>
    own.length ? own.map((size) => ({ color, size })) : [{ color }],
  );
}

async function pricedVariants(
  spu: SpuRow,
  colors: DictItem[],
  sizes: DictItem[],
  { orderBy, skuBrackets }: GoodsItemsFilter,
): Promise<Variant[]> {
  const isSpecial = spu.special === 1;
  const rows = await SkuQuery.getSKUItemsWithSPUId(
    spu.tenantSpuId,
    orderBy?.skuOrder?.(isSpecial),
    skuBrackets?.(isSpecial),
  );
  if (!rows.length) return variantsOf(spu, colors, sizes);
  return rows.flatMap((sku) => {
    const color = colors.find((entry) => entry.codeValue === sku.colorId);
    const size = sizes.find((entry) => entry.codeValue === sku.sizeId);
    return color ? [{ color, size, sku }] : [];
  });
}

const distinctIds = (ids: (Id | null | undefined)[]) => [
  ...new Set(ids.map(Number).filter((id) => id > 0)),
];

async function readLines(lines: readonly GoodsLine[]) {
  const spuIds = distinctIds(lines.map((line) => line.tenantSpuId));
  const colorIds = distinctIds(lines.map((line) => line.colorId));
  const sizeIds = distinctIds(lines.map((line) => line.sizeId));
  const unitIds = distinctIds(lines.map((line) => line.unit));
  const [styles, colors, sizes, units] = await Promise.all([
    GoodsQuery.getGoodsWithIDs(spuIds),
    DictSvc.getAllColorItems(colorIds.join()),
    DictSvc.getAllSizeItems(sizeIds.join()),
    DictSvc.getAllUnitItems(unitIds.join()),
  ]);
  return {
    styles,
    colors,
    sizes,
    units,
    isComplete:
      styles.length === spuIds.length &&
      colors.length === colorIds.length &&
      sizes.length === sizeIds.length,
  };
}

const byCode = (entries: DictItem[]) => new Map(entries.map((entry) => [entry.codeValue, entry]));

/** Goods as pickers, scanners and bills need them, from the local tables. */
export const GoodsSvc = {
  /** Goods items by colour and size of the styles that pass the filter; a page counts styles. */
  async fetchGoodsItemsWithParams(filter: GoodsItemsFilter): Promise<GoodsItem[]> {
    return (await GoodsSvc.fetchGoodsPage(filter)).items;
  },

  /** A page with fewer styles than wanted is the last one, also where some of them have no items. */
  async fetchGoodsPage(filter: GoodsItemsFilter) {
    const items: GoodsItem[] = [];
    const styles = await GoodsQuery.getGoodsItems(filter);
    if (!styles.length) return { items, styleCount: 0 };
    const [colors, sizes] = await Promise.all([
      DictSvc.getAllColorItemsWithCache(),
      DictSvc.getAllSizeItemsWithCache(),
    ]);
    for (const spu of styles) {
      const variants = spu.priceBySku
        ? await pricedVariants(spu, colors, sizes, filter)
        : variantsOf(spu, colors, sizes);
      items.push(...variants.map((variant) => toGoodsItem(spu, variant)));
    }
    if (filter.getBarcode) await GoodsSvc.fetchBarcodeOfItems(items);
    return { items, styleCount: styles.length };
  },

  /** One goods item for each style, without colour and size. */
  async fetchSPUGoodsItemsWithParams(filter: GoodsFilter): Promise<GoodsItem[]> {
    return (await GoodsQuery.getGoodsItems(filter)).map((spu) => toGoodsItem(spu));
  },

  async goodsWithIds(ids: readonly Id[]): Promise<GoodsItem[]> {
    return (await GoodsQuery.getGoodsWithIDs(ids)).map((spu) => toGoodsItem(spu));
  },

  async fetchSPUGoodsItemWithID(spuId: Id, withBarcode = false): Promise<GoodsItem | undefined> {
    const spu = await GoodsQuery.getGoodsWithID(spuId);
    if (!spu) return;
    const item = toGoodsItem(spu);
    if (withBarcode) item.barcode = spu.barCode;
    return item;
  },

  /** Every colour and size of one style. */
  async fetchGoodsItemsWithID(id: Id, getBarcode = false): Promise<GoodsItem[]> {
    const spu = await GoodsQuery.getGoodsWithID(id);
    if (!spu) return [];
    const [colors, sizes] = await Promise.all([
      DictSvc.getAllColorItems(spu.colorIds),
      DictSvc.getAllSizeItems(spu.sizeIds),
    ]);
    const items = variantsOf(spu, colors, sizes).map((variant) => toGoodsItem(spu, variant));
    if (getBarcode) await GoodsSvc.fetchBarcodeOfItems(items);
    return items;
  },

  /** Every colour and size of the style in use that has this number. */
  async fetchStyleVariants(code: string): Promise<GoodsItem[]> {
    const spu = await GoodsQuery.getGoodsWithCode(code);
    return spu?.flag === 1 ? GoodsSvc.fetchGoodsItemsWithID(spu.id, true) : [];
  },

  /** Sets the barcode of each item that has one. */
  async fetchBarcodeOfItems(items: readonly GoodsItem[]) {
    const details = await selectFrom(SpuDetail, 'detail', {
      conditions: [
        isIn('detail.tenantSpuId', distinctIds(items.map((item) => item.tenantSpuId))),
        { where: 'detail.flag = 1' },
      ],
    });
    const barcodes = new Map(
      details.map((row) => [`${row.tenantSpuId}_${row.colorId}_${row.sizeId}`, row.barcode]),
    );
    for (const item of items) item.barcode = barcodes.get(item.key);
  },

  /**
   * One goods item for each bill line, in the lines' order. What is missing here is fetched from
   * the server once; a style that the server doesn't know either leaves an item with the line's ids.
   */
  async batchFetchGoodsItem(
    lines: readonly GoodsLine[],
    withProvider = false,
  ): Promise<GoodsItem[]> {
    let found = await readLines(lines);
    if (!found.isComplete) {
      AppLogger.logDefault('GoodsSvc 批量获取货品数据有缺失，重新同步数据');
      await DbSyncSvc.execTasks(
        ['dres_style', 'dres_style_detail', 'sc_dict', 'sc_user_cust'],
        true,
      );
      found = await readLines(lines);
      if (!found.isComplete) {
        AppLogger.logDefault('GoodsSvc 重新同步数据后，批量获取货品数据还是有缺失');
      }
    }
    if (withProvider) {
      const providers = await ProviderQuery.getProviderWithIDs(
        distinctIds(found.styles.map((spu) => spu.suppId)),
      );
      for (const spu of found.styles) {
        spu.provider = providers.find((provider) => provider.id === spu.suppId);
      }
    }

    const styles = new Map(found.styles.map((spu) => [spu.id, spu]));
    const colors = byCode(found.colors);
    const sizes = byCode(found.sizes);
    const units = byCode(found.units);
    return lines.map((line) => {
      const spu = styles.get(Number(line.tenantSpuId));
      const variant = {
        color: colors.get(Number(line.colorId)),
        size: sizes.get(Number(line.sizeId)),
        unit: units.get(Number(line.unit)),
      };
      if (spu) return toGoodsItem(spu, variant);
      return new GoodsItem({
        ...line.elsewhere,
        spuID: Number(line.tenantSpuId),
        tenantSpuId: Number(line.tenantSpuId),
        colorID: Number(line.colorId) || undefined,
        colorName: variant.color?.codeName,
        sizeID: Number(line.sizeId),
        sizeName: variant.size?.codeName,
        unit: Number(line.unit),
        unitName: variant.unit?.codeName ?? defaultUnit.name,
      });
    });
  },

  /**
   * What a scanned code stands for: the whole code, else a code of 13 characters without its
   * leading "0", else the code without its last characters, as many as each of `trimLengths` says.
   */
  async fetchGoodsItemWithBarcode(
    barcode: string,
    trimLengths: readonly number[] = [],
  ): Promise<GoodsItem | undefined> {
    const { code, detail } = await findByBarcode(barcode, trimLengths);
    const spu = detail?.spu;
    if (!detail || spu?.flag !== 1) return;

    const { colorId, sizeId } = detail;
    const prices = spu.priceBySku ? await SkuQuery.getSKUItemsWithSPUId(spu.tenantSpuId) : [];
    const item = toGoodsItem(spu, {
      color: detail.color ?? undefined,
      size: detail.size ?? undefined,
      sku: prices.find((sku) => sku.colorId === colorId && sku.sizeId === sizeId),
    });
    item.barcode = code;
    return item;
  },

  /** The style of a barcode that isn't sold any more, but could be. */
  async fetchStoppedGoods(barcode: string, trimLengths?: readonly number[]) {
    const { detail } = await findByBarcode(barcode, trimLengths);
    return detail?.spu?.flag === 0 ? detail.spu : undefined;
  },

  getNoColorItem: DictSvc.getNoColorItem,
  getNoSizeItem: DictSvc.getNoSizeItem,

  async availableGoodsClassItems(): Promise<GoodsClassItem[]> {
    const classes = await GoodsClassQuery.availableGoodsClassItems();
    return classes.map((item) => ({
      id: item.id,
      name: item.name,
      namepy: item.namePy,
      level: item.level,
      parentId: item.parentId,
      hasChild: Boolean(item.hasChild),
      rem: item.rem,
    }));
  },

  /** Those of the styles that the shop has. Deleted ones stay on the device for old bills. */
  async checkContainSpuItemWithSPUDs(spuIds: readonly Id[]) {
    const found = await GoodsQuery.getGoodsWithIDs(spuIds);
    return found.filter(({ flag }) => Number(flag) >= 0);
  },
};

/** A colour and size by its barcode, in use or not. Of a scanned code some last characters may not count. */
async function findByBarcode(barcode: string, trimLengths: readonly number[] = []) {
  let code = barcode.trim();
  let detail = code ? await GoodsQuery.getGoodsDetailWithBarcodeTrim(code) : undefined;
  if (!detail && code.length === 13 && code.startsWith('0')) {
    code = code.slice(1);
    detail = await GoodsQuery.getGoodsDetailWithBarcodeTrim(code);
  }
  for (const length of trimLengths) {
    if (detail) break;
    // An empty rest would match goods without a barcode.
    if (length >= code.length) continue;
    const cut = code.slice(0, code.length - length);
    detail = await GoodsQuery.getGoodsDetailWithBarcodeTrim(cut);
    if (detail) AppLogger.logDefault(`条码规则匹配->finnalyCode:${cut} charLen:${length}`);
  }
  detail ??= code ? await GoodsQuery.getGoodsDetailWithGbCode(barcode.trim()) : undefined;
  return { code, detail };
}
