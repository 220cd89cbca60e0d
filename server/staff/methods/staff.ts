import { Features } from '../../../src/core/rights/Features';
import { isBossRecord } from '../../../src/core/rights/isBossRecord';
import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import {
  authorizationOf,
  authorize,
  bossGrant,
  endSessionsOf,
  placesOf,
} from '../../core/people/authorizations';
import { mayDecideAbout, needShops, needToGive } from '../../core/people/giving';
import { realPhone } from '../../core/people/phoneNumbers';
import { allow, everybody, need } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { sendCode } from '../../core/people/smsCodes';
import { initials } from '../../core/places/pinyin';
import { askFirst } from '../../core/records/consent';
import { once } from '../../core/records/once';
import {
  annotate,
  find,
  get,
  list,
  type Rec,
  records,
  saveRecord,
} from '../../core/records/record';
import { listed, quoted } from '../../core/texts/say';
import { customersOnlyOf } from '../../customer/customerConditions';
import { releaseScannersOf } from '../../devices/scanners';
import { findLogin, setPassword } from '../../login/accounts';
import { changePassword } from '../../login/methods/login';

/** Somebody's record, for whoever may change it: that of the boss is his own affair. */
export function staffToChange(id: unknown, session: Session, shops?: number[]) {
  const staff = get('hr_staff', id, session);
  if (isBossRecord(staff) && !session.isBoss) refuse('只有老板可以修改老板的资料');
  if (!mayDecideAbout(staff, session, shops)) refuse('该员工有您没有的权限，请联系老板');
  return staff;
}

const resetPassword: HandlerOf<'vx-mdm-updateStaffLoginPwd'> = (form, session) => {
  const staff = staffToChange(form.staffId || session.userId, session);
  if (staff.id === session.userId) return changePassword(form, session);
  need(Features.staff.edit, session);
  const authorization = authorizationOf(staff.id, session) ?? refuse('该员工没有登录授权');
  // Nobody outside decides about an account that is used in other shops as well.
  if (placesOf(authorization.account).some(({ unitId }) => unitId !== session.unitId)) {
    refuse('此账号也在其他店铺使用，只能由本人用验证码修改');
  }
  setPassword(findLogin(authorization.account), form.newPassword);
  return { val: 1 };
};

/** Positions of people are named in two ways; they must agree. */
function roleFields(roleIds: unknown, session: Session) {
  const roles = String(roleIds ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => get('role', id, session));
  if (!roles.length) refuse('请选择职位');
  needToGive(roles, session);
  return {
    roleIds: roles.map(({ id }) => id).join(),
    roleCodes: roles.map(({ code }) => code).join(),
  };
}

type StaffFields = Partial<Rec<'hr_staff'>>;

/** The fields that a form may set: what a person may do follows from positions and authorisations. */
const staffFields = ({ userName, mobile, flag, rem }: StaffFields): StaffFields => ({
  ...(userName !== undefined && {
    userName: String(userName).trim(),
    nickName: String(userName).trim(),
    namePy: initials(String(userName).trim()),
  }),
  ...(mobile !== undefined && { mobile: realPhone(mobile) }),
  ...(flag !== undefined && { flag: Number(flag) }),
  ...(rem !== undefined && { rem }),
});

/** Nobody logs in with a number that hasn't said yes by its code: another one in the record changes no login. */
function warnOfLogin(known: Rec<'hr_staff'>, { mobile }: StaffFields, session: Session) {
  const account = authorizationOf(known.id, session)?.account;
  const wasOne = account && realPhone(known.mobile) === account;
  if (!wasOne || mobile === undefined || realPhone(mobile) === account) return [];
  // Nobody can take a boss's login from him, so that another number could be bound.
  if (isBossRecord(known)) {
    return [
      `${known.userName}仍用${account}登录，老板要换登录号码，请用新号码新增一位老板，登录后停用原来的`,
    ];
  }
  return [`${known.userName}仍用${account}登录，要换登录号码，请到“登录授权”重新绑定`];
}

