import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { call } from '../../call';
import { demoLogins } from '../../demo/seed';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import type { Form } from './session';
import { sentCode } from './smsCodes';

const [BOSS, MANAGER, CLERK, TRAINEE] = ['01', '02', '03', '05'].map((end) => `138000000${end}`);
/** The boss of another unit, who employs one of the clerks too. */
const OTHER_BOSS = '13800000031';

/** Binds somebody to a number that says yes by its code. */
function authorize(by: string, staffId: number, authPhone: string) {
  const { ask } = logIn(by);
  ask('vx-mdm-staff-sendCode', { phone: authPhone });
  ask('vx-mdm-confirmAuthorization', { staffId, authPhone, verifyCode: sentCode(authPhone) });
}

beforeAll(() => {
  openTestShop();
  const { ask } = logIn(OTHER_BOSS);
  const [role] = ask('vx-om-getPositionList').rows.filter(({ code }: Form) => code === 'clerk');
  const person = { userName: '周敏', mobile: '13800000004', roleIds: role.id };
  authorize(OTHER_BOSS, ask('vx-mdm-saveStaff', person).val, person.mobile);
});
afterAll(closeTestShop);

const staffOf = (mobile: string, by = BOSS): Form =>
  logIn(by)
    .ask('vx-mdm-loadAllStaff', {})
    .rows.find((staff: Form) => staff.mobile === mobile);

const roleOf = (code: string): Form =>
  logIn()
    .ask('vx-om-getPositionList', {})
    .rows.find((role: Form) => role.code === code);

test.each<[who: string, what: string, method: string, form: () => Form, message: string]>([
  [
    CLERK,
    'change the shop’s parameters',
    'vx-config-saveSystemParam',
    () => ({ ownerKind: '9', data: [{ ownerId: 11, code: 'price_scale', val: '0' }] }),
    '权限',
  ],
  [
    CLERK,
    'give a colleague a password',
    'vx-mdm-updateStaffLoginPwd',
    () => ({ staffId: 106, newPassword: 'abc123456' }),
    '权限',
  ],
  [
    CLERK,
    'change positions',
    'vx-om-role-saveWithPrivs',
    () => ({ id: 1003, funcs: [{ id: '410-10' }] }),
    '权限',
  ],
  [CLERK, 'void a sale', 'vx-rofa-cancellationBill', () => ({ id: 1 }), '权限'],
  [
    CLERK,
    'make money accounts',
    'vx-fin-simple-acct-save',
    () => ({ name: '私账', acctType: 12 }),
    '权限',
  ],
  [
    TRAINEE,
    'stop the managers’ position',
    'vx-om-role-disable',
    () => ({ id: roleOf('manager').id }),
    '权限',
  ],
  [
    BOSS,
    'stop his own position',
    'vx-om-role-disable',
    () => ({ id: roleOf('gm').id }),
    '不能停用',
  ],
  [
    MANAGER,
    'take the boss’s position',
    'vx-mdm-saveStaff',
    () => ({ id: 102, roleIds: String(roleOf('gm').id) }),
    '只有老板',
  ],
  [
    MANAGER,
    'write his number into the boss’s record',
    'vx-mdm-saveStaff',
    () => ({ id: 101, mobile: MANAGER }),
    '老板',
  ],
  [
    MANAGER,
    'bind the boss’s record to a number',
    'vx-mdm-confirmAuthorization',
    () => ({ staffId: 101 }),
    '老板',
  ],
  [
    MANAGER,
    'give the boss a password',
    'vx-mdm-updateStaffLoginPwd',
    () => ({ staffId: 101, newPassword: 'abc123456' }),
    '老板',
  ],
  [
    MANAGER,
    'write his number into a colleague’s record',
    'vx-mdm-saveStaff',
    () => ({ id: 103, mobile: MANAGER }),
    '手机号已被“陈静”使用',
  ],
  [
    MANAGER,
    'write it there with dashes',
    'vx-mdm-saveStaff',
    () => ({ id: 103, mobile: `+86 ${MANAGER.slice(0, 3)}-${MANAGER.slice(3)}` }),
    '手机号已被“陈静”使用',
  ],
  [
    BOSS,
    'make himself a clerk',
    'vx-mdm-saveStaff',
    () => ({ id: 101, roleIds: String(roleOf('clerk').id) }),
    '老板职位',
  ],
  [
    MANAGER,
    'give a colleague another position',
    'vx-mdm-saveStaff',
    () => ({ id: 103, roleIds: String(roleOf('manager').id) }),
    '只有老板',
  ],
  [
    MANAGER,
    'take over an account by its number',
    'vx-mdm-confirmAuthorization',
    () => ({ staffId: 103, authPhone: OTHER_BOSS, verifyCode: '000000' }),
    '验证码',
  ],
  [
    BOSS,
    'lock himself out',
    'vx-mdm-cancelSelfAuthorization',
    () => ({}),
    '老板的登录授权不能取消',
  ],
  [
    CLERK,
    'let somebody in',
    'vx-mdm-confirmAuthorization',
    () => ({ staffId: 105, authPhone: CLERK }),
    '权限',
  ],
  [
    CLERK,
    'shut somebody out',
    'vx-mdm-cancleAuthorization',
    () => ({ staffId: 105, shopId: 11 }),
    '权限',
  ],
  [
    OTHER_BOSS,
    'give somebody a password who works elsewhere too',
    'vx-mdm-updateStaffLoginPwd',
    () => ({ staffId: staffOf('13800000004', OTHER_BOSS).id, newPassword: 'abc123456' }),
    '本人',
  ],
  [
    OTHER_BOSS,
    'set what may be recharged in a shop of another business',
    'vx-act-recharge-addAndStopOther',
    () => ({ shopId: 11, fixedMoney: 1 }),
    '不存在',
  ],
  [
    BOSS,
    'change his own password without the old one',
    'vx-mdm-updateStaffLoginPwd',
    () => ({ staffId: 101, newPassword: 'abc123456' }),
    '原密码错误',
  ],
])('%s can’t %s', (who, _what, method, makeForm, message) => {
  const form = makeForm();
  expect(logIn(who).post(method, form, form).msg).toContain(message);
});

