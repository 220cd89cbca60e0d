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

/** Whoever is allowed to log in to several shops has all that can be allowed. */
const isOpen = (staff: StaffRecord, { ownMobile, specialList }: Authorizations) =>
  !isSame(staff.mobile, ownMobile) &&
  !has(specialList, 'mobile', staff) &&
  !has(specialList, 'id', staff);

/** Staff of this shop who can't log in here yet. */
export const filterForNormalAuth = (staffs: StaffRecord[], known: Authorizations) => {
  const here = known.authorizationList.filter(({ id }) => String(id) === String(known.shopId));
  return staffs.filter(
    (staff) =>
      staff.shopId === known.shopId && isOpen(staff, known) && !has(staffsOf(here), 'id', staff),
  );
};

/** Staff whose phone isn't somebody else's login. Who logs in to one shop already can have more. */
export const filterForSpecialAuth = (staffs: StaffRecord[], known: Authorizations) => {
  const logins = staffsOf(known.authorizationList);
  return staffs.filter((staff) => {
    const others = logins.filter(({ id }) => id !== staff.id);
    return isOpen(staff, known) && !has(others, 'mobile', staff);
  });
};
