import { stores } from '../core/stores';
import { contains } from './contains';
import { DictType } from './DictType';
import { dbConfigure } from './dbConfigure';
import { isIn } from './isIn';
import type { SkuOrder } from './SkuQuery';
import type { SqlCondition } from './SqlCondition';
import { selectFrom } from './selectFrom';
import { DictItem } from './tables/DictItem';
import { Provider } from './tables/Provider';
import { Spu } from './tables/Spu';
import { SpuDetail } from './tables/SpuDetail';

/** A style with its unit entry and, where asked for, its supplier. */
export type SpuRow = Spu & { unitInfo?: DictItem | null; provider?: Provider | null };

export type SpuDetailRow = SpuDetail & {
  color: DictItem | null;
  size: DictItem | null;
  spu: SpuRow | null;
};

export interface GoodsOrder {
  props: keyof Spu;
  /** What counts in its place for goods on special offer. */
  specialProps?: keyof Spu;
  order: 'ASC' | 'DESC';
  /** The order of one style's rows in the price table. */
  skuOrder?(isSpecial: boolean): SkuOrder;
}

export interface GoodsFilter {
  filterStr?: string;
  /** 0 or nothing for all classes. The classes below it belong to it. */
  classID?: number | string;
  /** Counted in styles. */
  limit?: number;
  offset?: number;
  /** Accepted values by column of the style, such as `brandId`; other keys have no effect. */
  extraQueryData?: Record<string, unknown>;
  spuIds?: readonly (number | string)[];
  /** Leaves service goods out; true unless told otherwise. */
  filterServGoods?: boolean;
  orderBy?: GoodsOrder;
  /** Further conditions, naming the columns under the alias "spu". */
  brackets?: SqlCondition;
  querySupplier?: boolean;
  searchGbCode?: boolean;
}

/** Goods without a price of that type are sold at the retail one. */
const readFrom = (column: keyof Spu) =>
  /^stdprice[2-5]$/.test(column)
    ? `ifnull(nullif(spu.${column}, 0), spu.stdprice1)`
    : `spu.${column}`;

/** What a column says of the style, or for goods on special offer another one. */
export const styleColumn = (column: keyof Spu, ofSpecials = column) =>
  ofSpecials === column
    ? readFrom(column)
    : `CASE WHEN spu.special = 1 THEN ${readFrom(ofSpecials)} ELSE ${readFrom(column)} END`;

const entry = (alias: string, kind: 'unit' | 'color' | 'size', code: string) => ({
  table: DictItem,
  on: `${alias}.typeId = ${DictType[kind]} AND ${alias}.codeValue = ${code}`,
});

const unitInfo = entry('unitInfo', 'unit', 'spu.unit');
const provider = { table: Provider, on: 'provider.id = spu.suppId' };

/** Of the class and everything below it, stopped classes too: their goods are still sold. */
function classCondition(classID: GoodsFilter['classID']): SqlCondition | false {
  const topClass = Number(classID);
  return (
    !!topClass && {
      where: `spu.classId IN (
        WITH RECURSIVE "below" ("id") AS (
          SELECT :topClass
          UNION SELECT "lower"."id" FROM "goods_class" "lower"
            JOIN "below" ON "lower"."parentId" = "below"."id"
        )
        SELECT "id" FROM "below")`,
      parameters: { topClass },
    }
  );
}

function textCondition(text: string | undefined, searchGbCode = false): SqlCondition | undefined {
  if (!text) return;
  const columns = ['spu.code', 'spu.name', 'spu.codepy', 'spu.barCode'];
  const inStyle = contains(searchGbCode ? [...columns, 'spu.gbCode'] : columns, text);
  if (!stores.commonStore.searchGoodsWithBarcode) return inStyle;
  return {
    where: `(${inStyle.where} OR spu.id IN (
      SELECT "tenantSpuId" FROM "spu_detail"
      WHERE "barcode" >= :barcode AND "barcode" < :barcode || char(0x10ffff)))`,
    parameters: { ...inStyle.parameters, barcode: text.trim() },
  };
}

