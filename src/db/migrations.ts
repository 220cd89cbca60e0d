import type { LocalDatabase } from './LocalDatabase';
import type { TableType } from './tableTypes';

const createGoodsClass = `CREATE TABLE "goods_class" (
  "id" integer PRIMARY KEY NOT NULL, "unitId" integer NOT NULL, "name" varchar NOT NULL,
  "namepy" varchar, "createdDate" datetime NOT NULL, "updatedDate" datetime NOT NULL,
  "parentId" integer NOT NULL, "hasChild" boolean NOT NULL, "level" integer NOT NULL,
  "rem" varchar, "flag" integer NOT NULL, "showOrder" integer NOT NULL)`;

const createDictionary = `CREATE TABLE "all_dict" (
  "id" integer PRIMARY KEY NOT NULL, "unitId" integer NOT NULL, "codeValue" integer NOT NULL,
  "typeId" integer NOT NULL, "rootId" integer NOT NULL, "bizCode" varchar, "codeName" varchar,
  "namepy" varchar, "accode" varchar, "createdDate" datetime NOT NULL,
  "updatedDate" datetime NOT NULL, "showOrder" integer NOT NULL, "parentCode" integer NOT NULL,
  "props" varchar, "rem" varchar, "flag" integer NOT NULL)`;

const createProvider = (...more: string[]) => `CREATE TABLE "provider" (
  "id" integer PRIMARY KEY NOT NULL, "unitId" integer NOT NULL, "shopId" integer NOT NULL,
  "name" varchar NOT NULL, "nameShort" varchar, "namepy" varchar, "telephone" varchar,
  "birthMd" varchar, "rank" integer, "createdDate" datetime NOT NULL,
  "updatedDate" datetime NOT NULL, "fileId" varchar, "typeId" integer, "accode" integer,
  "remark" varchar, "linkFlag" integer, "openId" varchar NOT NULL, "flag" integer NOT NULL,
  ${['"targetUnitId" integer', '"targetSn" varchar', ...more].join(', ')})`;

const createPeripherals =
  'CREATE TABLE "peripherals" ("mac" varchar PRIMARY KEY, "uuid" varchar NOT NULL, "name" varchar NOT NULL)';

const createSku = `CREATE TABLE "sku" (
  "id" integer PRIMARY KEY NOT NULL, "tenantSpuId" integer NOT NULL, "colorId" integer NOT NULL,
  "sizeId" integer NOT NULL, "purPrice" double NOT NULL, "stdprice1" double NOT NULL,
  "stdprice2" double NOT NULL, "stdprice3" double NOT NULL, "stdprice4" double NOT NULL,
  "stdprice5" double NOT NULL, "discount" double NOT NULL, "updatedDate" varchar NOT NULL)`;

const drop = (...tables: string[]) => tables.map((table) => `DROP TABLE IF EXISTS "${table}"`);

/** The next synchronisation then fetches the whole table again. */
const forgetWatermark = (table: TableType) =>
  `DELETE FROM "db_sync_schema" WHERE "table" = '${table}'`;

/** How a file of an earlier version becomes current: by the time in the name, each step once. */
const steps: Record<string, string[]> = {
  update1616049925340: [
    ...drop('ingredients', 'inmaterial', 'grade', 'safety_cat'),
    ...drop('exec_std', 'inspecter', 'goods_origin', 'goods_class'),
    createGoodsClass,
    forgetWatermark('dres_style_class'),
  ],
  update1617093465965: [
    createDictionary,
    ...drop('color', 'color_group', 'size', 'size_group', 'brand', 'season', 'unit', 'vip_rank'),
  ],
  update1647221703333: [...drop('provider'), createProvider(), forgetWatermark('sc_org_supp')],
  update1676546817987: [forgetWatermark('dres_style')],
  update1677459871349: [createPeripherals],
  update1684825073453: [
    ...drop('provider'),
    createProvider('"calcPriceConfig" varchar'),
    forgetWatermark('sc_org_supp'),
  ],
  update1743054991000: [...drop('sku'), createSku, forgetWatermark('dres_shop_sku')],
  update1793577600000: [
    'ALTER TABLE "spu" ADD COLUMN "gbCode" varchar',
    forgetWatermark('dres_style'),
  ],
};

export const migrations = Object.entries(steps).map(([name, statements]) => ({
  name,
  async up(db: LocalDatabase) {
    for (const statement of statements) await db.query(statement);
  },
}));

export type Migration = (typeof migrations)[number];
