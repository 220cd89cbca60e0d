import { beforeEach, expect, test } from 'vitest';
import type { Form, Session } from '../../core/people/session';
import { sentCode } from '../../core/people/smsCodes';
import { rows, value } from '../../core/records/db';
import { chosenColumns, type GoodsStyle } from '../../print/printGoods';
import { logIn, openTestShop } from '../../testShop';

const BOSS = '13800000001';

beforeEach(() => openTestShop({ sales: 10 }));

const left = (kind: string) =>
  value('SELECT count(*) FROM rec WHERE kind = ? AND unitId = 1 AND flag = 1', kind);

const clear = (boss: ReturnType<typeof logIn>, codes: string[], key = 'clear') => {
  boss.ask('vx-qtr2-unit-sendVerifyCodeToBoss');
  const verifyCode = sentCode(BOSS, 'clearing');
  return boss.post('vx-qtr2-unit-carryUnit', { codes, verifyCode, hashKey: key });
};

test('without its bills a shop has its goods and customers, and neither stock nor money', () => {
  const boss = logIn();
  const clerk = logIn('13800000003');
  const before = [left('dres_style'), left('sc_user_cust')];
  expect(clear(boss, ['bills']).code).toBe(0);
  expect([left('dres_style'), left('sc_user_cust')]).toEqual(before);
  const bills = ['sale', 'transfer', 'askBill', 'pend', 'checkBill'];
  expect(bills.map(left)).toEqual(bills.map(() => 0));
  const accounts = rows<{ id: number }>(
    "SELECT id FROM rec WHERE kind = 'account' AND unitId = 1",
  ).map(({ id }) => id);
  const [{ num }] = rows<{ num: number }>(
    `SELECT coalesce(sum(abs(num)), 0) num FROM total
     WHERE (what = 'stock' AND a IN (11, 12))
     OR (what = 'account' AND a IN (SELECT value FROM json_each(?)))`,
    JSON.stringify(accounts),
  );
  expect(num).toBe(0);
  expect(value('SELECT count(*) FROM sold WHERE unitId = 1')).toBe(0);
  // The other unit of the same owner is another business.
  expect(
    value("SELECT count(*) FROM rec WHERE kind = 'sale' AND unitId = 2 AND flag = 1"),
  ).not.toBe(0);
  expect(clerk.post('vx-rofa-hasTodo').msg).toContain('重新登录');
  // The answer was lost: the same request hears that it is done.
  const again = { codes: ['bills'], verifyCode: '', hashKey: 'clear' };
  expect(boss.post('vx-qtr2-unit-carryUnit', again).code).toBe(0);
});

test('goods take the bills along that speak of them', () => {
  expect(clear(logIn(), ['goods']).code).toBe(0);
  expect([left('dres_style'), left('dres_style_detail'), left('sale')]).toEqual([0, 0, 0]);
  expect(left('sc_org_supp')).toBeGreaterThan(0);
});

test('another industry begins without goods, and everybody logs in again', () => {
  const [boss, clerk] = [logIn(), logIn('13800000003')];
  // Whoever was never asked gets that of the unit, whatever he takes it for.
  const other = '13800000006';
  const industry = () => (logIn(other).record.extProps as Form).commonIndustry;
  expect(industry()).toBe(0);
  logIn(other).ask('vx-config-ugr-unit-transUpdateIndustry', { industryId: 5 });
  expect(industry()).toBe(1);
  boss.ask('vx-mdm-staff-sendCode', { phone: BOSS });
  const verifyCode = sentCode(BOSS);
  boss.ask('vx-qtr2-unit-resetUnitForRofa', { newIndustryId: 2 }, { verifyCode });
  expect([left('dres_style'), left('sale')]).toEqual([0, 0]);
  expect(clerk.post('vx-rofa-hasTodo').msg).toContain('重新登录');
  expect(industry()).toBe(2);
  const paper = { billType: 'sale', settings: { columns: {} } } as unknown as GoodsStyle;
  const session = { ...logIn().record, id: '' } as unknown as Session;
  const columns = chosenColumns(paper, session).map(({ name }) => name);
  expect(columns).not.toContain('color');
});

test('of customers nothing personal stays', () => {
  expect(clear(logIn(), ['customers']).code).toBe(0);
  const kinds = ['sc_user_cust', 'familyMember', 'followUp', 'receiverAddress', 'custChange'];
  expect(kinds.map(left)).toEqual([0, 0, 0, 0, 0]);
  expect(left('dres_style')).toBeGreaterThan(0);
});

test('a wrong code, an unknown part, an open member card or a clerk clears nothing', () => {
  const boss = logIn();
  const sales = left('sale');
  boss.ask('vx-qtr2-unit-sendVerifyCodeToBoss');
  const form = { codes: ['bills'], verifyCode: 'x', hashKey: 'wrong' };
  expect(boss.post('vx-qtr2-unit-carryUnit', form).msg).toBe('验证码错误');
  expect(clear(boss, ['bills', 'staff']).code).toBeLessThan(0);
  expect(clear(boss, []).code).toBeLessThan(0);
  const data = [{ code: 'enable_vip_card', val: '1', domainKind: 'business', ownerId: 1 }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '7', data });
  expect(clear(boss, ['bills']).msg).toBe('请先关闭会员卡功能');
  expect(logIn('13800000002').post('vx-qtr2-unit-carryUnit', form).msg).toContain('权限');
  expect(left('sale')).toBe(sales);
});
