import { PartyList } from './PartyList';
import type { TargetType } from './TargetType';

/**
 * What all customers owe the shop, or the shop all its suppliers, as their list says below its rows; unset
 * where the server doesn't tell it.
 */
export async function readArrears(type: TargetType): Promise<number | undefined> {
  const list = new PartyList(type, { flag: 1 });
  await list.loadSum();
  return list.sumInfo.arrears;
}
