import { afterAll, beforeAll, expect, test } from 'vitest';
import { NEEDS_CONSENT } from '../../../src/bill/saveRefusals';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { call } from '../../call';
import type { Form } from '../../core/people/session';
import { sentCode } from '../../core/people/smsCodes';
import { dateText } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const [MANAGER, CLERK, SECOND_CLERK] = ['02', '03', '06'].map((end) => `138000000${end}`);
const password = 'Quillo2026';

beforeAll(() => openTestShop({ sales: 60 }));
afterAll(closeTestShop);

function codeFor(mobile: string) {
  logIn().ask('vx-mdm-staff-sendCode', { phone: mobile });
  return sentCode(mobile);
}

const logInByCode = (mobile: string) =>
  call({ apiKey: 'vx-mdm-rofa-login', mobile, verifyCode: codeFor(mobile) });

const isLoggedIn = ({ post }: ReturnType<typeof logIn>) => post('vx-om-getPositionList').code === 0;

const roleOf = (code: string): Form =>
  logIn()
    .ask('vx-om-getPositionList')
    .rows.find((role: Form) => role.code === code);

function hire(userName: string, mobile = ''): number {
  const person = { userName, mobile, roleIds: String(roleOf('clerk').id) };
  return logIn().ask('vx-mdm-saveStaff', person).val;
}

test('somebody new logs in with a code, sets a password, and is out when his authorisation ends', () => {
  const mobile = '13700000001';
  const staffId = hire('新人', mobile);
  const verifyCode = codeFor(mobile);
  expect(call({ apiKey: 'vx-mdm-rofa-login', mobile, verifyCode }).msg).toBe('您的手机号尚未注册');
  logIn().ask('vx-mdm-confirmAuthorization', { staffId, authPhone: mobile, verifyCode });

  const first = logInByCode(mobile).data;
  expect(first).toMatchObject({ userId: staffId, shopId: 11, roleNames: '店员' });
  const set = { apiKey: 'vx-mdm-staff-updateRofaPassword', newPassword: password };
  expect(call({ ...set, sessionId: first.sessionId }).code).toBe(0);

  const phone = logIn(mobile);
  logIn().ask('vx-mdm-cancleAuthorization', { staffId }, { shopId: 11, unitId: 1 });
  expect(isLoggedIn(phone)).toBe(false);
  expect(() => logIn(mobile)).toThrow('账号已停用');
});

test('a unit without phones gets accounts from the server, and a freed one has another password', () => {
  const { ask } = logIn();
  const save = (val: string) =>
    ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.unit,
      data: [{ ownerId: 1, code: 'rofa_auth_without_mobile', val }],
    });
  save('1');
  const staffId = hire('小李');
  const bound = ask('vx-mdm-confirmAuthorization', { staffId });
  expect(bound).toMatchObject({ phone: 'QL1001-01', staffName: '小李' });
  const login = { apiKey: 'vx-mdm-rofa-loginByPassword', mobile: bound.phone };
  expect(call({ ...login, password: bound.password }).data.userId).toBe(staffId);

  ask('vx-mdm-cancleAuthorization', { staffId, shopId: 11 });
  expect(ask('vx-mdm-userShop-assignableRofaAccounts').rows).toEqual([{ account: bound.phone }]);
  const next = ask('vx-mdm-confirmAuthorization', { staffId: hire('小王'), account: bound.phone });
  expect(call({ ...login, password: bound.password }).code).toBe(-1);
  const person = logIn(bound.phone, next.password);
  save('0');
  // No code reaches it: who closes it has just shown the password.
  const close = () => person.post('vx-mdm-user-closeAccount').code;
  expect(close()).toBe(-1);
  person.ask('vx-mdm-staff-checkPassword', { password: next.password });
  expect(close()).toBe(0);
  expect(isLoggedIn(person)).toBe(false);
});

test('other figures for a position send its holders to the login, and nobody else', () => {
  const [clerk, manager, boss] = [logIn(CLERK), logIn(MANAGER), logIn()];
  const { ver: _ver, ...role } = boss.ask('vx-om-role-getWithPrivs', { id: roleOf('clerk').id });
  const save = (cols: Form[]) => boss.ask('vx-om-role-saveWithPrivs', { ...role, cols });
  save([...role.cols].reverse());
  expect(isLoggedIn(clerk)).toBe(true);
  save(
    role.cols.map((col: Form) => ({
      ...col,
      mode: col.colAlias === Generals.brand ? '0' : col.mode,
    })),
  );
  expect([clerk, manager, boss].map(isLoggedIn)).toEqual([false, true, true]);
});

