import { defineTable } from './defineTable';

/** One colour and size of a style, with its barcode. */
export interface SpuDetail {
  id: number;
  unitId: number;
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  barcode: string;
  updatedDate: number;
  flag: number;
}

export const SpuDetail = defineTable<SpuDetail>('spu_detail', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  tenantSpuId: 'integer not null',
  colorId: 'integer not null',
  sizeId: 'integer not null',
  barcode: 'varchar',
  updatedDate: 'datetime not null',
  flag: 'integer not null',
});
