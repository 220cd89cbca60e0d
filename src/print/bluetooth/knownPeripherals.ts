import { DbSvc } from '../../db/DbSvc';
import { Peripherals } from '../../db/tables/Peripherals';

// Some phones give a device an identifier of their own and keep its address to themselves. What was
// learned of it once is remembered here.

async function database() {
  const service = DbSvc.getInstance();
  await service.ready();
  return service;
}

/** Remembers under which identifier a device is known now; its first name stays. */
export async function updatePeripheral(mac: string | undefined, uuid: string, name: string) {
  if (!mac) return;
  const service = await database();
  await service.write((db) =>
    db.query(
      `INSERT INTO "${Peripherals.tableName}" ("mac", "uuid", "name") VALUES (?, ?, ?)
       ON CONFLICT ("mac") DO UPDATE SET "uuid" = excluded."uuid"`,
      [mac, uuid, name],
    ),
  );
}

export async function queryPeripherals() {
  const { preDB } = await database();
  return preDB.query<Peripherals>(`SELECT * FROM "${Peripherals.tableName}"`);
}

export const queryPeripheralWithMac = async (mac: string) =>
  (await queryPeripherals()).find((known) => known.mac === mac);

export const queryPeripheralWithUUID = async (uuid: string) =>
  (await queryPeripherals()).find((known) => known.uuid === uuid);
