import { defineTable } from './defineTable';

/** A supplier. */
export interface Provider {
  id: number;
  unitId: number;
  shopId: number;
  name: string;
  nameShort: string;
  namePy: string;
  telephone: string;
  birthMd: string;
  rank: number | null;
  createdDate: number;
  updatedDate: number;
  fileId: string;
  typeId: number | null;
  accode: number | null;
  remark: string;
  linkFlag: number | null;
  openId: string;
  flag: number;
  /** The unit of a supplier that is itself a shop of the system. */
  targetUnitId: number | null;
  targetSn: string;
  calcPriceConfig: string;
}

export const Provider = defineTable<Provider>('provider', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  shopId: 'integer not null',
  name: 'varchar not null',
  nameShort: 'varchar',
  namePy: 'varchar',
  telephone: 'varchar',
  birthMd: 'varchar',
  rank: 'integer',
  createdDate: 'datetime not null',
  updatedDate: 'datetime not null',
  fileId: 'varchar',
  typeId: 'integer',
  accode: 'integer',
  remark: 'varchar',
  linkFlag: 'integer',
  openId: 'varchar not null',
  flag: 'integer not null',
  targetUnitId: 'integer',
  targetSn: 'varchar',
  calcPriceConfig: 'varchar',
});
