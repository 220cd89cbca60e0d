import { defineTable } from './defineTable';

export interface GoodsClass {
  id: number;
  unitId: number;
  name: string;
  namePy: string;
  createdDate: number;
  updatedDate: number;
  /** 0 at the top level. */
  parentId: number;
  hasChild: number;
  level: number;
  rem: string;
  flag: number;
  showOrder: number;
}

export const GoodsClass = defineTable<GoodsClass>('goods_class', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  name: 'varchar not null',
  namePy: 'varchar',
  createdDate: 'datetime not null',
  updatedDate: 'datetime not null',
  parentId: 'integer not null',
  hasChild: 'boolean not null',
  level: 'integer not null',
  rem: 'varchar',
  flag: 'integer not null',
  showOrder: 'integer not null',
});
