import { defineTable } from './defineTable';

/** An entry of a dictionary: a colour, size, brand, season, unit or another goods property. */
export interface DictItem {
  id: number;
  unitId: number;
  /** The code by which styles and bill lines refer to the entry. */
  codeValue: number;
  /** Which dictionary the entry belongs to: a value of `DictType`. */
  typeId: number;
  rootId: number;
  bizCode: string;
  codeName: string;
  namepy: string;
  accode: string;
  createdDate: number;
  updatedDate: number;
  showOrder: number;
  /** Of a colour or size: the code value of its group. */
  parentCode: number;
  /** JSON text of further settings. */
  props: string;
  rem: string;
  flag: number;
}

export const DictItem = defineTable<DictItem>('all_dict', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  codeValue: 'integer not null',
  typeId: 'integer not null',
  rootId: 'integer not null',
  bizCode: 'varchar',
  codeName: 'varchar',
  namepy: 'varchar',
  accode: 'varchar',
  createdDate: 'datetime not null',
  updatedDate: 'datetime not null',
  showOrder: 'integer not null',
  parentCode: 'integer not null',
  props: 'varchar',
  rem: 'varchar',
  flag: 'integer not null',
});
