import { defineTable } from './defineTable';

/** The prices of one colour and size of a style that is priced by colour and size. */
export interface Sku {
  id: number;
  tenantSpuId: number;
  colorId: number;
  sizeId: number;
  purPrice: number;
  stdprice1: number;
  stdprice2: number;
  stdprice3: number;
  stdprice4: number;
  stdprice5: number;
  discount: number;
  updatedDate: string;
}

export const Sku = defineTable<Sku>('sku', {
  id: 'integer primary key not null',
  tenantSpuId: 'integer not null',
  colorId: 'integer not null',
  sizeId: 'integer not null',
  purPrice: 'double not null',
  stdprice1: 'double not null',
  stdprice2: 'double not null',
  stdprice3: 'double not null',
  stdprice4: 'double not null',
  stdprice5: 'double not null',
  discount: 'double not null',
  updatedDate: 'varchar not null',
});
