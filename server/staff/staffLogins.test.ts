import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { call } from '../call';
import type { Form } from '../core/people/session';
import { sentCode } from '../core/people/smsCodes';
import { dateText, get } from '../core/records/record';
import { attendancePage } from '../pages/attendancePage';
import { closeTestShop, logIn, openTestShop } from '../testShop';
import { signIn } from './methods/attendance';

const CLERK = { id: 103, account: '13800000003' };
const COLLEAGUE = 106;
const BOSS = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

beforeEach(() => openTestShop());
afterEach(closeTestShop);

function bind(staffId: number, authPhone: string) {
  const { ask, post } = logIn();
  ask('vx-mdm-staff-sendCode', { phone: authPhone });
  const form = { staffId, authPhone, verifyCode: sentCode(authPhone) };
  return { form, post, answer: post('vx-mdm-confirmAuthorization', form) };
}

test('the number of somebody who has left lets the next one in', () => {
  expect(bind(COLLEAGUE, CLERK.account).answer.msg).toContain('其他员工');
  const stopped = { id: CLERK.id, flag: 0 };
  const { msg: consent } = logIn().post('vx-mdm-saveStaff', stopped);
  expect(consent).toMatch(/名下有\d+位客户/);
  logIn().ask('vx-mdm-saveStaff', { ...stopped, consent });
  expect(bind(COLLEAGUE, CLERK.account).answer).toMatchObject({ code: 0 });
  // Whoever has left still knows the password.
  expect(() => logIn(CLERK.account)).toThrow('账号或密码错误');
  logIn().ask('vx-mdm-staff-sendCode', { phone: CLERK.account });
  const code = { mobile: CLERK.account, verifyCode: sentCode(CLERK.account) };
  expect(call({ apiKey: 'vx-mdm-rofa-login', ...code }).data.userId).toBe(COLLEAGUE);
});

test('whoever has a code sent hears where it is, since no message leaves the server', () => {
  const { note } = logIn().ask('vx-mdm-staff-sendCode', { phone: '13700000009' });
  expect(note).toContain('启动店铺的窗口');
});

test('a new clerk of another shop logs in there, whichever shop is open', () => {
  const { ask } = logIn();
  const roleIds = String(get('hr_staff', CLERK.id, BOSS).roleIds);
  const { val: staffId } = ask('vx-mdm-saveStaff', { userName: '河西新人', roleIds, shopId: 12 });
  const mobile = '13700000031';
  expect(bind(staffId, mobile).answer).toMatchObject({ code: 0 });
  ask('vx-mdm-staff-sendCode', { phone: mobile });
  const login = { apiKey: 'vx-mdm-rofa-login', mobile, verifyCode: sentCode(mobile) };
  expect(call(login).data).toMatchObject({ userId: staffId, shopId: 12 });
});

test('who takes the shops over leads them all, and the former owner is out', () => {
  const former = logIn();
  const next = '13700000041';
  const asked = former.post('vx-mdm-saveStaff', { id: BOSS.userId, mobile: next });
  expect(asked.msg).toContain('新增一位老板');
  const { roleIds } = get('hr_staff', BOSS.userId, BOSS);
  const { val: staffId } = former.ask('vx-mdm-saveStaff', {
    userName: '周敏',
    mobile: next,
    roleIds,
  });
  const { post, form } = bind(staffId, next);
  expect(post('vx-mdm-confirmAuthorization', form)).toMatchObject({ code: 0 });

  const newPassword = 'zhoumin99';
  former.ask('vx-mdm-updateStaffLoginPwd', undefined, { staffId, newPassword });
  // So does whoever worked in one of them until now.
  former.ask('vx-mdm-saveStaff', { id: CLERK.id, roleIds });
  const owner = logIn(next, newPassword);
  for (const { ask } of [owner, logIn(CLERK.account)]) {
    const names = ask('vx-mdm-org-shop-list-by-device').rows.map(({ name }: Form) => name);
    expect(names).toEqual(['人民路店', '万象城店']);
  }
  const stopped = { id: BOSS.userId, flag: 0 };
  const { msg: consent } = owner.post('vx-mdm-saveStaff', stopped);
  owner.ask('vx-mdm-saveStaff', { ...stopped, consent });
  expect(former.post('vx-rofa-hasTodo').msg).toContain('会话已失效');
});

