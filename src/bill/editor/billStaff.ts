import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { StaffQuery } from '../../db/StaffQuery';
import { StaffItem } from './StaffItem';

/** Everybody has somebody of his own in mind, in each shop. */
function previousStaffKey() {
  const { unitId, shopId, userId } = stores.commonStore;
  return ['preBillStaff', unitId, shopId, userId].join('-');
}

export const notePreviousStaff = (data?: number) =>
  AppStorage.save({ key: previousStaffKey(), data });

interface Person {
  id: number;
  userName: string;
  mobile?: string;
  code?: string;
}

function toStaffItem({ id, userName, mobile, code }: Person) {
  return new StaffItem({ id, name: userName, mobile: mobile ?? '', code: code ?? '' });
}

/** The salesperson of the bill before; nothing for one who has left. */
export async function previousStaff() {
  const id = await AppStorage.load<number>({ key: previousStaffKey() });
  const staff = await StaffQuery.getStaffWithID(id);
  return staff?.flag === 1 ? toStaffItem(staff) : undefined;
}

interface SoldBy {
  ownerId?: number;
  ownerIds?: string;
  vxCaption?: { ownerId?: string };
}

/**
 * Who sold a saved bill, or the user for a new one. A copy isn't sold by somebody who has left, nor is a bill that he had
 * put aside.
 */
export async function staffsOf(main?: SoldBy, isNew = false): Promise<StaffItem[]> {
  const ids = String(main?.ownerIds || main?.ownerId || '')
    .split(',')
    .filter((id) => Number(id) > 0);
  const { ownerId: userName = '' } = main?.vxCaption ?? {};
  const found = await Promise.all(
    ids.map(async (id) => (await StaffQuery.getStaffWithID(id)) ?? { id: Number(id), userName }),
  );
  const sellers = found.filter((staff) => !isNew || !('flag' in staff) || staff.flag);
  const { user } = stores.userStore;
  if (!sellers.length && user) return [toStaffItem({ ...user, id: user.userId })];
  return sellers.map(toStaffItem);
}
