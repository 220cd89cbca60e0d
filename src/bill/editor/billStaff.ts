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

/** Who sold a saved bill, or the user for a new one. */
export async function staffsOf(main?: SoldBy): Promise<StaffItem[]> {
  const ids = String(main?.ownerIds || main?.ownerId || '')
    .split(',')
    .filter((id) => Number(id) > 0);
  if (!ids.length) {
    const { user } = stores.userStore;
    return user ? [toStaffItem({ ...user, id: user.userId })] : [];
  }
  const found = await Promise.all(ids.map(StaffQuery.getStaffWithID));
  const { ownerId: name = '' } = main?.vxCaption ?? {};
  return found.map((staff, i) => toStaffItem(staff ?? { id: Number(ids[i]), userName: name }));
}