test('who binds again after a lost answer needs no second code', () => {
  const { form, post } = bind(COLLEAGUE, '13700000009');
  expect(post('vx-mdm-confirmAuthorization', form)).toMatchObject({ code: 0 });
  const other = { ...form, authPhone: '13700000010' };
  expect(post('vx-mdm-confirmAuthorization', other).code).toBeLessThan(0);
});

test('who loses a shop with his special authorisation doesn’t go on working there', () => {
  const { ask } = logIn();
  const give = (...shopIds: number[]) => {
    ask('vx-mdm-staff-sendCode', { phone: CLERK.account });
    const code = { authPhone: CLERK.account, verifyCode: sentCode(CLERK.account) };
    ask('vx-mdm-saveSepcialAuthStaff', { staffId: CLERK.id, shopIds, ...code });
  };
  give(11, 12);
  const [here, there] = [logIn(CLERK.account), logIn(CLERK.account)];
  there.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: 12 });
  give(11);
  expect(here.post('vx-rofa-hasTodo').code).toBe(0);
  expect(there.post('vx-rofa-hasTodo').msg).toContain('会话已失效');
});

test('who leads another business of the chain too lets its staff in from here, and nobody else does', () => {
  const { ask } = logIn();
  const [shop, ...others] = ask('vx-mdm-staff-staffAuthAbleChainAuthShop').rows;
  expect([shop.name, others]).toEqual(['解放街店', []]);
  const there = { unitId: shop.unitId, shopId: shop.id };
  const free = () =>
    ask('vx-mdm-fetchChainStaffList', there).rows.map(({ userName }: Form) => userName);
  expect(free()).toEqual(['沈小满', '顾青']);
  const [{ id: staffId }] = ask('vx-mdm-fetchChainStaffList', there).rows;

  const mobile = '13700000021';
  ask('vx-mdm-staff-sendCode', { phone: mobile });
  const form = { staffId, authPhone: mobile, verifyCode: sentCode(mobile), ...there };
  const manager = logIn('13800000002');
  expect(manager.ask('vx-mdm-staff-staffAuthAbleChainAuthShop').rows).toEqual([]);
  expect(manager.post('vx-mdm-confirmAuthorization', form).msg).toContain('权限');
  ask('vx-mdm-confirmAuthorization', form);
  expect(free()).toEqual(['顾青']);
  const listed = () =>
    ask('vx-mdm-loadAuthorizationList', { authType: 'assign' }).rows[0].staffs.filter(
      ({ roleCodes }: Form) => roleCodes === 'clerk',
    );
  expect(listed()).toMatchObject([{ userName: '沈小满', code: mobile, ...there }]);
  ask('vx-mdm-cancleAuthorization', { staffId }, there);
  expect(listed()).toEqual([]);
});

test('a shop that issues accounts gives nobody’s own phone number a password', () => {
  const { ask } = logIn();
  const data = [{ ownerId: 1, code: 'rofa_auth_without_mobile', val: '1' }];
  ask('vx-config-saveSystemParam', { ownerKind: '7', data });
  const issued = ask('vx-mdm-confirmAuthorization', { staffId: CLERK.id });
  expect(issued).toMatchObject({ phone: 'QL1001-01', password: expect.stringMatching(/.{6,}/) });
  const again = ask('vx-mdm-confirmAuthorization', { staffId: CLERK.id });
  expect(again.phone).toBe(issued.phone);
  expect(again.password).not.toBe(issued.password);
});

