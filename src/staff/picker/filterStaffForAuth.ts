import { Validators } from '../../core/texts/Validators';
import type { AuthorizedShop, AuthorizedStaff } from '../StaffAuthStore';
import type { StaffRecord } from '../StaffStore';

interface Authorizations {
  shopId: number;
  /** The phone of the user, who can't authorise himself. */
  ownMobile?: string;
  authorizationList: AuthorizedShop[];
  specialList: AuthorizedStaff[];
}

/** Numbers are the same with and without dashes. Staff without a phone have none in common. */
const plain = (value?: number | string) => Validators.getRealPhone(String(value ?? ''));
const isSame = (a?: number | string, b?: number | string) => Boolean(a) && plain(a) === plain(b);

const has = (staffs: AuthorizedStaff[], field: 'id' | 'mobile', staff: StaffRecord) =>
  staffs.some((other) => isSame(staff[field], other[field]));

const staffsOf = (shops: AuthorizedShop[]) => shops.flatMap(({ staffs }) => staffs ?? []);

function isFree(staff: StaffRecord, known: Authorizations) {
  const { shopId, ownMobile, authorizationList, specialList } = known;
  const here = authorizationList.filter(({ id }) => String(id) === String(shopId));
  return (
    !isSame(staff.mobile, ownMobile) &&
    !has(specialList, 'mobile', staff) &&
    !has(specialList, 'id', staff) &&
    !has(staffsOf(here), 'id', staff)
  );
}

/** Staff of this shop who may not log in anywhere by a special authorisation, nor here. */
export const filterForNormalAuth = (staffs: StaffRecord[], known: Authorizations) =>
  staffs.filter((staff) => staff.shopId === known.shopId && isFree(staff, known));

/** Staff whose phone logs in nowhere yet. */
export const filterForSpecialAuth = (staffs: StaffRecord[], known: Authorizations) =>
  staffs.filter(
    (staff) => isFree(staff, known) && !has(staffsOf(known.authorizationList), 'mobile', staff),
  );