test('another position sends its holder to the login, and so does one that is stopped', () => {
  const { ask, post } = logIn();
  const [clerk, manager] = [roleOf('clerk').id, roleOf('manager').id];
  const phone = logIn(SECOND_CLERK);
  const id = phone.record.userId;
  ask('vx-mdm-saveStaff', { id, roleIds: String(clerk), rem: '全职' });
  expect(isLoggedIn(phone)).toBe(true);
  ask('vx-mdm-saveStaff', { id, roleIds: String(manager) });
  expect(isLoggedIn(phone)).toBe(false);

  const next = logIn(SECOND_CLERK);
  const seen = () => next.ask('vx-config-syncGeneralFuncs', { roleId: clerk }).rows;
  expect(seen()).toEqual(ask('vx-om-role-getWithPrivs', { id: manager }).cols);
  const { msg: consent } = post('vx-om-role-disable', { ids: manager });
  expect([consent, isLoggedIn(next)]).toEqual([expect.stringContaining('2名店员'), true]);
  ask('vx-om-role-disable', { ids: manager, consent });
  expect(isLoggedIn(next)).toBe(false);
  ask('vx-om-role-enable', { ids: manager });
  ask('vx-mdm-saveStaff', { id, roleIds: String(clerk) });
});

test('a preset position gets its rights back, one of the shop’s own has none', () => {
  const { ask } = logIn();
  const rightsOf = (id: number) => ask('vx-om-role-getWithPrivs', { id }).funcs.length;
  const { id, name } = roleOf('trainee');
  const preset = rightsOf(id);
  ask('vx-om-role-saveWithPrivs', { id, name, funcs: [] });
  expect(rightsOf(id)).toBe(0);
  ask('vx-om-role-reset', { id });
  expect(rightsOf(id)).toBe(preset);

  const funcs = [{ id: Features.sale.query }];
  const own = ask('vx-om-role-saveWithPrivs', { name: '周末班', funcs }).val;
  ask('vx-om-role-reset', { id: own });
  expect(rightsOf(own)).toBe(0);
});

test('a new password ends the person’s other logins', () => {
  const phone = logIn(SECOND_CLERK);
  const staffId = phone.record.userId;
  logIn().ask('vx-mdm-updateStaffLoginPwd', { staffId, newPassword: 'abc123456' });
  expect(isLoggedIn(phone)).toBe(false);
});

test('shops stand in the order that the person gave them, in every list', () => {
  const { ask } = logIn();
  const shops = (method: string) => ask(method).rows.map(({ id }: Form) => id);
  const turned = shops('vx-mdm-org-shop-list-by-device').reverse();
  const order = turned.map((shopId: number) => ({ shopId, unitId: Math.floor(shopId / 10) }));
  ask('vx-mdm-org-shop-updateShowOrder', order);
  expect(shops('vx-mdm-org-shop-list-by-device')).toEqual(turned);
  const here = shops('vx-mdm-org-shop-list');
  expect(here).toEqual(turned.filter((id: number) => here.includes(id)));
});

test('a position that may look back two days gets no older bills', () => {
  const { ask } = logIn();
  const clerk = roleOf('clerk').id;
  const limit = (val: string) =>
    ask('vx-config-saveSystemParam', {
      ownerKind: ParameterOwner.role,
      data: [{ ownerId: clerk, code: RoleParamKeys.search_prodate_his, val }],
    });
  const days = () =>
    logIn(CLERK)
      .ask('vx-rofa-sales-bill-list', { proDateGte: '2020-01-01' })
      .rows.map(({ proDate }: Form) => String(proDate).slice(0, 10));
  const first = dateText(new Date(Date.now() - 24 * 60 * 60 * 1000));
  expect(days().some((day: string) => day < first)).toBe(true);
  limit('2');
  expect(days().filter((day: string) => day < first)).toEqual([]);
  limit('');
});

test('another number in somebody’s record is no login, and whoever types it hears that', () => {
  const boss = logIn();
  const [old, next] = ['13700000021', '13700000022'];
  const id = hire('换号', old);
  boss.ask('vx-mdm-confirmAuthorization', {
    staffId: id,
    authPhone: old,
    verifyCode: codeFor(old),
  });
  boss.ask('vx-mdm-saveStaff', { id, userName: '换号了', mobile: old });
  const asked = boss.post('vx-mdm-saveStaff', { id, mobile: next });
  expect(asked).toMatchObject({ code: NEEDS_CONSENT, msg: expect.stringContaining(old) });
  boss.ask('vx-mdm-saveStaff', { id, mobile: next, consent: asked.msg });
  expect(logInByCode(next).msg).toBe('您的手机号尚未注册');
  expect(logInByCode(old).data.userId).toBe(id);
  // The numbers are two already.
  boss.ask('vx-mdm-saveStaff', { id, mobile: '13700000023' });
});
