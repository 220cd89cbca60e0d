import { defineTable } from './defineTable';

/** A goods style. */
export interface Spu {
  id: number;
  unitId: number;
  shopId: number;
  tenantSpuId: number;
  code: string;
  name: string;
  codepy: string;
  /** Code values of the style's colours, joined by ",". */
  colorIds: string;
  sizeIds: string;
  classId: number;
  brandId: number;
  suppId: number;
  unit: number;
  barCode: string;
  gbCode: string;
  season: number;
  year: string;
  /** Dates are milliseconds since 1970. */
  createdDate: number;
  updatedDate: number;
  marketDate: number | null;
  purPrice: number;
  stdprice1: number;
  stdprice2: number;
  stdprice3: number;
  stdprice4: number;
  stdprice5: number;
  special: number;
  discount: number | null;
  /** Ids of the picture documents, joined by ",". */
  docId: string;
  rem: string;
  flag: number;
  servFlag: number;
  servClass: number;
  priceBySku: number;
}

export const Spu = defineTable<Spu>('spu', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  shopId: 'integer not null',
  tenantSpuId: 'integer not null',
  code: 'varchar not null',
  name: 'varchar not null',
  codepy: 'varchar',
  colorIds: 'varchar',
  sizeIds: 'varchar',
  classId: 'integer not null',
  brandId: 'integer not null',
  suppId: 'integer not null',
  unit: 'integer not null',
  barCode: 'varchar',
  gbCode: 'varchar',
  season: 'integer not null',
  year: 'varchar',
  createdDate: 'datetime not null',
  updatedDate: 'datetime not null',
  marketDate: 'datetime',
  purPrice: 'double not null',
  stdprice1: 'double not null',
  stdprice2: 'double not null',
  stdprice3: 'double not null',
  stdprice4: 'double not null',
  stdprice5: 'double not null',
  special: 'integer not null',
  discount: 'double',
  docId: 'varchar',
  rem: 'varchar',
  flag: 'integer not null',
  servFlag: 'integer not null',
  servClass: 'integer not null',
  priceBySku: 'integer not null',
});
