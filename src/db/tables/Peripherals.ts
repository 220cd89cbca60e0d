import { defineTable } from './defineTable';

/** A Bluetooth device met before. */
export interface Peripherals {
  mac: string;
  uuid: string;
  name: string;
}

export const Peripherals = defineTable<Peripherals>('peripherals', {
  mac: 'varchar primary key not null',
  uuid: 'varchar not null',
  name: 'varchar not null',
});
