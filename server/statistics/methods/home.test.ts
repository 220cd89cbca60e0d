import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { ParameterOwner } from '../../../src/core/parameters/parameters';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import type { Session } from '../../core/people/session';
import { dateText, records } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const CLERK = '13800000003';
const OTHER_SHOP = '13800000004';

beforeAll(() => openTestShop({ sales: 60 }));
afterAll(closeTestShop);

test('money that the home screen covers up is not in its answer', () => {
  const year = { startDate: '2000-01-01', endDate: '2099-12-31' };
  const figures = (account?: string) => {
    const { salesDiary, clssDiarys, invDiary } = logIn(account).ask('vx-rofa-index-diary', year);
    const { purMoney, stockMoney, stockNum } = invDiary;
    const isTold = [salesDiary.totalMoney, clssDiarys.length, purMoney, stockMoney].map(Boolean);
    return { isTold, stockNum };
  };
  const boss = figures();
  expect(boss.isTold).toEqual([true, true, true, true]);
  expect(figures(CLERK)).toEqual({ ...boss, isTold: [false, false, false, false] });
});

test('who may look back one day gets no more by asking for a year', () => {
  const [{ id: ownerId }] = records('role', { code: 'clerk' }, { unitId: 1 } as Session);
  const limit = (val: string) => {
    const data = [{ ownerId, code: RoleParamKeys.search_prodate_his, val }];
    logIn().ask('vx-config-saveSystemParam', { ownerKind: ParameterOwner.role, data });
  };
  const figures = (startDate: string) => {
    const form = { startDate, endDate: dateText() };
    const { userCustSumDiary, invDiary } = logIn(CLERK).ask('vx-rofa-index-diary', form);
    return [userCustSumDiary.addNum, invDiary.addNum];
  };
  const [year, today] = [figures('2000-01-01'), figures(dateText())];
  expect(year).not.toEqual(today);
  limit('1');
  expect(figures('2000-01-01')).toEqual(today);
  limit('');
});

test('customers are counted as their lists have them, and new ones where they were added', () => {
  const boss = logIn();
  const counted = () => boss.ask('vx-rofa-index-diary').userCustSumDiary;
  const listed = () => ({
    sumNum: boss.ask('vx-mdm-user-cust-list', { flag: 1 }).total,
    recentBirthNum: boss.ask('vx-mdm-customerListByBirth').total,
  });
  const before = counted();
  const birthday = `1996${dateText().slice(4)}`;
  const person = { userName: '别店客', mobile: '13611110001', birthday };
  logIn(OTHER_SHOP).ask('vx-mdm-saveCustomer', person);
  const { addNum, sumNum, recentBirthNum } = before;
  const now = { addNum, sumNum: sumNum + 1, recentBirthNum: recentBirthNum + 1 };
  expect(counted()).toEqual(now);
  expect(now).toMatchObject(listed());
  const data = [{ ownerId: 1, code: 'client_search_diffby_shop', val: '1' }];
  boss.ask('vx-config-saveSystemParam', { ownerKind: '7', data });
  expect(counted()).toMatchObject(listed());
  expect(counted().recentBirthNum).toBeLessThan(now.recentBirthNum);
});

test('on a day when goods only came back, no sale was the largest one', () => {
  const boss = logIn();
  const proDate = '2025-02-03';
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const [{ id: accountId }] = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: 11 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const money = -99;
  const line = { tenantSpuId, colorId, sizeId, num: -1, price: 99, realPrice: 99, money };
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { hashKey: 'only a return', compId: 0, totalNum: -1, totalMoney: money, proDate },
    details: [line],
    payways: [{ typeId: 1, accountId, money, payFlag: 1, tallyType: 1 }],
    fin: {},
  });
  const day = { startDate: proDate, endDate: proDate };
  const { salesDiary } = boss.ask('vx-rofa-index-diary', day);
  expect(salesDiary).toMatchObject({ salesMoney: money, maxSalesMoney: 0, maxSalesNum: 0 });
});

test('a clock that has lost its date is told by the sales that are there, until it is right', () => {
  const boss = logIn();
  const told = () => Boolean(boss.ask('vx-rofa-index-diary').soldAhead);
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2020-01-02 09:00') });
  const whileBehind = told();
  vi.useRealTimers();
  expect([whileBehind, told()]).toEqual([true, false]);
});