function warnOfCustomers(known: Rec<'hr_staff'>, { flag }: StaffFields, session: Session) {
  if (flag !== 0 || known.flag !== 1) return [];
  const num = customersOnlyOf(known.id, session);
  if (!num) return [];
  return [`${known.userName}名下有${num}位客户，停用后可按其姓名筛选，批量交给其他同事`];
}

function shopFor(id: unknown, session: Session) {
  const shop = get('shop', id, session);
  needShops([shop.id], session);
  return shop.id;
}

const saveStaff: Handler<
  Fields<'id' | 'userName' | 'mobile' | 'flag' | 'rem' | 'roleIds' | 'shopId' | 'consent'>
> = (form, session) => {
  const known = Number(form.id) > 0 ? staffToChange(form.id, session) : undefined;
  const fields = staffFields(form);
  if (!(known ? (fields.userName ?? known.userName) : fields.userName)) refuse('请输入姓名');
  const hasNewRoles = form.roleIds !== undefined && form.roleIds !== known?.roleIds;
  if (known && hasNewRoles && !session.isBoss) refuse('只有老板可以调整职位');
  if (known?.id === session.userId && fields.flag === 0) refuse('不能停用自己');
  const roles = !known || hasNewRoles ? roleFields(form.roleIds, session) : {};
  // The only boss would never get his rights back.
  if (known?.id === session.userId && session.isBoss && !isBossRecord({ ...known, ...roles })) {
    refuse('不能取消自己的老板职位');
  }
  if (fields.mobile) {
    const number = realPhone(fields.mobile);
    const [colleague] = records('hr_staff', { flag: 1 }, session).filter(
      ({ id, mobile }) => id !== known?.id && realPhone(mobile) === number,
    );
    if (colleague) {
      const who = quoted(colleague.userName);
      refuse(`手机号已被${who}使用。要在多家门店登录，请到“登录授权”设置“多店授权”`);
    }
  }
  if (known) {
    const warnings = [warnOfLogin, warnOfCustomers].flatMap((warn) => warn(known, fields, session));
    askFirst(warnings, form);
  }
  const place = !known && Number(form.shopId) ? { shopId: shopFor(form.shopId, session) } : {};
  const saved = saveRecord('hr_staff', { ...fields, ...roles, ...place, id: known?.id }, session);
  const login = hasNewRoles && isBossRecord(saved) && authorizationOf(saved.id, session);
  if (login) authorize({ staff: saved, account: login.account, ...bossGrant(session) }, session);
  if (saved.flag !== 1) {
    endSessionsOf(saved.id, '您的账号已停用');
    releaseScannersOf(saved.id, session);
  }
  // His devices know him by the former position, and show what it was allowed to see.
  else if (known && saved.roleIds !== known.roleIds && saved.id !== session.userId) {
    endSessionsOf(saved.id, '您的职位已变更，请重新登录');
  }
  return { val: saved.id };
};

/** Somebody without his secrets, and whether the person who asks may change him, or take these shops from him. */
export function inList(staff: Rec<'hr_staff'>, session: Session, shops?: number[]) {
  const { extProps: _props, ...told } = staff;
  return { ...told, mayChange: mayDecideAbout(staff, session, shops) };
}

/** Positions by name, since people don't know them by number. */
function withRoles(staff: Rec<'hr_staff'>, session: Session) {
  const ids = String(staff.roleIds ?? '').split(',');
  const roleNames = listed(ids.flatMap((id) => find('role', id, session)?.name ?? []));
  return { ...inList(staff, session), roleNames };
}

export default {
  'vx-mdm-loadAllStaff': list('hr_staff', { orderBy: 'id', each: withRoles }),
  'vx-mdm-saveStaff': allow(Features.staff.edit, once(saveStaff)),
  'vx-mdm-updateStaffLoginPwd': allow(everybody, resetPassword),
  'vx-mdm-sendCode': ({ phone, mobile }) => sendCode(phone ?? mobile),
  'vx-mdm-user-setUserLocation': allow(everybody, ({ longitude, latitude }, session) => {
    annotate('hr_staff', session.userId, { longitude, latitude }, session);
    return { val: 1 };
  }),
} satisfies Handlers;
