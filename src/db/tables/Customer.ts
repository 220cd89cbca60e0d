import { defineTable } from './defineTable';

export interface Customer {
  id: number;
  unitId: number;
  shopId: number;
  userName: string;
  namePy: string;
  mobile: string;
  birthday: string;
  /** Code value of the customer's member rank. */
  rank: number | null;
  createdDate: number;
  updatedDate: number;
  avatar: string;
  typeId: number | null;
  code: string;
  rem: string;
  discount: number | null;
  priceType: number | null;
  flag: number;
}

export const Customer = defineTable<Customer>('customer', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  shopId: 'integer not null',
  userName: 'varchar not null',
  namePy: 'varchar',
  mobile: 'varchar',
  birthday: 'varchar',
  rank: 'integer',
  createdDate: 'datetime not null',
  updatedDate: 'datetime not null',
  avatar: 'varchar',
  typeId: 'integer',
  code: 'varchar',
  rem: 'varchar',
  discount: 'double',
  priceType: 'integer',
  flag: 'integer not null',
});
