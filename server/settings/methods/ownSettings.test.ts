import { beforeEach, expect, test } from 'vitest';
import { DictType } from '../../../src/db/DictType';
import { doAtOnce } from '../../core/background/daily';
import { playServices } from '../../core/outside';
import type { Session } from '../../core/people/session';
import { sentCode } from '../../core/people/smsCodes';
import { dateText, records, update } from '../../core/records/record';
import { smsPayPage } from '../../pages/smsPayPage';
import { logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';

playServices('sms');
beforeEach(() => openTestShop({ sales: 10 }));

const saveParam = (person: ReturnType<typeof logIn>, ownerKind: string, entry: object) =>
  person.post('vx-config-saveSystemParam', {
    ownerKind,
    data: [{ domainKind: 'business', ownerId: ownerKind === '7' ? 1 : 11, ...entry }],
  });

test('a paid package of messages comes once, for all shops of the unit', () => {
  const boss = logIn();
  const balance = () => logIn('13800000004').ask('vx-mdm-getUnitSmsBalance').val;
  expect(balance()).toBe(464);
  const { val } = boss.ask('vx-mdm-branch-rechargeSmsBycrm', { productId: 936 });
  const token = new URL(val, 'http://shop.test').searchParams.get('token') ?? '';
  expect(smsPayPage(token, false)).toContain('100元');
  expect(balance()).toBe(464);
  for (const _press of [1, 2]) smsPayPage(token, true);
  expect(balance()).toBe(1464);
  expect(boss.ask('vx-mdm-getSmsBalnaceChangeLogPdf').val).toMatch(/\.pdf$/);
  expect(boss.post('vx-mdm-branch-rechargeSmsBycrm', { productId: 1 }).code).toBeLessThan(0);
  expect(logIn(CLERK).post('vx-mdm-branch-rechargeSmsBycrm', { productId: 936 }).msg).toContain(
    '权限',
  );
});

test('a shop that began in yen has cents with dollars, and keeps them', () => {
  const boss = logIn();
  saveParam(boss, '9', { code: 'price_scale', val: '0' });
  const decimals = ['CNY', 'JPY', 'USD', 'JPY'].map((abbr) => {
    boss.ask('vx-config-currency-save', { abbr });
    return boss.ask('vx-config-param-getParamVal', {
      ownerKind: '9',
      ownerId: 11,
      code: 'price_scale',
    }).val;
  });
  // Who sells without cents in another currency, and leaves that as it is, goes on so.
  expect(decimals).toEqual(['0', '0', '2', '2']);
});

test('the goals of the months make that of the year', () => {
  const boss = logIn();
  const months: (number | null)[] = Array(12).fill(null).fill(1000, 0, 2);
  const save = (more: object) =>
    boss.post('vx-rofa-achieveGoal-save', { userId: 104, year: 2026, months, ...more });
  expect(save({}).data.salesMoney).toBe(2000);
  expect(save({ months: months.with(1, 500) }).data.salesMoney).toBe(1500);
  const { rows } = boss.ask('vx-rofa-achieveGoal-findYear', { year: 2026 });
  expect(rows.find(({ id }: { id: number }) => id === 104)).toMatchObject({
    userName: '周敏',
    salesMoney: 1500,
  });
  expect(rows.find(({ id }: { id: number }) => id === 105).salesMoney).toBeUndefined();
  const { months: kept } = boss.ask('vx-rofa-achieveGoal-findMonth', { userId: 104, year: 2026 });
  expect(kept.slice(0, 3)).toEqual([1000, 500, null]);
  for (const wrong of [{ months: [1] }, { months: months.with(0, 1.5) }, { userId: 201 }]) {
    expect(save(wrong).code).toBeLessThan(0);
  }
  expect(logIn(CLERK).post('vx-rofa-achieveGoal-findYear').msg).toContain('权限');
});

test('who holds a chosen position reads in the evening what he sold', () => {
  const boss = logIn();
  const session = { ...boss.record, id: '' } as unknown as Session;
  const received = () => records('message', { tagOne: 'sellerAchieve' }, session);
  doAtOnce('sellerReport');
  expect(received()).toEqual([]);
  const roleId = Number(logIn(CLERK).record.roleIds);
  saveParam(boss, '7', { code: 'seller_daily_report', val: { flag: 1, roleIds: [roleId] } });
  doAtOnce('sellerReport');
  const readers = received().map(({ userId }) => userId);
  expect(readers).toContain(103);
  expect(readers).not.toContain(102);
  expect(readers).toEqual([...new Set(readers)]);
  expect(received()[0]).toMatchObject({ staffId: readers[0], proDate: expect.any(String) });
  update('role', roleId, { flag: 0 }, session);
  doAtOnce('sellerReport');
  expect(received()).toHaveLength(readers.length);
  update('role', roleId, { flag: 1 }, session);
});

test('a day’s summary says what the figures say; others’ are for who may see them', () => {
  const boss = logIn();
  const proDate = dateText();
  const form = { proDateGte: proDate, proDateLte: proDate, pageSize: 100 };
  const { rows } = boss.ask('vx-rofa-fetchStatisticsStaffPerformanceData', form);
  const { id: staffId, performance, totalNum, billNum } = rows[0];
  const summary = boss.ask('vx-rofa-sellerAchieve-get', { proDate, staffId });
  expect(summary).toMatchObject({ performance, totalNum, billNum });
  expect(summary.goods.length).toBeGreaterThan(0);
  const clerk = logIn(CLERK);
  expect(clerk.ask('vx-rofa-sellerAchieve-get', { proDate, staffId: 103 }).userName).toBe('王小燕');
  expect(clerk.post('vx-rofa-sellerAchieve-get', { proDate, staffId: 101 }).msg).toContain('权限');
});

test('the security code is set by the boss who has shown his password', () => {
  const entry = { code: 'rofa_security_code', val: '1357' };
  const boss = logIn();
  expect(saveParam(boss, '9', entry).msg).toBe('请先验证登录密码');
  boss.ask('vx-mdm-staff-checkPassword', { password: 'Quillo2026' });
  expect(saveParam(boss, '9', entry).code).toBe(0);
  expect(saveParam(logIn('13800000002'), '9', entry).code).toBeLessThan(0);

  const clerk = logIn(CLERK);
  const asked = { ownerKind: '9', ownerId: 11, codes: entry.code, code: entry.code };
  expect(clerk.ask('vx-config-param-getParamVals', asked)).toEqual({ [entry.code]: '***' });
  expect(clerk.ask('vx-config-param-getParamVal', asked).val).toBe('***');
  const attempt = (securityCode: string) =>
    clerk.post('vx-config-checkSecurityCode', { securityCode }).msg;
  const wrong = Array.from({ length: 5 }, () => attempt('0000'));
  expect(new Set(wrong)).toEqual(new Set(['安全码错误']));
  expect(attempt('1357')).toContain('错误次数过多');
});

test('who is told of payments learns neither the others nor their numbers', () => {
  logIn().ask('vx-rofa-payNotifyConfig-save', { payFlowQry: 1, staffIds: '102,103' });
  const seen = logIn(CLERK).ask('vx-rofa-payNotifyConfig');
  const staffs = seen.shopStaffsList.flatMap(({ staffs: own }: { staffs: object[] }) => own);
  expect(staffs).toEqual([{ id: 103, userName: '王小燕', notifyFlag: 1 }]);
  expect(JSON.stringify(logIn().ask('vx-rofa-payNotifyConfig'))).not.toContain('138');
});

test('an account that was closed logs nobody in; a boss doesn’t leave his staff alone', () => {
  const close = (person: ReturnType<typeof logIn>, account: string) => {
    person.ask('vx-mdm-staff-sendCode', { mobile: account });
    return person.post('vx-mdm-user-closeAccount', { verifyCode: sentCode(account) });
  };
  expect(close(logIn(), '13800000001').msg).toContain('其他员工');
  const clerk = logIn(CLERK);
  expect(clerk.post('vx-mdm-user-closeAccount', { verifyCode: '1' }).code).toBeLessThan(0);
  const elsewhere = logIn(CLERK);
  expect(close(clerk, CLERK).code).toBe(0);
  expect(elsewhere.post('vx-rofa-hasTodo').code).toBeLessThan(0);
  expect(() => logIn(CLERK)).toThrow('账号或密码错误');
});

test.each([
  ['the unit behind all quantities', 633],
  ['a season of the goods', 632],
])('who works at the till doesn’t rename %s', (_what, typeId) => {
  const rename = (person: ReturnType<typeof logIn>) => {
    const [{ id, ver }] = person.ask('vx-config-list-dict', { typeId }).rows;
    // No form hides behind a list which entry it is about.
    return [{ typeId }, { list: [] }].map(
      (form) => person.post('vx-config-save-dict', { id, ver, codeName: '改名', ...form }).msg,
    );
  };
  const refused = expect.stringContaining('权限');
  expect(rename(logIn(CLERK))).toEqual([refused, refused]);
  expect(rename(logIn())[0]).toBe('');
});

test('a colour that is added once more has the number that its goods name', () => {
  const boss = logIn();
  const { id, codeName, parentCode, codeValue } = boss.ask('vx-config-list-dict', {
    typeId: DictType.color,
  }).rows[0];
  boss.ask('vx-config-disable-dict', { id });
  const form = { typeId: DictType.color, codeName, parentCode, codeValue: 987654 };
  expect(boss.ask('vx-config-save-dict', form)).toMatchObject({ val: id, codeValue });
});

test('the price at which goods are sold stays, whichever way a form gives it up', () => {
  const boss = logIn();
  const { id, ver } = boss
    .ask('vx-config-list-dict', { typeId: DictType.priceType })
    .rows.find(({ codeValue }: { codeValue: number }) => codeValue === 1);
  for (const flag of [0, -1]) {
    expect(boss.post('vx-config-save-dict', { id, ver, flag }).msg).toContain('不能停用');
  }
});