test('who signs in two people with one phone is told to whoever reads the list', () => {
  const { ask } = logIn();
  const url = new URL(ask('vx-mdm-attendance-code', {}).val, 'http://localhost');
  for (const [name, phone] of [
    ['唐糖', 'a'],
    ['顾里', 'a'],
    ['南湘', 'b'],
    ['没有手机', ''],
    ['也没有', ''],
  ]) {
    attendancePage(url, 'n', { name, phone });
  }
  const { rows } = ask('vx-mdm-attendance-stat', { bizDate: dateText(), shopId: 11, pageSize: 0 });
  const marked = rows.filter(({ phoneOf }: Form) => phoneOf.length);
  expect(marked.map(({ nickName, phoneOf }: Form) => [nickName, phoneOf])).toEqual([
    ['唐糖', ['顾里']],
    ['顾里', ['唐糖']],
  ]);
});

test('a scan of the attendance code puts its person on the list, again too', () => {
  const { ask } = logIn();
  const url = new URL(ask('vx-mdm-attendance-code', {}).val, 'http://localhost');
  const people = () =>
    ask('vx-mdm-attendance-findEmployees', { shopId: 11 }).rows.filter(
      ({ nickName }: Form) => nickName === '方晴',
    );
  expect(attendancePage(url, 'n', { name: '方晴' })).toContain('上班打卡成功');
  ask('vx-mdm-attendance-saveEmployee', { id: people()[0].id, staffId: CLERK.id, rem: '周末' });
  expect(people()).toMatchObject([{ rem: '周末', staffName: '王小燕' }]);
  ask('vx-mdm-attendance-saveEmployee', { id: people()[0].id, flag: 0 });
  expect(people()).toEqual([]);
  // A second tap isn't the end of the day, nor is a second scan.
  expect(attendancePage(url, 'n', { name: '方晴' })).toContain('上班打卡成功');
  vi.setSystemTime(Date.now() + 60_000);
  expect(attendancePage(url, 'n', { name: '方晴' })).toContain('现在要下班打卡吗');
  expect(attendancePage(url, 'n', { name: '方晴', isSure: '1' })).toContain('下班打卡成功');
  vi.useRealTimers();
  expect(people()).toHaveLength(1);

  ask('vx-mdm-attendance-saveRules', { begin: '8：30', end: '17:30' });
  expect(ask('vx-mdm-attendance-rules', {})).toEqual({ begin: '08:30', end: '17:30' });

  const key = url.searchParams.get('key');
  const told = ['vx-mdm-org-shop-list', 'vx-mdm-org-shop-list-by-device', 'vx-mdm-org-getFull'];
  for (const method of told) expect(JSON.stringify(ask(method, {}))).not.toContain(key);
});

test.each([
  ['09:00', '18:00', ['14:00', '00:40', '08:50'], [['14:00', '00:40'], ['08:50']]],
  ['09:00', '18:00', ['08:50', '08:55'], [['08:50'], ['08:55']]],
  ['16:00', '01:00', ['15:50', '01:10', '15:40'], [['15:50', '01:10'], ['15:40']]],
])('where work goes from %s to %s, scans at %s belong to their days', (begin, end, scans, days) => {
  const { ask } = logIn();
  const noon = new Date(2027, 2, 9, 12);
  vi.setSystemTime(noon);
  ask('vx-mdm-attendance-saveRules', { begin, end });
  const name = `${end} ${scans.length}`;
  const url = new URL(ask('vx-mdm-attendance-code', {}).val, 'http://localhost');
  for (const [index, scan] of scans.entries()) {
    const [hour, minute] = scan.split(':').map(Number);
    vi.setSystemTime(new Date(2027, 2, index ? 10 : 9, hour, minute));
    attendancePage(url, 'n', { name });
  }
  vi.setSystemTime(noon.getTime() + 36 * 60 * 60_000);
  const { id } = ask('vx-mdm-attendance-findEmployees', { shopId: 11, pageSize: 0 }).rows.find(
    ({ nickName }: Form) => nickName === name,
  );
  const { rows } = ask('vx-mdm-attendance-month', { id, month: '2027-03' });
  vi.useRealTimers();
  const clocks = rows.map(({ inTime, outTime }: Form) =>
    [inTime, outTime].filter(Boolean).map((time) => time.slice(11, 16)),
  );
  expect(clocks).toEqual(days);
  expect(rows[0]).toMatchObject({ isLate: scans[0] > begin, isEarly: false });
});

