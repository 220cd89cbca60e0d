import { randomBytes } from 'node:crypto';
import { Features, functionCatalogue } from '../../src/core/Features';
import { once } from '../once';
import { hashPassword } from '../passwords';
import { flag, get, getOne, idsIn, list, type Rec, records, saveRecord, update } from '../record';
import { allow, everybody, need } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';
import { sendCode, withCode } from '../smsCodes';
import {
  addLogin,
  changePassword,
  findLogin,
  hasLogin,
  moveLogin,
  placesOf,
  setPassword,
} from './login';

const isBossRecord = ({ roleCodes }: Rec) => String(roleCodes).split(',').includes('gm');

/** Somebody's record, for whoever may change it: that of the boss is his own affair. */
function staffToChange(id: unknown, session: Session) {
  const staff = get('hr_staff', id, session);
  if (isBossRecord(staff) && !session.isBoss) refuse('只有老板可以修改老板的资料');
  return staff;
}

/** Nobody outside decides about an account that is used in other shops as well. */
function checkIsOnlyHere(mobile: string, session: Session) {
  if (placesOf(mobile).some(({ unitId }) => unitId !== session.unitId)) {
    refuse('此账号也在其他店铺使用，只能由本人用验证码修改');
  }
}

const resetPassword: Handler = (form, session) => {
  const staff = staffToChange(form.staffId || session.userId, session);
  if (staff.id === session.userId) return changePassword(form, session);
  need(Features.staff.edit, session);
  checkIsOnlyHere(staff.mobile, session);
  setPassword(findLogin(staff.mobile).id, form.newPassword, session);
  return { val: 1 };
};

/**
 * A number belongs to one person. Who gets a new one goes on with the account of the old one; a number
 * that has an account of its own must say yes with a code.
 */
function changeNumber(
  staff: Rec | undefined,
  mobile: string,
  isConfirmed: boolean,
  session: Session,
) {
  if (!mobile || mobile === staff?.mobile) return;
  const colleagues = records('hr_staff', { mobile, flag: 1 }, session);
  if (colleagues.some(({ id }) => id !== staff?.id)) refuse('手机号已被其他员工使用');
  if (!staff || !hasLogin(staff.mobile)) return;
  if (hasLogin(mobile)) {
    if (!isConfirmed) refuse('该手机号已有账号，请用验证码授权');
    return;
  }
  if (!isConfirmed) checkIsOnlyHere(staff.mobile, session);
  const isOnlyHere = placesOf(staff.mobile).every(({ unitId }) => unitId === session.unitId);
  if (isOnlyHere) moveLogin(findLogin(staff.mobile), mobile);
}

/** Positions of people are named in three ways; they must agree. */
function roleFields(roleIds: unknown, session: Session) {
  const roles = String(roleIds ?? '')
    .split(',')
    .filter(Boolean)
    .map((id) => get('role', id, session));
  if (roles.some(({ code }) => code === 'gm') && !session.isBoss) refuse('您当前暂无该权限');
  return {
    roleIds: roles.map(({ id }) => id).join(),
    roleCodes: roles.map(({ code }) => code).join(),
  };
}

const saveStaff: Handler = (form, session) => {
  // What a person may do follows from the positions, never from the form.
  const { roleIds, roleCodes: _codes, ...fields } = form;
  const known = Number(form.id) > 0 ? staffToChange(form.id, session) : undefined;
  const roles = roleIds === undefined ? {} : roleFields(roleIds, session);
  const mobile = String(fields.mobile ?? known?.mobile ?? '').replace(/\s/g, '');
  changeNumber(known, mobile, false, session);
  return { val: saveRecord('hr_staff', { ...fields, mobile, ...roles }, session).id };
};

/** Parameters of a position lie beside it, so that they can be read like all others. */
const saveRole: Handler = ({ code: _code, ...form }, session) => {
  const known = Number(form.id) > 0 && get('role', form.id, session);
  if (known && known.code === 'gm') refuse('老板的权限不能修改');
  const saved = saveRecord('role', known ? form : { code: `role${Date.now()}`, ...form }, session);
  return { val: saved.id };
};

/** Lets a person log in, with the number that said yes by its code, or else the one of the record. */
const authorize: Handler = ({ staffId, authPhone, verifyCode, shopId }, session) => {
  const staff = staffToChange(staffId, session);
  const mobile = String(authPhone || staff.mobile).replace(/\s/g, '');
  const bind = () => {
    changeNumber(staff, mobile, Boolean(authPhone), session);
    const shops = new Set(String(staff.shopIds ?? staff.shopId).split(','));
    shops.add(String(shopId ?? session.shopId));
    update('hr_staff', staff.id, { mobile, shopIds: [...shops].join() }, session);
    const password = hasLogin(mobile) ? undefined : randomBytes(6).toString('base64url');
    if (password) addLogin(mobile, hashPassword(password));
    return { phone: mobile, password, staffName: staff.userName };
  };
  return authPhone ? withCode(mobile, verifyCode, bind) : bind();
};

const stopRole: Handler = (form, session) => {
  if (idsIn(form).some((id) => get('role', id, session).code === 'gm'))
    refuse('老板的职位不能停用');
  return flag('role', 0)(form, session);
};

const withoutSecrets = ({ extProps: _props, ...staff }: Rec): Form => staff;

export default {
  'vx-func-codes': () => ({ options: functionCatalogue }),
  'vx-om-getPositionList': list('role', { orderBy: 'id' }),
  'vx-om-role-getWithPrivs': getOne('role'),
  'vx-om-role-saveWithPrivs': allow(Features.position.edit, once(saveRole)),
  'vx-om-role-enable': allow(Features.position.edit, flag('role', 1)),
  'vx-om-role-disable': allow(Features.position.edit, stopRole),

  'vx-mdm-loadAllStaff': list('hr_staff', { orderBy: 'id', each: withoutSecrets }),
  'vx-mdm-saveStaff': allow(Features.staff.edit, once(saveStaff)),
  'vx-mdm-updateStaffLoginPwd': allow(everybody, resetPassword),
  'vx-mdm-sendCode': ({ phone, mobile }) => sendCode(phone ?? mobile),
  'vx-mdm-loadAuthorizationList': (_form, session) => ({
    rows: records('shop', { flag: 1 }, session).map((shop) => ({
      ...shop,
      staffs: records('hr_staff', { flag: 1 }, session)
        .filter(({ shopIds, shopId }) =>
          String(shopIds ?? shopId)
            .split(',')
            .includes(String(shop.id)),
        )
        .map((staff) => ({ ...withoutSecrets(staff), code: staff.mobile })),
    })),
  }),
  'vx-mdm-loadSpecialAuthList': () => ({ staffList: [] }),
  'vx-mdm-confirmAuthorization': allow(Features.staff.edit, once(authorize)),
  'vx-mdm-staff-staffAuthAbleChainAuthShop': () => ({ rows: [] }),
  'vx-mdm-userShop-assignableRofaAccounts': () => ({ rows: [], total: 0 }),
  'vx-mdm-user-setUserLocation': allow(everybody, ({ longitude, latitude }, session) => {
    update('hr_staff', session.userId, { longitude, latitude }, session);
    return { val: 1 };
  }),
} satisfies Record<string, Handler>;
