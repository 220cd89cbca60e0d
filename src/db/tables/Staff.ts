import { defineTable } from './defineTable';

export interface Staff {
  id: number;
  unitId: number;
  shopId: number;
  userName: string;
  nickName: string;
  namePy: string;
  mobile: string;
  code: string;
  rem: string;
  updatedDate: number;
  flag: number;
}

export const Staff = defineTable<Staff>('staff', {
  id: 'integer primary key not null',
  unitId: 'integer not null',
  shopId: 'integer not null',
  userName: 'varchar not null',
  nickName: 'varchar',
  namePy: 'varchar',
  mobile: 'varchar',
  code: 'varchar',
  rem: 'varchar',
  updatedDate: 'datetime not null',
  flag: 'integer not null',
});
