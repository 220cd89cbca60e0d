import type { Json } from '../core/Json';
import { stores } from '../core/stores';
import { contains } from './contains';
import { DbSvcV3 } from './DbSvcV3';
import { DictType } from './DictType';
import { dbConfigure } from './dbConfigure';
import { GoodsClassQuery } from './GoodsClassQuery';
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

const joined = (entity: object) => entity as never;

const unitCondition = `unitInfo.typeId = ${DictType.unit} AND unitInfo.codeValue = spu.unit`;

async function classCondition(classID: GoodsFilter['classID']) {
  const id = Number(classID);
  return !!id && isIn('spu.classId', [id, ...(await GoodsClassQuery.getChildClassIDs(id))]);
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
    parameters: { ...inStyle.parameters, barcode: text },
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
  return selectFrom(Spu, 'spu', { conditions: [condition] })
    .leftJoinAndMapOne('spu.unitInfo', joined(DictItem), 'unitInfo', unitCondition)
    .getMany();
}

export const GoodsQuery = {
  /** The enabled styles that pass the filter, the newest first. */
  async getGoodsItems(filter: GoodsFilter): Promise<SpuRow[]> {
    const { orderBy, spuIds, filterServGoods = true } = filter;
    const order = orderBy && orderBy.props in Spu.columns ? orderBy : undefined;
    const query = selectFrom(Spu, 'spu', {
      conditions: [
        {
          where: 'spu.unitId = :unitId AND spu.flag = 1',
          parameters: { unitId: dbConfigure.unitId },
        },
        filterServGoods && { where: 'spu.servFlag = 0' },
        textCondition(filter.filterStr, filter.searchGbCode),
        await classCondition(filter.classID),
        !!spuIds && isIn('spu.id', spuIds.map(Number)),
        ...columnConditions(filter.extraQueryData ?? {}),
        !!filter.brackets?.where && {
          ...filter.brackets,
          where: `(${filter.brackets.where})`,
        },
      ],
      order: {
        [`spu.${order?.props ?? 'createdDate'}`]: order?.order ?? 'DESC',
        'spu.id': 'DESC',
      },
      limit: filter.limit,
      offset: filter.offset,
    }).leftJoinAndMapOne('spu.unitInfo', joined(DictItem), 'unitInfo', unitCondition);
    if (filter.querySupplier) {
      query.leftJoinAndMapOne(
        'spu.provider',
        joined(Provider),
        'provider',
        'provider.id = spu.suppId',
      );
    }
    return query.getMany();
  },

  /** Like the next three, disabled styles too. */
  getGoodsWithID: (id: number | string) => findOne(isIn('spu.id', [Number(id)])),

  getGoodsWithIDs: (ids: readonly (number | string)[]) => findAll(isIn('spu.id', ids.map(Number))),

  getGoodsWithCode: (code: string) => findOne(isIn('spu.code', [code])),

  getGoodsWithCodes: (codes: readonly string[]) => findAll(isIn('spu.code', codes)),

  /** What carries the barcode, with its style; an enabled style goes before a disabled one. */
  async getGoodsDetailWithBarcodeTrim(barcode: string): Promise<SpuDetailRow | undefined> {
    barcodeStatement ??= barcodeQuery().getQueryAndParameters()[0];
    const [found] = await DbSvcV3.getInstance().preDB.query(barcodeStatement, [barcode]);
    if (!found) return undefined;
    const { detail, color, size, spu, unitInfo, provider } = rowsByAlias(found);
    return { ...detail, color, size, spu: spu && { ...spu, unitInfo, provider } };
  },
};

/** A scan waits for it, and the mapper would need longer to build it than the database to run it. */
let barcodeStatement: string | undefined;

const barcodeQuery = () =>
  selectFrom(SpuDetail, 'detail', {
    conditions: [
      { where: 'detail.barcode = :barcode AND detail.flag = 1', parameters: { barcode: '' } },
    ],
    order: { 'spu.flag': 'DESC' },
    limit: 1,
  })
    .leftJoinAndSelect(
      joined(DictItem),
      'color',
      `color.typeId = ${DictType.color} AND color.codeValue = detail.colorId`,
    )
    .leftJoinAndSelect(
      joined(DictItem),
      'size',
      `size.typeId = ${DictType.size} AND size.codeValue = detail.sizeId`,
    )
    .leftJoinAndSelect(joined(Spu), 'spu', 'spu.id = detail.tenantSpuId')
    .leftJoinAndSelect(joined(DictItem), 'unitInfo', unitCondition)
    .leftJoinAndSelect(joined(Provider), 'provider', 'provider.id = spu.suppId');

/** The mapper calls each column by its table's alias, "_" and its name. */
function rowsByAlias(found: Record<string, unknown>) {
  const rows: Record<string, Json> = {};
  for (const [name, value] of Object.entries(found)) {
    const end = name.indexOf('_');
    const alias = name.slice(0, end);
    rows[alias] ??= {};
    rows[alias][name.slice(end + 1)] = value;
  }
  for (const alias of Object.keys(rows)) if (rows[alias].id === null) rows[alias] = null;
  return rows;
}
