import { randomBytes } from 'node:crypto';
import { Features, functionCatalogue } from '../../src/core/Features';
import { once } from '../once';
import { hashPassword } from '../passwords';
import { flag, get, getOne, list, type Rec, records, saveRecord, update } from '../record';
import { allow, everybody, need } from '../rights';
import { type Form, type Handler, refuse, type Session } from '../session';
import { checkCode, sendCode } from '../smsCodes';
import { addLogin, findLogin, hasLogin, setPassword } from './login';

/** A new password for somebody else: only the boss for the boss, otherwise who may edit staff. */
const resetPassword: Handler = ({ staffId, newPassword }, session) => {
  const staff = get('hr_staff', staffId || session.userId, session);
  const isBoss = String(staff.roleCodes).split(',').includes('gm');
  if (isBoss && !session.isBoss) refuse('您当前暂无该权限');
  if (staff.id !== session.userId) need(Features.staff.edit, session);
  setPassword(findLogin(staff.mobile).id, newPassword, session);
  return { val: 1 };
};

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
  need(Features.staff.edit, session);
  const { roleIds, ...fields } = form;
  const roles = roleIds === undefined ? {} : roleFields(roleIds, session);
  const saved = saveRecord('hr_staff', { ...fields, ...roles }, session);
  return { val: saved.id };
};

/** Parameters of a position lie beside it, so that they can be read like all others. */
const saveRole: Handler = (form, session) => {
  need(Features.position.edit, session);
  const known = Number(form.id) > 0 && get('role', form.id, session);
  if (known && known.code === 'gm') refuse('老板的权限不能修改');
  const saved = saveRecord('role', known ? form : { code: `role${Date.now()}`, ...form }, session);
  return { val: saved.id };
};

const withoutSecrets = ({ extProps: _props, ...staff }: Rec): Form => staff;

export default {
  'vx-func-codes': () => ({ options: functionCatalogue }),
  'vx-om-getPositionList': list('role', { orderBy: 'id' }),
  'vx-om-role-getWithPrivs': getOne('role'),
  'vx-om-role-saveWithPrivs': allow(Features.position.edit, once(saveRole)),
  'vx-om-role-enable': allow(Features.position.edit, flag('role', 1)),
  'vx-om-role-disable': allow(Features.position.edit, flag('role', 0)),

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
  'vx-mdm-confirmAuthorization': allow(
    Features.staff.edit,
    ({ staffId, authPhone, verifyCode, shopId }, session) => {
      need(Features.staff.edit, session);
      const staff = get('hr_staff', staffId, session);
      if (authPhone) checkCode(authPhone, verifyCode);
      const shops = new Set(String(staff.shopIds ?? staff.shopId).split(','));
      shops.add(String(shopId ?? session.shopId));
      const phone = String(authPhone ?? staff.mobile);
      update('hr_staff', staff.id, { mobile: phone, shopIds: [...shops].join() }, session);
      const password = hasLogin(phone) ? undefined : randomBytes(6).toString('base64url');
      if (password) addLogin(phone, hashPassword(password));
      return { phone, password, staffName: staff.userName };
    },
  ),
  'vx-mdm-staff-staffAuthAbleChainAuthShop': () => ({ rows: [] }),
  'vx-mdm-userShop-assignableRofaAccounts': () => ({ rows: [], total: 0 }),
  'vx-mdm-user-setUserLocation': allow(everybody, ({ longitude, latitude }, session) => {
    update('hr_staff', session.userId, { longitude, latitude }, session);
    return { val: 1 };
  }),
} satisfies Record<string, Handler>;