test('other working hours make nobody late on a day that is over', () => {
  const { ask } = logIn();
  const url = new URL(ask('vx-mdm-attendance-code', {}).val, 'http://localhost');
  vi.setSystemTime(new Date(2027, 3, 5, 7));
  ask('vx-mdm-attendance-saveRules', { begin: '09:00', end: '18:00' });
  for (const day of [5, 6, 7]) {
    vi.setSystemTime(new Date(2027, 3, day, 8, 50));
    attendancePage(url, 'n', { name: '早到' });
    if (day === 5) ask('vx-mdm-attendance-saveRules', { begin: '08:55', end: '18:00' });
    if (day === 6) ask('vx-mdm-attendance-saveRules', { begin: '08:00', end: '18:00' });
  }
  const people = ask('vx-mdm-attendance-findEmployees', { shopId: 11, pageSize: 0 }).rows;
  const { id } = people.find(({ nickName }: Form) => nickName === '早到');
  const { rows } = ask('vx-mdm-attendance-month', { id, month: '2027-04' });
  vi.useRealTimers();
  expect(rows.map(({ isLate }: Form) => isLate)).toEqual([false, true, true]);
});

test('who reads the attendance code on the wall fills no list with invented names', () => {
  const { ask } = logIn();
  const url = new URL(ask('vx-mdm-attendance-code', {}).val, 'http://localhost');
  attendancePage(url, 'n', { name: '方晴' });
  for (let number = 0; number < 100; number += 1)
    attendancePage(url, 'n', { name: `陌生人${number}` });
  const invented = () =>
    ask('vx-mdm-attendance-findEmployees', { shopId: 11, pageSize: 200 }).rows.filter(
      ({ nickName }: Form) => nickName.startsWith('陌生人'),
    );
  expect(invented().length).toBeLessThan(50);
  expect(attendancePage(url, 'n', { name: '新员工' })).toContain('请联系店长');
  expect(attendancePage(url, 'n', { name: '方晴' })).toContain('上班打卡成功');
  ask('vx-mdm-attendance-saveEmployee', { id: invented()[0].id, flag: 0 });
  expect(attendancePage(url, 'n', { name: '新员工' })).toContain('上班打卡成功');

  // Nor does he bring back another day whom the shop has taken off its list.
  const takenOff = invented();
  for (const { id } of takenOff) ask('vx-mdm-attendance-saveEmployee', { id, flag: 0 });
  vi.setSystemTime(Date.now() + 24 * 60 * 60_000);
  for (let number = 0; number < 30; number += 1)
    attendancePage(url, 'n', { name: `陌生人又来${number}` });
  for (const { nickName } of takenOff) attendancePage(url, 'n', { name: nickName });
  vi.useRealTimers();
  expect(invented()).toHaveLength(30);
});

test('a day of attendance keeps who has left since, and has nobody who came later', () => {
  const { ask } = logIn();
  const shop = get('shop', 11, BOSS);
  const namesOn = (bizDate: string) =>
    ask('vx-mdm-attendance-stat', { bizDate, shopId: 11 }).rows.map(
      ({ nickName }: Form) => nickName,
    );
  signIn(shop, '方晴');
  const daysFromNow = (days: number) => dateText(new Date(Date.now() + days * 24 * 60 * 60 * 1000));
  const [today, tomorrow] = [0, 1].map(daysFromNow);
  expect(namesOn(today)).toContain('方晴');
  expect(namesOn(daysFromNow(-2))).not.toContain('方晴');
  const { rows } = ask('vx-mdm-attendance-findEmployees', { shopId: 11 });
  const { id } = rows.find(({ nickName }: Form) => nickName === '方晴');
  ask('vx-mdm-attendance-saveEmployee', { id, flag: 0 });
  expect(namesOn(today)).toContain('方晴');
  expect(namesOn(tomorrow)).not.toContain('方晴');
});