const columnConditions = (values: Record<string, unknown>) =>
  Object.entries(values).map(
    ([column, accepted]) =>
      column in Spu.columns &&
      Array.isArray(accepted) &&
      accepted.length > 0 &&
      isIn(`spu.${column}`, accepted),
  );

async function findOne(condition: SqlCondition): Promise<SpuRow | undefined> {
  const [goods] = await findAll(condition);
  return goods;
}

function findAll(condition: SqlCondition): Promise<SpuRow[]> {
  return selectFrom(Spu, 'spu', { joins: { unitInfo }, conditions: [condition] });
}

export const GoodsQuery = {
  /** The enabled styles that pass the filter, the newest first. */
  async getGoodsItems(filter: GoodsFilter): Promise<SpuRow[]> {
    const { orderBy, spuIds, filterServGoods = true } = filter;
    const order = orderBy && orderBy.props in Spu.columns ? orderBy : undefined;
    return selectFrom(Spu, 'spu', {
      joins: filter.querySupplier ? { unitInfo, provider } : { unitInfo },
      conditions: [
        {
          where: 'spu.unitId = :unitId AND spu.flag = 1',
          parameters: { unitId: dbConfigure.unitId },
        },
        filterServGoods && { where: 'spu.servFlag = 0' },
        textCondition(filter.filterStr, filter.searchGbCode),
        classCondition(filter.classID),
        !!spuIds && isIn('spu.id', spuIds.map(Number)),
        ...columnConditions(filter.extraQueryData ?? {}),
        !!filter.brackets?.where && {
          ...filter.brackets,
          where: `(${filter.brackets.where})`,
        },
      ],
      order: {
        [styleColumn(order?.props ?? 'createdDate', order?.specialProps)]: order?.order ?? 'DESC',
        'spu.id': 'DESC',
      },
      limit: filter.limit,
      offset: filter.offset,
    });
  },

  /** Like the next three, disabled styles too. */
  getGoodsWithID: (id: number | string) => findOne(isIn('spu.id', [Number(id)])),

  getGoodsWithIDs: (ids: readonly (number | string)[]) => findAll(isIn('spu.id', ids.map(Number))),

  getGoodsWithCode: (code: string) => findOne(isIn('spu.code', [code])),

  getGoodsWithCodes: (codes: readonly string[]) => findAll(isIn('spu.code', codes)),

  /**
   * What carries the barcode, with its style; an enabled style goes before a disabled or deleted one. A label names its piece
   * also once that colour or size is off the card, unless something in use has the same one.
   */
  async getGoodsDetailWithBarcodeTrim(barcode: string): Promise<SpuDetailRow | undefined> {
    const [found] = await findDetails('detail.barcode = :barcode', { barcode });
    return found;
  },

  /** The same for the national barcode of a style. Of several colours or sizes it names none. */
  async getGoodsDetailWithGbCode(gbCode: string): Promise<SpuDetailRow | undefined> {
    const ofStyles =
      'detail.flag = 1 AND detail.tenantSpuId IN (SELECT id FROM spu WHERE gbCode = :gbCode)';
    const [found, other] = await findDetails(ofStyles, { gbCode });
    return found?.tenantSpuId === other?.tenantSpuId ? undefined : found;
  },
};

async function findDetails(where: string, parameters: SqlCondition['parameters']) {
  const found = (await selectFrom(SpuDetail, 'detail', {
    joins: {
      color: entry('color', 'color', 'detail.colorId'),
      size: entry('size', 'size', 'detail.sizeId'),
      spu: { table: Spu, on: 'spu.id = detail.tenantSpuId' },
      unitInfo,
      provider,
    },
    conditions: [{ where, parameters }],
    order: { 'spu.flag': 'DESC', 'detail.flag': 'DESC', 'spu.id': 'DESC' },
    limit: 2,
  })) as (SpuDetailRow & Pick<SpuRow, 'unitInfo' | 'provider'>)[];
  return found.map(({ unitInfo: unit, provider: supplier, spu, ...detail }): SpuDetailRow => {
    return { ...detail, spu: spu && { ...spu, unitInfo: unit, provider: supplier } };
  });
}