test('codes of positions never come from a form', () => {
  const manager = logIn(MANAGER);
  manager.ask('vx-mdm-saveStaff', { id: 102, roleCodes: 'gm', rem: '店长' });
  expect(staffOf(MANAGER)).toMatchObject({ roleCodes: 'manager', rem: '店长' });
  logIn().ask('vx-om-role-saveWithPrivs', { name: '副店长', code: 'gm', funcs: [] });
  const codes = logIn()
    .ask('vx-om-getPositionList', {})
    .rows.map(({ code }: Form) => code);
  expect(codes.filter((code: string) => code === 'gm')).toHaveLength(1);
});

test('a new number in the record leaves the account alone', () => {
  const form = { id: 106, mobile: '139 0000 0106' };
  const { msg: consent } = logIn(MANAGER).post('vx-mdm-saveStaff', form);
  logIn(MANAGER).ask('vx-mdm-saveStaff', { ...form, consent });
  expect(logIn('13800000006').record).toMatchObject({ userId: 106, mobile: '13900000106' });
  expect(() => logIn('13900000106')).toThrow('账号或密码错误');
});

test('a code from the phone changes a forgotten password', () => {
  const { ask } = logIn(CLERK);
  ask('vx-mdm-staff-sendCode', { mobile: CLERK });
  const form = { verifyCode: sentCode(CLERK), newPassword: 'abc123456' };
  ask('vx-mdm-staff-updateRofaPassword', form);
  const login = { apiKey: 'vx-mdm-rofa-loginByPassword', mobile: CLERK };
  expect(call({ ...login, password: form.newPassword }).code).toBe(0);
});

test('wrong passwords are answered ever more slowly, and then the right one has to wait too', () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  // Those of the tests before count for a second.
  vi.advanceTimersByTime(1001);
  const { account: mobile, password } = demoLogins[1];
  const attempt = (given: string) =>
    call({ apiKey: 'vx-mdm-rofa-loginByPassword', mobile, password: given }).msg;
  const wrong = Array.from({ length: 5 }, () => attempt('guess'));
  expect(new Set(wrong)).toEqual(new Set(['账号或密码错误']));
  expect(attempt(password)).toContain('30秒后');
  vi.advanceTimersByTime(30_000);
  expect(attempt('guess')).toBe('账号或密码错误');
  expect(attempt(password)).toContain('60秒后');
  vi.advanceTimersByTime(60_000);
  expect(attempt(password)).toBe('');
  vi.useRealTimers();
});
